/*
 * Follows Add-on changes from the agent's request to the card, its way back and the text that the
 * agent reads. One small world serves all tests, and each test replaces only the part of its
 * installs that matters. Cards are read back through the same reader that the program uses, so a
 * card that is prepared but could not be read later fails here too.
 */
import { expect, test } from 'vitest'
import { entry } from '../../addons/catalogue/seed-entry.ts'
import type { AddonWorld } from './addon-world.ts'
import {
  type AddonChangeAsked,
  type AddonShown,
  addonComputerOf,
  addonsReadAnswer,
  prepareAddonChange,
  readAddonChangeAsked,
  readAddonPutBack,
  readAddonShown,
} from './agent-addons.ts'

const FILE = { name: 'a', mb: 5, url: 'https://a.b/c', sha256: 'a'.repeat(64) }
/**
 * The download itself is 5 MB, but it needs Python. Where Python is not ready that comes along,
 * which makes the 18.3 MB that the install card expects and the 18 MB in the agent's list.
 */
const DOWNLOAD = { when: 'install', mb: 5, python: true, base: null, files: [FILE] } as const

/**
 * Version 1.10 is chosen because it sorts before 1.9 as plain text, while the tests need 1.9 to
 * have an update.
 */
function addonOf(id: string, more: Partial<Parameters<typeof entry>[0]> = {}) {
  return entry({
    id,
    name: id.toUpperCase(),
    oneLine: 'A tool',
    about: 'A tool.',
    makes: [],
    kind: 'install',
    logo: { kind: 'letters', letters: 'A', colour: '#000000' },
    steps: [],
    version: '1.10',
    links: [],
    download: DOWNLOAD,
    ...more,
  })
}

const INSTALLS = { installed: [], working: {}, failed: {} }
/**
 * The entries stand for the different ways through the code: an ordinary download, an id that
 * plain objects inherit, an Add-on that was pulled, and one with an account in place of a
 * download.
 */
const WORLD: AddonWorld = {
  entries: [
    addonOf('tool'),
    addonOf('constructor'),
    addonOf('pulled', { status: { state: 'pulled', reason: 'It broke.' } }),
    addonOf('online', { kind: 'sign_in', account: 'online', download: null }),
  ],
  installs: INSTALLS,
  computer: addonComputerOf({ pythonReady: false, basesReady: [] }),
}

function installed(...addons: readonly (readonly [id: string, version: string])[]): AddonWorld {
  const list = addons.map(([id, version]) => ({ id, name: id.toUpperCase(), version }))
  return { ...WORLD, installs: { ...INSTALLS, installed: list } }
}

/**
 * Prepares a change that must succeed and reads its card back; a refusal throws the agent's
 * sentence, so a failed test says why.
 */
function cardOf(action: AddonChangeAsked['action'], addon: string, world: AddonWorld) {
  const prepared = prepareAddonChange({ action, addon }, world, 'page', ['Cats'])
  if (!prepared.ok) throw new Error(prepared.agent)
  const card = readAddonShown({ id: 'card', ...prepared.card })
  if (!card) throw new Error('The card does not read back.')
  return { card, step: prepared.step }
}

test.each(['Tool', 'a'.repeat(41), '', undefined])('%s is no id of an Add-on', addon => {
  // The result must be exactly false: undefined would mean that the name is not an Add-on change
  // at all, not that the id is wrong.
  expect(readAddonChangeAsked('install_addon', { addon })?.ok).toBe(false)
})

