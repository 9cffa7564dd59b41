import { expect, test } from 'vitest'
import {
  type AddonEntry,
  addonSizeText,
  isPinned,
  readAddonCatalogue,
  readAddonEntry,
} from './addon-entry.ts'
import { isNewerVersion, updateOf } from './addon-update.ts'

const file = {
  name: 'Voice model',
  mb: 5.7,
  url: 'https://models.example/voice.pt',
  sha256: 'ab'.repeat(32),
  bytes: 5_698_626,
  path: 'weights/voice.pt',
}
const download = { when: 'install', mb: 100, python: true, base: null, files: [file] } as const
const voice: AddonEntry = {
  id: 'voice-box',
  name: 'Voice Box',
  oneLine: 'Speaks',
  about: 'Reads a script aloud.',
  makes: ['A narration'],
  kind: 'install',
  account: null,
  logo: { kind: 'letters', letters: 'Vb', colour: '#5C6300', href: 'https://example.org' },
  steps: [{ step: 'voice', quality: 4, fit: 4, speed: 2 }],
  scoresBy: 'default',
  cost: { kind: 'free' },
  graphicsCard: { need: 'none' },
  download,
  hebrew: true,
  version: '1.10',
  status: { state: 'listed' },
  listedAt: '2026-11-02T00:00:00.000Z',
  links: [{ label: 'Voice Box', url: 'https://example.org/a?b=c' }],
  credit: null,
  parts: [
    { name: 'box', logo: { kind: 'letters', letters: 'b', colour: '#000000' }, url: 'https://example.org' },
  ],
}

test('an entry is read whole, without what this version does not know', () => {
  const laterScore = { step: 'smell', quality: 9 }
  const given = {
    ...voice,
    later: true,
    steps: [laterScore, { ...voice.steps[0], improves: false }],
    graphicsCard: { need: 'none', vramGb: -1 },
  }
  expect(readAddonEntry(given)).toEqual({ ok: true, value: voice })
})

test.each<[Readonly<Record<string, unknown>>, string]>([
  [{ credit: undefined }, ' has a credit line that is not text of up to 200 characters.'],
  [{ makes: null }, "'s examples of what it makes are not a list of up to 4 phrases of up to 90 characters."],
  [
    { steps: [{ step: 'voice', quality: 6, fit: 1 }] },
    "'s scores for Voice are not whole numbers from 1 to 5.",
  ],
  [{ steps: [voice.steps[0], voice.steps[0]] }, ' scores Voice twice.'],
  [{ cost: { kind: 'free', price: '$5' } }, ' is free but gives a price.'],
  [{ cost: { kind: 'paid_per_use' } }, ' is paid but gives no price.'],
  [{ kind: 'key' }, ' signs in or takes a key but names no account.'],
  [{ kind: 'gpu' }, ' is for a graphics card but does not ask for one.'],
  [{ download: null }, ' is a download but has none.'],
  [{ graphicsCard: { need: 'card' } }, ' needs a graphics card but not how strong.'],
  [
    { links: [{ label: 'x', url: 'https://example.org?a' }] },
    ' has a link without a name or an https address.',
  ],
  [
    { parts: [{ name: 'box', url: 'https://example.org', logo: { kind: 'file', file: '../a.svg' } }] },
    "'s part box's logo file is not a file name.",
  ],
  [{ status: { state: 'pulled' } }, ' is not listed, and not pulled with a reason.'],
  [
    { download: { ...download, base: 'toString' } },
    "'s download names a base this version of Vellora does not know.",
  ],
])('an entry with something wrong is not read: %#', (change, problem) => {
  const read = readAddonEntry({ ...voice, ...change })
  expect(read.ok ? [] : read.problems).toContain(`The entry voice-box${problem}`)
})

test.each([
  ['_models/ve.pt', true],
  ['a/Site/b', true],
  ['SITE/a.py', false],
  ['Ready.json', false],
  ['site./a.py', false],
  ['pip-cache/a', false],
  ['a/../b', false],
  ['/a', false],
  ['a\\b', false],
  ['.a', false],
  ['a.PART', false],
  ['a/nul.txt', false],
])('a file may lie at %s: %s', (path, isAllowed) => {
  expect(readAddonEntry({ ...voice, download: { ...download, files: [{ ...file, path }] } }).ok).toBe(
    isAllowed,
  )
})

test('the catalogue leaves out what it cannot read and what it lists twice', () => {
  const read = readAddonCatalogue({
    entries: [voice, null, { ...voice, name: 'Other' }],
    updatedAt: 'yesterday',
  })
  expect(read).toEqual({
    ok: true,
    value: {
      entries: [voice],
      skipped: 2,
      problems: [
        'An entry of the Add-ons catalogue is not an object.',
        'The entry voice-box is listed twice.',
      ],
      updatedAt: null,
    },
  })
  expect(readAddonCatalogue({ entries: {} }).ok).toBe(false)
})

test.each([
  ['1.2', '1.10', true],
  ['1.10', '1.9', false],
  ['1.0', '1.0.0', true],
  ['chatterbox-tts 0.1.7 (multilingual)', 'chatterbox-tts 0.1.6', false],
  ['recent', 'online', true],
  ['1.2', '1.2', false],
])('over %s, version %s is newer: %s', (installed, pinned, isNewer) => {
  expect(isNewerVersion(installed, pinned)).toBe(isNewer)
})

test('only a download that can be checked is updated', () => {
  expect(updateOf(voice, '1.9')).toEqual({ from: '1.9', to: '1.10' })
  const unpinned = { ...voice, download: { ...download, files: [{ ...file, sha256: null }] } }
  expect([isPinned(unpinned), updateOf(unpinned, '1.9')]).toEqual([false, undefined])
  expect(isPinned({ download: { ...download, files: [] } })).toBe(false)
  expect(updateOf({ ...voice, status: { state: 'pulled', reason: 'Broken' } }, '1.9')).toBeUndefined()
})

test.each([
  [0.3, '1 MB'],
  [999.4, '999 MB'],
  [999.5, '1 GB'],
  [42740, '42.74 GB'],
])('%d megabytes are written %s', (mb, words) => {
  expect(addonSizeText(mb)).toBe(words)
})
