import type { StepSchema } from '../recipes/answer-schema.ts'

/** The ids of the Parts in a launch film's Blueprint. */
export const LAUNCH_FILM_PARTS = { screens: 'screens', typed: 'typed', track: 'track' } as const

const MOST = { shots: 60, stops: 12, lines: 60 } as const

const ID = { type: 'string', minLength: 1, maxLength: 60 }
const COLOUR = { type: 'string', minLength: 3, maxLength: 40 }
const SECONDS = { type: 'number' }

/** The form of the data that a film's screens, camera and typed lines are drawn from. */
export function launchFilmDataSchema(): StepSchema {
  const look = {
    type: 'object',
    additionalProperties: false,
    properties: {
      font: { type: 'string', maxLength: 120 },
      color: COLOUR,
      size: { type: 'number', minimum: 40, maximum: 200 },
    },
  }
  return {
    type: 'object',
    additionalProperties: false,
    properties: {
      look,
      shots: { type: 'array', items: shotSchema(), minItems: 1, maxItems: MOST.shots },
      lines: { type: 'array', items: lineSchema(), minItems: 0, maxItems: MOST.lines },
    },
    required: ['shots'],
  }
}

function shotSchema(): StepSchema {
  const stop = {
    type: 'object',
    additionalProperties: false,
    properties: { at: SECONDS, c: numbers(3), mv: { type: 'number', minimum: 0, maximum: 8 } },
    required: ['at', 'c'],
  }
  return {
    type: 'object',
    additionalProperties: false,
    properties: {
      id: ID,
      screen: { type: 'string', minLength: 1, maxLength: 300 },
      from: SECONDS,
      to: SECONDS,
      enter: { type: 'string', enum: ['cut', 'wipe'] },
      stops: { type: 'array', items: stop, minItems: 0, maxItems: MOST.stops },
    },
    required: ['id', 'screen', 'from', 'to'],
  }
}

function lineSchema(): StepSchema {
  return {
    type: 'object',
    additionalProperties: false,
    properties: {
      text: { type: 'string', minLength: 1, maxLength: 240 },
      kind: { type: 'string', enum: ['heading', 'input'] },
      block: ID,
      place: { type: 'string', enum: ['row', 'swap'] },
      out: SECONDS,
      shot: ID,
      box: numbers(4),
      size: { type: 'number', minimum: 8, maximum: 200 },
      color: COLOUR,
      bg: COLOUR,
    },
    required: ['text', 'kind'],
  }
}

function numbers(count: number): StepSchema {
  return { type: 'array', items: { type: 'number' }, minItems: count, maxItems: count }
}
