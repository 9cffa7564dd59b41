import type { CaptionProps } from '../../compositions/reel/reel-props.ts'
import {
  fieldsOf,
  isNumber,
  isRecord,
  isString,
  jsonText,
  type ReadResult,
  unreadable,
} from '../../core/parsed.ts'
import { toDecimals } from '../../core/rounding.ts'
import { type Read, readerOf } from '../../core/shape.ts'

/** What a render writes beside its video. */
export const CAPTIONS_FILE = 'captions.json'

/** Words on screen: when, in seconds, and their box, in pixels. */
const readShown = readerOf({
  text: isString,
  start: isNumber,
  end: isNumber,
  x: isNumber,
  y: isNumber,
  w: isNumber,
  h: isNumber,
})
export type ShownCaption = Read<typeof readShown>

export type ShownCaptions = {
  readonly drawn: boolean
  readonly style?: 'word_cloud'
  readonly captions: readonly ShownCaption[]
}

type DrawnCaption = Pick<CaptionProps, 'text' | 'from' | 'to' | 'x' | 'top' | 'w' | 'h'>

const MAX_PROBLEMS = 5
/** Of a caption's box, both sides together. */
const BOX_PADDING = 6

/** The captions file of a render whose captions are boxes timed in frames. */
export function captionsFile(boxes: readonly DrawnCaption[], fps: number, drawn: boolean): ShownCaptions {
  const captions = boxes.map(({ text, from, to, x, top, w, h }) => ({
    text,
    start: toDecimals(from / fps, 3),
    end: toDecimals(to / fps, 3),
    x: x + BOX_PADDING / 2,
    y: top,
    w: w - BOX_PADDING,
    h,
  }))
  return { drawn, captions: drawn ? captions : [] }
}

export function wordCloudFile(captions: readonly ShownCaption[]): ShownCaptions {
  return { drawn: true, style: 'word_cloud', captions }
}

/** Reads a captions file. A bare list counts as captions that were drawn. */
export function parseShownCaptions(value: unknown): ReadResult<ShownCaptions> {
  const {
    drawn,
    style,
    captions: list,
  } = isRecord(value) ? value : fieldsOf({ drawn: true, captions: value })
  if (typeof drawn !== 'boolean') {
    return unreadable(
      'The captions file does not say whether the render drew captions: "drawn" is true or false.',
    )
  }
  if (style !== undefined && style !== 'word_cloud') {
    return unreadable('The captions file has a "style" that is not "word_cloud".')
  }
  if (!Array.isArray(list)) return unreadable('The captions are not a list.')
  const problems: string[] = []
  const captions = readCaptionList(list, problems)
  if (problems.length > 0) return { ok: false, problems: problems.slice(0, MAX_PROBLEMS) }
  return { ok: true, value: { drawn, ...(style && { style }), captions } }
}

/** The good captions of a list. Each bad one adds a problem. */
export function readCaptionList(list: readonly unknown[], problems: string[]): readonly ShownCaption[] {
  return list.flatMap((entry, index) => {
    const caption = readCaption(entry, `Caption ${index + 1}`)
    if (!caption.ok) problems.push(...caption.problems)
    return caption.ok ? [caption.value] : []
  })
}

function readCaption(entry: unknown, label: string): ReadResult<ShownCaption> {
  const caption = readShown(entry)
  if (!caption) {
    return unreadable(
      `${label} is not { "text": words, "start": seconds, "end": seconds, "x", "y", "w", "h": pixels }.`,
    )
  }
  const { text, start, end, w, h } = caption
  return start < 0 || end < start || w < 0 || h < 0
    ? unreadable(
        `${label} (${jsonText(text)}) has a time before the video starts, an end before its start or a box with a negative size.`,
      )
    : { ok: true, value: caption }
}
