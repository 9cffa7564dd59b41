import { expect, test } from 'vitest'
import { isRecord } from '../core/parsed.ts'
import { ODD_VALUES } from '../fixtures/odd-values.ts'
import { STEP_TYPES, stepTypeLines, stepTypeOf, unknownStepTypeProblems } from './step-types.ts'

const lyricReads = ['render/final.mp4', 'plan/plan.json', 'timings/lyrics.json']

test.each<[string, Parameters<typeof stepTypeOf>[0], string | undefined]>([
  ['the first mark', { kind: 'ai', settings: { clip: 'a', talking: 'plan' } }, 'clip_text'],
  [
    'a mark of another form',
    { kind: 'ai', settings: { clip: {}, talking: 'plan', uploaded: 1 } },
    'talking_plan',
  ],
  ['a null mark', { kind: 'ai', settings: { uploaded: null, storybook: 1 } }, 'uploaded_text'],
  ['an own line', { kind: 'ai', settings: { lyricMotion: 'own_line' } }, 'own_line'],
  ['any other lyric mark', { kind: 'ai', settings: { lyricMotion: null } }, 'line_plan'],
  ['no mark', { kind: 'ai', settings: { action: 'upload' } }, 'ai_prompt'],
  ['ElevenLabs', { kind: 'tool', tool: 'elevenlabs', settings: {} }, 'elevenlabs_voice'],
  [
    'ElevenLabs music',
    { kind: 'tool', tool: 'elevenlabs', settings: { action: 'compose_music' } },
    'elevenlabs_music',
  ],
  ['another tool', { kind: 'tool', tool: 'constructor', settings: {} }, undefined],
  ['an action', { kind: 'built_in', settings: { action: 'upload' } }, 'upload'],
  ['an action of another kind', { kind: 'built_in', settings: { action: 'clip_checks' } }, undefined],
  ['no action', { kind: 'built_in', settings: {} }, undefined],
  ['Checks without an action', { kind: 'check', settings: {} }, 'storybook_checks'],
  ['old Lyric Checks', { kind: 'check', settings: {}, reads: lyricReads }, 'lyric_checks'],
  ['old Checks with a setting', { kind: 'check', settings: { a: 1 }, reads: lyricReads }, 'storybook_checks'],
  ['unknown Checks', { kind: 'check', settings: { action: 'checks' } }, undefined],
])('%s tells the type of a step', (_, step, id) => {
  expect(stepTypeOf(step)?.id).toBe(id)
})

test('no two types share an id, and an action names its own', () => {
  expect(new Set(STEP_TYPES.map(({ id }) => id)).size).toBe(65)
  expect(stepTypeLines()).toContain(
    '- elevenlabs_voice (tool): ElevenLabs voice. Reads the narration aloud with ElevenLabs.',
  )
})

test('a step without a type is told the actions there are', () => {
  const step = { kind: 'check', settings: { action: 'look' }, reads: [] }
  expect(unknownStepTypeProblems(step)).toEqual([
    'has no action "look" that Vellora knows how to make. A Check step\'s action is one of: picture_checks, clip_checks, uploaded_checks, kinetic_checks, launch_film_checks, lyric_checks, motion_promo_checks.',
  ])
  expect(unknownStepTypeProblems({ kind: 'built_in', settings: {}, reads: [] })[0]).toMatch(
    /^has no action, so .* A Built-in step's action is one of: write_text, copy, .*, general_drawing\.$/,
  )
  expect(unknownStepTypeProblems({ kind: 'tool', tool: 'fal', settings: {}, reads: [] })).toEqual([
    'has tool "fal", which Vellora has no calls for (it knows elevenlabs, higgsfield, canva, heygen, grok).',
  ])
})

const checked = STEP_TYPES.flatMap(({ id, kind, problems }) => (problems ? [{ id, kind, problems }] : []))

test.each(checked)('the check of $id takes any settings', ({ id, kind, problems }) => {
  const tool = id.split('_')[0]
  for (const { value } of ODD_VALUES.filter(odd => isRecord(odd.value))) {
    const settings: Record<string, unknown> = Object.create(isRecord(value) ? value : null)
    settings.action = id
    expect(problems({ kind, tool, settings, reads: ['a', 'b'], writes: 'c' }, ['a'])).toBeInstanceOf(Array)
  }
})
