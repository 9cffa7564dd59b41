import { clamp } from '../core/clamp.ts'
import { type Fields, fieldsOf, isNotBlank, isNumber, recordsIn, trimmedText } from '../core/parsed.ts'
import type { StepSchema } from '../recipes/answer-schema.ts'

/** The ids of the Parts in a launch film's Blueprint. */
export const LAUNCH_FILM_PARTS = { screens: 'screens', typed: 'typed', track: 'track' } as const

const MOST = { shots: 60, stops: 12, lines: 60 } as const

const ID = { type: 'string', minLength: 1, maxLength: 60 }
const COLOUR = { type: 'string', minLength: 3, maxLength: 40 }
const SECONDS = { type: 'number' }

const STYLE_SAFE = /^[\w\s#%(),.'"-]+$/

/** Which screen each shot shows and when, where the camera stops, and how the typed lines are placed. Times are in seconds. */
export type LaunchFilmData = {
  readonly look: { readonly font?: string; readonly color?: string; readonly size?: number }
  readonly shots: readonly FilmShot[]
  readonly lines: readonly LinePlacing[]
}

export type FilmShot = {
  readonly id: string
  readonly screen: string
  readonly from: number
  readonly to: number
  readonly enter: 'cut' | 'wipe'
  readonly stops: readonly CameraStop[]
}

/** `at` is when the camera has landed, `mv` the beats that it takes to get there. */
export type CameraStop = {
  readonly at: number
  readonly c: readonly [x: number, y: number, zoom: number]
  readonly mv?: number
}

export type LinePlacing = {
  readonly text: string
  readonly kind: 'heading' | 'input'
  /** Headings of one block are shown together. */
  readonly block?: string
  readonly place?: 'swap'
  readonly out?: number
  /** The id of the shot that an input is typed in. */
  readonly shot?: string
  readonly box?: readonly [x: number, y: number, width: number, height: number]
  readonly size?: number
  readonly color?: string
  readonly bg?: string
}

/** Drops what can't be used; `undefined` when no shot is left. */
export function readLaunchFilmData(value: unknown): LaunchFilmData | undefined {
  const fields = fieldsOf(value)
  const shots = firstRecords(fields.shots, MOST.shots).flatMap(shot => readShot(shot) ?? [])
  if (shots.length === 0) return undefined
  const { font, color, size } = fieldsOf(fields.look)
  return {
    look: {
      font: safeStyle(font),
      color: safeStyle(color),
      size: isNumber(size) ? clamp(size, 40, 200) : undefined,
    },
    shots,
    lines: firstRecords(fields.lines, MOST.lines).flatMap(line => readLine(line) ?? []),
  }
}

/** A colour or a font through which no style or markup can get into the page. */
export function safeStyle(value: unknown): string | undefined {
  const text = cutName(value, 120)
  return text && STYLE_SAFE.test(text) ? text : undefined
}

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

function readShot(fields: Fields): FilmShot | undefined {
  const { from, to, enter } = fields
  const [id, screen] = [cutName(fields.id, 60), cutName(fields.screen, 300)]
  if (!id || !screen || !isNumber(from) || !isNumber(to)) return undefined
  const stops = firstRecords(fields.stops, MOST.stops).flatMap(({ at, c, mv }): CameraStop[] => {
    const [x, y, zoom] = numbersIn(c, 3)
    return isNumber(at) && isNumber(x) && isNumber(y) && isNumber(zoom)
      ? [{ at, c: [x, y, zoom], mv: numberOrNone(mv) }]
      : []
  })
  return { id, screen, from, to, enter: enter === 'wipe' ? enter : 'cut', stops }
}

function readLine(fields: Fields): LinePlacing | undefined {
  const { text, kind, place } = fields
  if (!isNotBlank(text) || (kind !== 'heading' && kind !== 'input')) return undefined
  const [x, y, width, height] = numbersIn(fields.box, 4)
  return {
    text,
    kind,
    block: cutName(fields.block, 60),
    place: place === 'swap' ? place : undefined,
    out: numberOrNone(fields.out),
    shot: cutName(fields.shot, 60),
    box:
      isNumber(x) && isNumber(y) && isNumber(width) && isNumber(height) ? [x, y, width, height] : undefined,
    size: numberOrNone(fields.size),
    color: safeStyle(fields.color),
    bg: safeStyle(fields.bg),
  }
}

function firstRecords(list: unknown, most: number): readonly Fields[] {
  return recordsIn(Array.isArray(list) ? list.slice(0, most) : [])
}

function numbersIn(list: unknown, count: number): readonly unknown[] {
  return Array.isArray(list) && list.length === count ? list : []
}

function numberOrNone(value: unknown): number | undefined {
  return isNumber(value) ? value : undefined
}

function cutName(value: unknown, most: number): string | undefined {
  return trimmedText(value).slice(0, most) || undefined
}
