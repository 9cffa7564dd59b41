import { clamp } from '../core/clamp.ts'
import { fieldsOf, isNumber, isOneOf, isPositive, isText, recordsIn, trimmedText } from '../core/parsed.ts'
import { LAUNCH_FILM_CAPTURE } from './launch-film-capture.ts'

/** A part of the captured frame, in CSS pixels from its top left corner. */
export type CaptureBox = {
  readonly x: number
  readonly y: number
  readonly width: number
  readonly height: number
}

const SOURCES = ['captured', 'uploaded'] as const

/** The screens of a product that its launch film shows. */
export type LaunchFilmScreens = {
  readonly source: (typeof SOURCES)[number]
  readonly pictures: readonly ScreenPicture[]
  readonly note: string
  /** The browser's frame, and the device pixels of screens and of close-ups. */
  readonly frame?: CaptureFrame
  readonly features?: readonly CapturedFeature[]
}

export type ScreenPicture = {
  readonly file: string
  readonly width: number
  readonly height: number
  /** Where in the frame the product's content is. */
  readonly content?: CaptureBox
}

export type CaptureFrame = {
  readonly width: number
  readonly height: number
  readonly scale: number
  readonly closeScale: number
}

export type CapturedFeature = {
  readonly heading: string
  /** The picture of the screen that it starts from. */
  readonly start: string
  readonly presses: readonly CapturedPress[]
}

const PRESS_KINDS = ['click', 'type'] as const

/** A control that was pressed, with the pictures of the screen before and after. */
export type CapturedPress = {
  readonly id: string
  readonly kind: (typeof PRESS_KINDS)[number]
  readonly role: string
  readonly name: string
  readonly text?: string
  readonly before: string
  readonly after: string
  readonly box: CaptureBox
  /** The bigger part of the page that is highlighted. */
  readonly hugBox?: CaptureBox
  readonly field?: MeasuredField
  readonly closeUp: {
    readonly scale: number
    readonly clip: CaptureBox
    readonly before: string
    readonly after: string
  }
}

/** How a field draws what is typed into it: its size in CSS pixels, its colours as CSS texts. */
type FieldLook = {
  readonly size: number
  readonly color: string
  readonly bg: string
  readonly font?: string
}

type MeasuredField = FieldLook & { readonly box: CaptureBox }

/** A field of the product that was typed into, for the film to type over. */
export type TypedField = FieldLook & {
  /** The picture of the screen before the typing. */
  readonly screen: string
  readonly text?: string
  readonly box: readonly [x: number, y: number, width: number, height: number]
}

/** Where the screens come from. */
export const SCREENS_NOTE = {
  uploaded:
    "The screens are the screenshots uploaded to the Pipeline's Library: no web address was given, so nothing was pressed and no box was kept.",
  captured:
    "The screens were captured from the product's web address by Vellora's browser, signed in with the demo sign-in kept on this computer.",
  capturedPublic:
    "The screens were captured from the product's web address by Vellora's browser, with no sign-in.",
} as const

const CLIP_WIDTH_STEP = 16

/** Reads the list of screens without what is damaged in it; `undefined` for what is no such list. */
export function readLaunchFilmScreens(value: unknown): LaunchFilmScreens | undefined {
  const { source, pictures, note, ...captured } = fieldsOf(value)
  if (!isOneOf(SOURCES, source) || !Array.isArray(pictures)) return undefined
  const frame = readFrame(captured.frame)
  const features = readLaunchFilmCapturedFeatures(captured.features)
  return {
    source,
    pictures: recordsIn(pictures).flatMap(readPicture),
    note: trimmedText(note),
    ...(frame && { frame }),
    ...(features.length > 0 && { features }),
  }
}

/** The features that hold a whole press. */
export function readLaunchFilmCapturedFeatures(value: unknown): readonly CapturedFeature[] {
  return recordsIn(value).flatMap(({ heading, start, presses: entries }) => {
    const presses = recordsIn(entries).flatMap(readPress)
    return isText(heading) && isText(start) && presses.length > 0 ? [{ heading, start, presses }] : []
  })
}

