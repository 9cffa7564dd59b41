import { expect, test } from 'vitest'
import { hollowfernFiles } from './sample-files.ts'
import { NO_MEMORY } from './story-memory.ts'
import { storybookTextSteps } from './storybook-recipe.ts'
import { prepareTextStep, type TextStepKind, textStepSchema, textStepWrites } from './storybook-text.ts'

const { script, visualScript, layout } = storybookTextSteps(hollowfernFiles)
const timings = [{ word: 'Hi', start: 0, end: 1 }]
const answer = { sentences: ['Hi.'] }

function prepare(kind: TextStepKind, settings: object, ...inputs: readonly unknown[]) {
  return prepareTextStep({
    kind,
    prompt: '',
    settings: { ...settings },
    inputs,
    memory: NO_MEMORY,
    postId: 'a1',
  })
}

test.each<[TextStepKind, object, readonly unknown[], string]>([
  ['script', {}, [1, 2], 'reads 2 files, and a script step needs 1.'],
  ['visual_script', {}, [1], 'reads 1 file, and a visual script step needs 2.'],
  ['visual_script', visualScript.settings, [{}, timings], 'reads a script without its sentences.'],
  [
    'visual_script',
    { ...visualScript.settings, fps: 29.97 },
    [answer, timings],
    'has no usable settings.fps: the frames a second.',
  ],
  [
    'visual_script',
    { ...visualScript.settings, plates: { prompt: 'a', style: 'b', cast: { CHARACTER: 'c' } } },
    [answer, timings],
    'has no usable plates.cast: the words the painter is told each figure in.',
  ],
  [
    'visual_script',
    { ...visualScript.settings, more_life: { LIFE_MIN: 1, LIFE_MAX: 2, LIFE_HINTS: [['a']], INDOOR: [] } },
    [answer, timings],
    'has no usable settings.more_life: how many living details a shot has and which its place calls for.',
  ],
  ['layout', layout.settings, [{}, ''], 'has no contact sheet of the plates to show the AI.'],
  [
    'layout',
    { ...layout.settings, cover: { MAX_SHARE: 1.1 } },
    [
      prepare('visual_script', visualScript.settings, answer, timings).finish({ shots: [{ lines: [1] }] }),
      'a',
    ],
    'has no usable cover.MAX_SHARE: a share of the frame.',
  ],
])('a %s step with %j says what keeps it', (kind, settings, inputs, problem) => {
  expect(() => prepare(kind, settings, ...inputs)).toThrow(new Error(problem))
})

test('a hand-made answer is held to the schema of its step, and only to one that can be read', () => {
  expect(textStepSchema(script.settings)).toMatchObject({ properties: { title: { minLength: 1 } } })
  expect(textStepSchema({ ...script.settings, schema: { type: 'array' } })).toBe(undefined)
  expect(textStepSchema({ schema: { type: 'object' } })).toBe(undefined)
})

test('only the steps that write a reel write more than their answer', () => {
  expect(textStepWrites(script.settings).copies).toEqual(['narration', 'sentences', 'structure'])
  expect(textStepWrites({ storybook: 'constructor' })).toEqual({ besides: [], copies: [] })
})
