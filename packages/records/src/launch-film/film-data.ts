import { clamp } from '../core/clamp.ts'
import { fieldsOf, isNotBlank, isNumber, trimmedText } from '../core/parsed.ts'
import { by, oneOf, optional, orElse, type Read, readable, readerOf } from '../core/shape.ts'
import { choiceField, closedObject, listField, textField } from '../recipes/answer-fields.ts'
import type { StepSchema } from '../recipes/answer-schema.ts'

/** The ids of the Parts in a launch film's Blueprint. */
export const LAUNCH_FILM_PARTS = { screens: 'screens', typed: 'typed', track: 'track' } as const

const MOST = { shots: 60, stops: 12, lines: 60 } as const

const ID = textField(1, 60)
const COLOUR = textField(3, 40)
const SECONDS = { type: 'number' }

const STYLE_SAFE = /^[\w\s#%(),.'"-]+$/

const readStop = readerOf({
  /** When the camera has landed. */
  at: isNumber,
  c: by(readView),
  /** The beats that it takes to get there. */
  mv: optional(isNumber),
})

const readShot = readerOf({
  id: cutName(60),
  screen: cutName(300),
  from: isNumber,
  to: isNumber,
  enter: orElse(oneOf(['wipe']), 'cut'),
  stops: by(stops => readable(firstEntries(stops, MOST.stops), readStop)),
})
export type FilmShot = Read<typeof readShot>

const readLine = readerOf({
  text: isNotBlank,
  kind: oneOf(['heading', 'input']),
  /** Headings of one block are shown together. */
  block: optional(cutName(60)),
  place: optional(oneOf(['swap'])),
  out: optional(isNumber),
  /** The id of the shot that an input is typed in. */
  shot: optional(cutName(60)),
  box: optional(by(readInputBox)),
  size: optional(isNumber),
  color: optional(by(safeStyle)),
  bg: optional(by(safeStyle)),
})
export type LinePlacing = Read<typeof readLine>

/** Which screen each shot shows and when, where the camera stops, and how the typed lines are placed. Times are in seconds. */
export type LaunchFilmData = {
  readonly look: { readonly font?: string; readonly color?: string; readonly size?: number }
  readonly shots: readonly FilmShot[]
  readonly lines: readonly LinePlacing[]
}

/** Drops what can't be used; `undefined` when no shot is left. */
export function readLaunchFilmData(value: unknown): LaunchFilmData | undefined {
  const fields = fieldsOf(value)
  const shots = readable(firstEntries(fields.shots, MOST.shots), readShot)
  if (shots.length === 0) return undefined
  const { font, color, size } = fieldsOf(fields.look)
  return {
    look: {
      font: safeStyle(font),
      color: safeStyle(color),
      size: isNumber(size) ? clamp(size, 40, 200) : undefined,
    },
    shots,
    lines: readable(firstEntries(fields.lines, MOST.lines), readLine),
  }
}

/** A colour or a font through which no style or markup can get into the page. */
export function safeStyle(value: unknown): string | undefined {
  const text = trimmedText(value).slice(0, 120)
  return text && STYLE_SAFE.test(text) ? text : undefined
}

/** The form of the data that a film's screens, camera and typed lines are drawn from. */
export function launchFilmDataSchema(): StepSchema {
  const look = {
    font: { type: 'string', maxLength: 120 },
    color: COLOUR,
    size: { type: 'number', minimum: 40, maximum: 200 },
  }
  const fields = {
    look: closedObject(look, ['font', 'color', 'size']),
    shots: listField(shotSchema(), 1, MOST.shots),
    lines: listField(lineSchema(), 0, MOST.lines),
  }
  return closedObject(fields, ['look', 'lines'])
}

function shotSchema(): StepSchema {
  const stop = { at: SECONDS, c: numbers(3), mv: { type: 'number', minimum: 0, maximum: 8 } }
  const fields = {
    id: ID,
    screen: textField(1, 300),
    from: SECONDS,
    to: SECONDS,
    enter: choiceField(['cut', 'wipe']),
    stops: listField(closedObject(stop, ['mv']), 0, MOST.stops),
  }
  return closedObject(fields, ['enter', 'stops'])
}

function lineSchema(): StepSchema {
  const placing = {
    block: ID,
    place: choiceField(['row', 'swap']),
    out: SECONDS,
    shot: ID,
    box: numbers(4),
    size: { type: 'number', minimum: 8, maximum: 200 },
    color: COLOUR,
    bg: COLOUR,
  }
  const fields = { text: textField(1, 240), kind: choiceField(['heading', 'input']), ...placing }
  return closedObject(fields, Object.keys(placing))
}

function numbers(count: number): StepSchema {
  return listField({ type: 'number' }, count, count)
}

function readView(value: unknown): readonly [x: number, y: number, zoom: number] | undefined {
  const [x, y, zoom]: readonly unknown[] = Array.isArray(value) && value.length === 3 ? value : []
  return isNumber(x) && isNumber(y) && isNumber(zoom) ? [x, y, zoom] : undefined
}

function readInputBox(
  value: unknown,
): readonly [x: number, y: number, width: number, height: number] | undefined {
  const [x, y, width, height]: readonly unknown[] = Array.isArray(value) && value.length === 4 ? value : []
  return isNumber(x) && isNumber(y) && isNumber(width) && isNumber(height) ? [x, y, width, height] : undefined
}

function firstEntries(list: unknown, most: number): readonly unknown[] {
  return Array.isArray(list) ? list.slice(0, most) : []
}

function cutName(most: number) {
  return by(value => trimmedText(value).slice(0, most) || undefined)
}
