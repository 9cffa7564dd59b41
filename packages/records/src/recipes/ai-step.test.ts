import { expect, test } from 'vitest'
import { parseAiStep } from './ai-step.ts'

const schema = { type: 'object' }

test('an AI step is read with its prompt as written', () => {
  const step = {
    prompt: ' Write. ',
    model: 'opus[1m]',
    settings: { schema, hyperframesPage: false, storybook: 1 },
  }
  expect(parseAiStep(step)).toEqual({ ok: true, value: { prompt: ' Write. ', model: 'opus[1m]', schema } })
})

test('everything that is wrong with an AI step is reported at once', () => {
  const form = 'one word of letters, digits and . _ : - [ ], starting with a letter or digit'
  const step = {
    prompt: ' \n',
    model: 5,
    effort: '-v',
    settings: { hyperframesPage: 'yes', launchFilm: true },
  }
  expect(parseAiStep(step)).toEqual({
    ok: false,
    problems: [
      'needs a prompt: the text the AI is asked to act on.',
      'has hyperframesPage in its settings that is not true or false.',
      'has launchFilm in its settings without hyperframesPage: a launch film step writes a HyperFrames page.',
      'needs the schema of its answer, in its settings as schema.',
      `has model 5, which is not a model name (${form}).`,
      `has effort "-v", which is not an effort name (${form}).`,
    ],
  })
  expect(parseAiStep({ prompt: 'Write.', settings: { schema: null } })).toEqual({
    ok: false,
    problems: ['The schema is not an object.'],
  })
})
