/*
 * Checks parseHiggsfieldStep for a batch, a single plate and three refusals. Problems are compared
 * word for word and in order, so the lists also fix which of the two parsers a step reaches.
 */
import { expect, test } from 'vitest'
import { parseHiggsfieldStep } from './higgsfield-step.ts'

test('a batch of plates reads its list, and what it sends along is trimmed', () => {
  // The model keeps its leading space because it is passed on as written, while the reference and
  // the prompt end are trimmed.
  const settings = {
    action: 'plates',
    model: ' flux_2',
    aspect_ratio: '9:16',
    reference: ' hero.png ',
    prompt_end: ' x',
  }
  expect(parseHiggsfieldStep({ settings, reads: ['plan/plates.json'] })).toEqual({
    ok: true,
    value: {
      tool: 'higgsfield',
      action: 'plates',
      model: ' flux_2',
      aspectRatio: '9:16',
      reference: 'hero.png',
      promptEnd: 'x',
    },
  })
})

test('a single plate is painted from its own prompt', () => {
  expect(parseHiggsfieldStep({ settings: { action: 'plate', prompt: 'A fox.', model: 'flux_2' } })).toEqual({
    ok: true,
    value: { tool: 'higgsfield', action: 'plate', prompt: 'A fox.', model: 'flux_2' },
  })
})

// In the second row the action is missing, so the step is read as a single plate. Its empty
// reference is named twice: as a setting that a plate does not have, and as one that is not text.
test.each<[string, unknown, readonly string[]]>([
  ['no settings', null, ['needs settings: a prompt and a model.']],
  [
    'a plate with the settings of a batch',
    { reference: '', variant: null, prompt: ' ' },
    [
      'has action missing, and a Higgsfield step can only paint a "plate" or a batch of "plates".',
      'has a setting "reference" that a plate does not have (it has action, prompt, model, variant, resolution, aspect_ratio).',
      'needs prompt in its settings, as text.',
      'needs model in its settings, as text.',
      'has variant that is not text.',
      'has reference that is not text.',
    ],
  ],
  [
    'a batch with a prompt',
    { action: 'plates', model: 'flux_2', prompt: 'A fox.' },
    [
      'has a setting "prompt" that a plate does not have (it has action, reference, prompt_end, model, variant, resolution, aspect_ratio).',
      'reads exactly one file, the list of plates to paint, and it reads 2.',
    ],
  ],
])('%s is refused', (_, settings, problems) => {
  // Two files are given to each row, but only the batch complains, as a single plate does not look
  // at what is read.
  expect(parseHiggsfieldStep({ settings, reads: ['a', 'b'] })).toEqual({ ok: false, problems })
})