export function launchFilmFields(features: readonly CapturedFeature[] = []): readonly TypedField[] {
  return features.flatMap(({ presses }) =>
    presses.flatMap(({ kind, field, before, text }): readonly TypedField[] => {
      if (kind !== 'type' || !field) return []
      const { box, ...look } = field
      return [
        {
          screen: before,
          ...(text !== undefined && { text }),
          box: [box.x, box.y, box.width, box.height],
          ...look,
        },
      ]
    }),
  )
}

/** The part of the frame that a close-up of a control shows. */
export function closeUpClip(box: CaptureBox): CaptureBox {
  const { closeMargin, closeWidth, width: frameWidth, height: frameHeight } = LAUNCH_FILM_CAPTURE
  const wanted = Math.max(box.width + 2 * closeMargin, ((box.height + 2 * closeMargin) * 16) / 9)
  const width = clamp(Math.ceil(wanted / CLIP_WIDTH_STEP) * CLIP_WIDTH_STEP, closeWidth.min, closeWidth.max)
  const height = (width * 9) / 16
  return {
    x: clamp(Math.round(box.x + (box.width - width) / 2), 0, frameWidth - width),
    y: clamp(Math.round(box.y + (box.height - height) / 2), 0, frameHeight - height),
    width,
    height,
  }
}

function readPicture({
  file,
  width,
  height,
  content,
}: Readonly<Record<string, unknown>>): readonly ScreenPicture[] {
  if (!isText(file) || !isNumber(width) || !isNumber(height)) return []
  const box = readFilledBox(content)
  return [{ file, width, height, ...(box && { content: box }) }]
}

function readFrame(value: unknown): CaptureFrame | undefined {
  const { width, height, scale, closeScale } = fieldsOf(value)
  return isPositive(width) && isPositive(height) && isPositive(scale) && isPositive(closeScale)
    ? { width, height, scale, closeScale }
    : undefined
}

function readPress(value: Readonly<Record<string, unknown>>): readonly CapturedPress[] {
  const { id, kind, role, name, text, before, after } = value
  const box = readBox(value.box)
  const closeUp = readCloseUp(value.closeUp)
  if (!isText(id) || !isOneOf(PRESS_KINDS, kind) || !isText(role) || !isText(name)) return []
  if (!isText(before) || !isText(after) || !box || !closeUp) return []
  const hugBox = readBox(value.hugBox)
  const field = readField(value.field)
  return [
    {
      id,
      kind,
      role,
      name,
      ...(typeof text === 'string' && { text }),
      before,
      after,
      box,
      ...(hugBox && { hugBox }),
      ...(field && { field }),
      closeUp,
    },
  ]
}

function readCloseUp(value: unknown): CapturedPress['closeUp'] | undefined {
  const { scale, clip: written, before, after } = fieldsOf(value)
  const clip = readBox(written)
  return isNumber(scale) && clip && isText(before) && isText(after)
    ? { scale, clip, before, after }
    : undefined
}

function readField(value: unknown): MeasuredField | undefined {
  const { box: written, size, color, bg, font } = fieldsOf(value)
  const box = readFilledBox(written)
  return box && isPositive(size) && isText(color) && isText(bg)
    ? { box, size, color, bg, ...(typeof font === 'string' && { font }) }
    : undefined
}

function readFilledBox(value: unknown): CaptureBox | undefined {
  const box = readBox(value)
  return box && box.width > 0 && box.height > 0 ? box : undefined
}

function readBox(value: unknown): CaptureBox | undefined {
  const { x, y, width, height } = fieldsOf(value)
  return isNumber(x) && isNumber(y) && isNumber(width) && isNumber(height)
    ? { x, y, width, height }
    : undefined
}
