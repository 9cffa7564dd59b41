import { clamp } from '../core/clamp.ts'
import { isNumber, isPositive, isString, isText, trimmedText } from '../core/parsed.ts'
import { by, listOf, oneOf, optional, type Read, type RecordOf, readable, readerOf } from '../core/shape.ts'
import { LAUNCH_FILM_CAPTURE } from './launch-film-capture.ts'

/** A part of the captured frame, in the film's pixels from its top left corner. */
const readBox = readerOf({ x: isNumber, y: isNumber, width: isNumber, height: isNumber })
export type CaptureBox = Read<typeof readBox>

const readPicture = readerOf({
  file: isText,
  width: isNumber,
  height: isNumber,
  /** Where in the frame the product's content is. */
  content: optional(by(readFilledBox)),
})
export type ScreenPicture = Read<typeof readPicture>

/** How a field draws what is typed into it: its size in the film's pixels, its colours as CSS texts. */
const FIELD_LOOK = { size: isPositive, color: isText, bg: isText, font: optional(isString) }

/** A control that was pressed, with the pictures of the screen before and after. */
const readPress = readerOf({
  id: isText,
  kind: oneOf(['click', 'type']),
  role: isText,
  name: isText,
  text: optional(isString),
  before: isText,
  after: isText,
  box: by(readBox),
  /** The bigger part of the page that is highlighted. */
  hugBox: optional(by(readBox)),
  field: optional(by(readerOf({ box: by(readFilledBox), ...FIELD_LOOK }))),
  closeUp: by(readerOf({ scale: isNumber, clip: by(readBox), before: isText, after: isText })),
})
export type CapturedPress = Read<typeof readPress>

const readFeature = readerOf({
  heading: isText,
  /** The picture of the screen that it starts from. */
  start: isText,
  presses: listOf(readPress),
})
export type CapturedFeature = Read<typeof readFeature>

const readFrame = readerOf({
  width: isPositive,
  height: isPositive,
  scale: isPositive,
  closeScale: isPositive,
})

/** The screens of a product that its launch film shows, without what is damaged in the list of them. */
export const readLaunchFilmScreens = readerOf({
  source: oneOf(['captured', 'uploaded']),
  pictures: listOf(readPicture),
  note: by(trimmedText),
  /** The browser's frame, and the device pixels of screens and of close-ups. */
  frame: optional(by(readFrame)),
  features: optional(by(readSomeFeatures)),
})
export type LaunchFilmScreens = Read<typeof readLaunchFilmScreens>

/** A field of the product that was typed into, for the film to type over. */
export type TypedField = RecordOf<typeof FIELD_LOOK> & {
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

/** The features that hold a whole press. */
export function readLaunchFilmCapturedFeatures(value: unknown): readonly CapturedFeature[] {
  const features = Array.isArray(value) ? readable(value, readFeature) : []
  return features.filter(({ presses }) => presses.length > 0)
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

function readSomeFeatures(value: unknown): readonly CapturedFeature[] | undefined {
  const features = readLaunchFilmCapturedFeatures(value)
  return features.length > 0 ? features : undefined
}

function readFilledBox(value: unknown): CaptureBox | undefined {
  const box = readBox(value)
  return box && box.width > 0 && box.height > 0 ? box : undefined
}
