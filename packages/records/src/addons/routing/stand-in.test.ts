import { expect, test } from 'vitest'
import { standInParts } from '../addon-removal.ts'
import { DAY_ONE_ADDONS } from '../catalogue/addon-catalogue-seed.ts'
import { readNoToolWhy, standInLine, standInReceiptWords } from './stand-in.ts'

test('a step that its Stand-in makes says why and how', () => {
  const voice = {
    step: 'voice',
    toolName: 'ElevenLabs',
    why: { kind: 'not_signed_in' },
    hebrew: true,
  } as const
  expect(standInLine(voice)).toBe(
    'You have no ElevenLabs sign-in. Here, Voice is made the free way, with Kokoro voice. Kokoro voice does not work in Hebrew.',
  )
  expect(standInReceiptWords({ ...voice, why: { kind: 'closed' }, hebrew: false })).toEqual({
    lead: "ElevenLabs isn't letting Vellora in right now, so Voice is made the free way",
    rest: ', with Kokoro voice.',
  })
})

test.each([
  ['Plates', undefined, 'are'],
  ['Focus', undefined, 'is'],
  ['Gloss', undefined, 'is'],
  ['Music', true, 'are'],
  ['Plates', false, 'is'],
])('%s (plural: %s) %s made the free way', (stepName, plural, verb) => {
  const line = standInLine({
    step: 'pictures',
    toolName: 'Wan',
    why: { kind: 'pulled' },
    stepName,
    ...(plural !== undefined && { plural }),
  })
  expect(line).toContain(`Here, ${stepName} ${verb} made the free way`)
})

test('a reason is read without what does not belong to it', () => {
  expect(readNoToolWhy({ kind: 'not_signed_in', who: 'Noa' })).toEqual({ kind: 'not_signed_in', who: 'Noa' })
  expect(readNoToolWhy({ kind: 'not_signed_in', who: 'a'.repeat(201) })).toEqual({ kind: 'not_signed_in' })
  expect(readNoToolWhy({ kind: 'pulled', who: 'Noa' })).toEqual({ kind: 'pulled' })
  expect(readNoToolWhy({ kind: 'lost' })).toBeUndefined()
})

test.each([
  ['chatterbox', 'Kokoro voice', true],
  ['manimgx', 'HyperFrames', false],
  ['earshot', 'the normal Checks, without the listening check', false],
  ['lyric-timing', 'the free Built-in way', false],
])('when %s is removed, its steps pass to %s', (id, uses, englishOnly) => {
  const [entry] = DAY_ONE_ADDONS.filter(listed => listed.id === id)
  if (!entry) throw new Error(id)
  expect(standInParts(entry, DAY_ONE_ADDONS)).toEqual({ uses, englishOnly })
})

test('a Stand-in that is an Add-on takes over only while the catalogue lists it', () => {
  const voice = { id: 'voice-box', steps: [{ step: 'voice', quality: 4, fit: 4 }], hebrew: true } as const
  expect(standInParts(voice, [])).toEqual({ uses: 'the free Built-in way', englishOnly: false })
})
