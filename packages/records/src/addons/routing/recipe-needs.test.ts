import { expect, test } from 'vitest'
import { needsFor, needsPrompt, readNeeds, readNeedsReply } from './recipe-needs.ts'

const calm = { step: 'voice', words: 'A calm voice', hebrew: false } as const

test('the needs are read out of an answer, also out of a code block in it', () => {
  const block = '<vellora-needs>\n```JSON\n[{"step":"voice","words":"A calm voice"}]\n```\n</vellora-needs>'
  expect(readNeedsReply(`Here they are: ${block} Done.`, 'storybook')).toEqual({
    ok: true,
    value: { voice: calm },
  })
})

test.each([
  ['No needs', { ok: true, value: {} }],
  ['</vellora-needs><vellora-needs>[]', { ok: true, value: {} }],
  [
    '<vellora-needs>voice</vellora-needs>',
    { ok: false, problems: ['The needs the agent wrote were not JSON.'] },
  ],
  ['<vellora-needs>{}</vellora-needs>', { ok: false, problems: ['The needs are not a list.'] }],
])('an answer without needs is told from a damaged one: %s', (reply, read) => {
  expect(readNeedsReply(reply, 'storybook')).toEqual(read)
})

test('the first need of a slot counts, and one bad need spoils the list', () => {
  const editing = { step: 'editing', words: 'Fast cuts' }
  const later = { ...calm, words: 'A loud voice' }
  expect(readNeeds([editing, calm, later], 'storybook')).toEqual({ ok: true, value: { voice: calm } })
  expect(readNeeds([calm, { step: 'pictures', words: ' ' }], 'storybook').ok).toBe(false)
})

test.each([
  [`${'a'.repeat(70)} ${'b'.repeat(29)}`, 'a'.repeat(70)],
  ['a'.repeat(100), 'a'.repeat(80)],
  [`${'a'.repeat(39)} ${'b'.repeat(40)}`, `${'a'.repeat(39)} ${'b'.repeat(40)}`],
])('long words are cut between words where they can be', (words, cut) => {
  const read = readNeeds([{ step: 'voice', words }], 'storybook')
  expect(read.ok && read.value.voice?.words).toBe(cut)
})

test('the question names the steps that an outside tool makes, but not the plates that Grok paints', () => {
  const steps = [
    { id: 'plates', name: 'Plates', kind: 'tool', tool: 'grok', settings: {}, reads: [], writes: 'plates' },
  ] as const
  const question = {
    example: 'storybook',
    name: 'City',
    goal: ' Slow\n shots ',
    request: ' Calmer ',
    steps,
  } as const
  expect(needsPrompt(question).split('\n')).toEqual([
    'Pipeline: City',
    'Goal: Slow shots',
    'Recipe: the storybook Example. Steps you write needs for: voice, music_and_sound.',
    'What the Member asked for:',
    'Calmer',
    'Write what each step needs.',
  ])
  expect(needsFor('storybook', { voice: calm }, steps)).toEqual([
    calm,
    { step: 'music_and_sound', words: 'A music bed under the voice', hebrew: false },
  ])
})
