import type { StepSchema } from '../../recipes/answer-schema.ts'

/** In each of the plan's lists. */
const MOST_LINES = 60
const LONGEST_LINE = 240

/** The form of the sound in a film's plan. */
export function launchFilmSoundSchema(): StepSchema {
  const scene = {
    type: 'object',
    additionalProperties: false,
    properties: {
      id: { type: 'string', minLength: 1, maxLength: 60 },
      start: { type: 'number', minimum: 0 },
      bar: { type: 'number', minimum: 1 },
    },
    required: ['id'],
  }
  const typed = {
    type: 'object',
    additionalProperties: false,
    properties: {
      text: { type: 'string', minLength: 1, maxLength: LONGEST_LINE },
      start: { type: 'number', minimum: 0 },
      framesPerLetter: { type: 'number', minimum: 0.5, maximum: 6 },
      swap: { type: 'boolean' },
      input: { type: 'boolean' },
    },
    required: ['text', 'start'],
  }
  return {
    type: 'object',
    additionalProperties: false,
    properties: {
      open: { type: 'number', minimum: 0, maximum: 1 },
      fadeBars: { type: 'integer', minimum: 1, maximum: 4 },
      scenes: { type: 'array', items: scene, minItems: 0, maxItems: MOST_LINES },
      typed: { type: 'array', items: typed, minItems: 0, maxItems: MOST_LINES },
    },
  }
}