// Each row must end before a card is made. The text between the quote marks shows that ids,
// versions and reasons reach the agent as quoted material.
test.each<[AddonChangeAsked['action'], string, AddonWorld, string]>([
  ['install_addon', 'unknown', WORLD, 'There is no Add-on with the id ⟦unknown⟧'],
  ['install_addon', 'pulled', WORLD, 'PULLED was pulled from Add-ons (⟦It broke.⟧)'],
  ['install_addon', 'tool', installed(['tool', '1.9']), 'ask for update_addon. Nothing was shown.'],
  ['install_addon', 'tool', installed(['tool', '1.10']), '(version ⟦1.10⟧). Nothing was shown.'],
  ['update_addon', 'tool', installed(['tool', '1.10']), 'TOOL is up to date'],
  ['update_addon', 'gone', installed(['gone', '1']), 'nothing to update to'],
  ['remove_addon', 'tool', WORLD, 'nothing to remove'],
  [
    'install_addon',
    'tool',
    { ...WORLD, installs: { ...INSTALLS, working: { tool: { label: 'Waiting', fraction: null } } } },
    'Nothing was shown or installed: ask again once it is done.',
  ],
])('%s of %s shows no card when it is of no use', (action, addon, world, why) => {
  const prepared = prepareAddonChange({ action, addon }, world, 'page', [])
  expect(prepared).toMatchObject({ ok: false, agent: expect.stringContaining(why) })
})

test('a tool with an account is left to the Member', () => {
  const asked = { action: 'install_addon', addon: 'online' } as const
  // The refusal carries a code beside its sentence, since this change belongs to the Member and is
  // not merely useless now.
  expect(prepareAddonChange(asked, WORLD, 'page', [])).toMatchObject({ refuse: 'sign_in_tool_account' })
})

// The last column says whether Undo is possible. It is for an install and for the removal of
// something that can be installed again, but not for an update or for what is gone or pulled.
test.each<[string, AddonChangeAsked['action'], string, AddonWorld, object, boolean]>([
  ['installing', 'install_addon', 'constructor', WORLD, { download: { mb: 18.3 } }, true],
  ['updating', 'update_addon', 'tool', installed(['tool', '1.9']), { versions: { from: '1.9' } }, false],
  ['removing', 'remove_addon', 'tool', installed(['tool', '1.9']), { remove: { again: true } }, true],
  [
    'removing what is not offered any more',
    'remove_addon',
    'gone',
    installed(['gone', '1']),
    { remove: { again: false, pulled: false, standIn: { uses: 'the free Built-in way' } } },
    false,
  ],
  [
    'removing what was pulled',
    'remove_addon',
    'pulled',
    installed(['pulled', '1']),
    { remove: { pulled: true } },
    false,
  ],
])('%s is put back only where it can be', (_, action, addon, world, expected, isUndoable) => {
  const { card, step } = cardOf(action, addon, world)
  expect(card).toMatchObject(expected)
  expect(step).toEqual(isUndoable ? { addonId: addon } : undefined)
  const putBack = { action, pageId: 'page', steps: [{ addonId: addon }] }
  const read = (value: unknown, of: AddonShown = card) => readAddonPutBack(value, of, 1)
  expect(read(putBack)).toEqual(isUndoable ? putBack : undefined)
  // The two empty results differ: null is a valid record of a card with nothing to put back, while
  // undefined means that the record does not fit the card. So each kind of card accepts what the
  // other refuses.
  expect(read(null)).toBe(isUndoable ? undefined : null)
})

test('the agent reads what is here, what can be had and what is left to the Member', () => {
  // The pulled Add-on is still installed, so it must be listed apart from the offered ones; tool
  // has a job and an earlier failure at once, and both must show.
  const world: AddonWorld = {
    ...WORLD,
    installs: {
      installed: [{ id: 'pulled', name: 'PULLED', version: '1' }],
      working: { tool: { label: 'Getting', fraction: 0.424 } },
      failed: { tool: 'No room.' },
    },
  }
  // The first line, with the count, is left out of the comparison. No Installed heading follows,
  // because a group without lines loses its heading too.
  expect(addonsReadAnswer(world).split('\n').slice(1)).toEqual([
    '',
    'Installed, but Vellora no longer offers them (it stopped using them; remove_addon frees their space):',
    '- pulled: PULLED, version ⟦1⟧ (pulled from Add-ons)',
    '',
    'Downloads that can be installed (the size counts what comes once with it: Python, a shared base):',
    '- tool: TOOL (A tool) - not installed; a download of 18 MB (install_addon); being installed now, 42% done; its last try did not work: ⟦No room.⟧',
    '- constructor: CONSTRUCTOR (A tool) - not installed; a download of 18 MB (install_addon)',
    '',
    expect.stringMatching(/^Not downloads .*: ONLINE\.$/),
  ])
})
