import { expect, test } from 'vitest'
import type { Blueprint, BlueprintPart } from '../../blueprint/blueprint.ts'
import { EXAMPLE_BLUEPRINTS } from '../../pipelines/recipe/example-blueprints.ts'
import type { ExampleId } from '../../recipes/examples.ts'
import type { Step } from '../../recipes/recipe.ts'
import { choosePart, partChoices } from './part-choices.ts'
import { addPartBack, chooseInRecipe, partsToAddBack } from './recipe-choices.ts'

function chosen(blueprint: Blueprint, part: string, ...choices: readonly string[]): Blueprint {
  return choices.reduce((before, choice) => {
    const read = choosePart(before, part, choice)
    if (!read.ok) throw new Error(read.problems.join(' '))
    return read.value
  }, blueprint)
}

function partOf(blueprint: Blueprint, id: string): BlueprintPart | undefined {
  return blueprint.parts.find(part => part.id === id)
}

test.each([
  ['storybook', 'music', ['under_voice', 'quiet', 'no_music'], 'under_voice'],
  ['storybook', 'captions', ['top', 'middle', 'bottom'], 'top'],
  ['storybook', 'story', undefined, undefined],
  ['storybook', 'gone', undefined, undefined],
  ['talking', 'clip', undefined, undefined],
  ['talking', 'captions', ['top', 'middle', 'bottom'], undefined],
  ['lyric_motion', 'footage', ['beat', 'slow', 'uncut'], 'beat'],
  ['lyric_motion', 'song', undefined, undefined],
  ['footage_line', 'song', ['loudest', 'start'], 'loudest'],
] as const)('the %s Part %s offers %j', (example, part, offered, now) => {
  const choices = partChoices(EXAMPLE_BLUEPRINTS[example], part)
  expect(choices?.choices.map(({ id }) => id)).toEqual(offered)
  expect(choices?.chosen).toBe(now)
})

test.each([
  ['storybook', 'captions', ['top'], { zone: 'top' }],
  ['storybook', 'captions', ['middle', 'top'], { zone: 'upper' }],
  ['storybook', 'captions', ['bottom'], { zone: 'lower' }],
  ['storybook', 'music', ['quiet'], { loudness: -24, under: undefined }],
  ['storybook', 'music', ['quiet', 'under_voice'], { loudness: undefined, under: 'voice' }],
  ['footage_line', 'song', ['start'], { part: { choose: 'start', seconds: [10, 20] } }],
  [
    'footage_line',
    'footage',
    ['slow'],
    { items: { rule: 'beat_cut', to: 'song', every: 'bar', slow: 'all', burn: 'some' } },
  ],
  ['footage_line', 'footage', ['slow', 'beat'], { items: { rule: 'beat_cut', to: 'song', burn: 'some' } }],
  ['footage_line', 'footage', ['uncut', 'beat'], { items: { rule: 'beat_cut', to: 'song' } }],
] as const)('the %s Part %s after %j', (example, part, choices, expected) => {
  const changed = partOf(chosen(EXAMPLE_BLUEPRINTS[example], part, ...choices), part)
  expect({ ...expected, ...changed }).toEqual({ ...changed, ...expected })
})

test('music that the Post lasts as long as cannot be taken out', () => {
  const blueprint = { ...EXAMPLE_BLUEPRINTS.storybook, length: { of: 'music' } }
  expect(partChoices(blueprint, 'music')?.choices.map(({ id }) => id)).toEqual(['under_voice', 'quiet'])
  expect(choosePart(blueprint, 'music', 'no_music')).toEqual({
    ok: false,
    problems: ['Part "music" has no choice "no_music".'],
  })
})

function step(id: string, reads: readonly string[] = [], settings: Step['settings'] = {}): Step {
  return { id, name: id, kind: 'built_in', settings: { action: 'copy', ...settings }, reads, writes: id }
}

const STEPS = [
  step('plates'),
  step('layout'),
  step('voice'),
  step('music', ['voice/voice.json']),
  step('mix', ['voice/voice.json', 'music/music.json', 'plates/a.png'], {
    inputs: { voice: 'voice/voice.json', music: 'music/music.json', plate: 'plates/a.png' },
    style: { music: true, font: 'a' },
  }),
]

function recipeOf(example: ExampleId, steps = STEPS) {
  return { steps, blueprint: EXAMPLE_BLUEPRINTS[example] }
}

function made<Value>(read: { readonly ok: true; readonly value: Value } | { readonly ok: false }): Value {
  if (!read.ok) throw new Error(JSON.stringify(read))
  return read.value
}

test('music goes with all that only it needed, and comes back as it was', () => {
  const start = recipeOf('storybook')
  const { steps, blueprint } = made(chooseInRecipe(start, 'music', 'no_music'))
  expect(steps.map(({ id }) => id)).toEqual(['plates', 'layout', 'voice', 'mix'])
  expect(steps.at(-1)).toMatchObject({
    reads: ['voice/voice.json', 'plates/a.png'],
    settings: {
      inputs: { voice: 'voice/voice.json', plate: 'plates/a.png' },
      style: { music: false, font: 'a' },
    },
  })
  if (!blueprint) throw new Error('The Blueprint is gone.')
  const added = step('extra', ['voice/voice.json'])
  const edited = { steps: [...steps, added], blueprint }
  const back = made(addPartBack(edited, start, 'music'))
  expect(back).toEqual({ steps: [...STEPS, added], blueprint: start.blueprint })
  expect(Object.keys(Object(back.steps[4]?.settings.inputs))).toEqual(['voice', 'music', 'plate'])
  expect(addPartBack(start, start, 'music')).toEqual({
    ok: false,
    problems: ['Part "music" cannot be added back.'],
  })
})

test('a step stays while another Part takes from it', () => {
  const { parts } = EXAMPLE_BLUEPRINTS.storybook
  const cue = { id: 'cue', kind: 'sound', role: 'cue', items: [{ from: { step: 'music' }, at: 1 }] } as const
  const start = { steps: STEPS, blueprint: { ...EXAMPLE_BLUEPRINTS.storybook, parts: [...parts, cue] } }
  const { steps, blueprint } = made(chooseInRecipe(start, 'music', 'no_music'))
  expect(steps.map(({ id }) => id)).toEqual(STEPS.map(({ id }) => id))
  expect(blueprint?.parts.map(({ id }) => id)).toEqual(['story', 'captions', 'voice', 'cue'])
})

test('only music that an answer could take out can be put back', () => {
  const withoutLast = (example: ExampleId) => {
    const start = EXAMPLE_BLUEPRINTS[example]
    return partsToAddBack({ ...start, parts: start.parts.slice(0, -1) }, start).map(({ id }) => id)
  }
  expect(withoutLast('talking')).toEqual(['music'])
  expect(withoutLast('kinetic')).toEqual([])
})
