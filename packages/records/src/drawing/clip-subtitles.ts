import { hasHebrew } from '../core/has-hebrew.ts'
import { CLIP_PLATFORM_NAMES, type Clip } from '../footage/clip/clip.ts'
import { CLIP_FRAME, type FramingPlan, STACKED_CAMERA_HEIGHT } from '../footage/clip/clip-framing.ts'
import { fitHow, fitKind } from '../footage/uploaded/uploaded-fit.ts'
import { HEBREW_SUBTITLES } from '../text-style/hebrew-subtitles.ts'
import { writtenDirection } from '../text-style/reading-direction.ts'
import { inReadingOrder, rowStart } from '../text-style/reading-order.ts'
import { assFile, DIRECTION_FROM_TEXT } from './ass-file.ts'
import { ONE_ROW_BREAKS, plainSubtitle, type SpokenWord, spokenLines, timedLines } from './spoken-lines.ts'

/** In seconds, and in pixels of the frame. */
export const CLIP_SUBTITLES = {
  ...ONE_ROW_BREAKS,
  hold: 0.25,
  shortest: 0.45,
  size: 70,
  outline: 7,
  /** Below it the platforms lay their own buttons and caption. */
  bottom: 1380,
  side: 70,
  creditSize: 38,
  creditLeft: 56,
  /** From the top of the gameplay. */
  creditDown: 28,
  /** Keeps the credit below the platforms' top bar. */
  creditLeast: 190,
  iconWidth: 44,
  iconGap: 14,
} as const

const CAMERA = 'm 0 6 l 28 6 l 28 28 l 0 28 m 31 14 l 44 6 l 44 28 l 31 20'

type Size = { readonly width: number; readonly height: number }
type Framing = Pick<FramingPlan, 'kind'>

type ClipAssInput = {
  readonly words: readonly SpokenWord[]
  readonly credit: Clip['credit']
  readonly framing: Framing
  /** Of the Clip's own picture. */
  readonly size: Size
  readonly seconds: number
  readonly font: { readonly name: string; readonly bold: boolean }
}

/** A Clip's subtitles, with the Creator's credit on the picture. */
export function clipAss({ words, credit, framing, size, seconds, font }: ClipAssInput): string {
  const { creditSize, outline, bottom, side, iconWidth, iconGap } = CLIP_SUBTITLES
  const { x, y } = clipCreditPlace(framing, size)
  const white = {
    font: font.name,
    bold: font.bold,
    ink: '&H00FFFFFF',
    outlineColour: '&H00141414',
    back: '&H00000000',
    borderStyle: 1,
    shadow: 0,
    side,
    encoding: DIRECTION_FROM_TEXT,
  }
  const marginV = CLIP_FRAME.height - bottom
  const spoken = words.map(({ word }) => word).join(' ')
  const throughout = { layer: 1, start: 0, end: seconds, style: 'Credit' }
  return assFile({
    frame: CLIP_FRAME,
    wrapStyle: 0,
    styles: [
      { ...white, name: 'Words', size: CLIP_SUBTITLES.size, outline, alignment: 2, marginV },
      { ...white, name: 'Credit', size: creditSize, outline: 4, alignment: 7, marginV: 0 },
    ],
    events: [
      ...clipSubtitleLines(words, seconds).map(line => ({
        ...line,
        text: withHebrewFont(inOwnDirection(line.text, spoken)),
        layer: 0,
        style: 'Words',
      })),
      { ...throughout, text: `{\\an7\\pos(${x},${y + 4})\\p1}${CAMERA}{\\p0}` },
      {
        ...throughout,
        text: `{\\an7\\pos(${x + iconWidth + iconGap},${y})}${withHebrewFont(clipCreditWords(credit))}`,
      },
    ],
  })
}

export function clipSubtitleLines(
  words: readonly SpokenWord[],
  seconds: number,
): readonly { readonly start: number; readonly end: number; readonly text: string }[] {
  return timedLines(spokenLines(words, seconds, CLIP_SUBTITLES), seconds, CLIP_SUBTITLES).map(line => ({
    start: line.start,
    end: line.end,
    text: line.words.map(({ text }) => text).join(' '),
  }))
}

/** The credit's top left corner: just inside the top of the gameplay. */
export function clipCreditPlace(
  framing: Framing,
  { width, height }: Size,
): { readonly x: number; readonly y: number } {
  const { creditLeft: x, creditDown, creditLeast } = CLIP_SUBTITLES
  if (framing.kind !== 'fitted') return { x, y: STACKED_CAMERA_HEIGHT + creditDown }
  const kind = fitKind(width, height)
  if (kind === undefined || fitHow(kind) === 'crop') return { x, y: creditLeast }
  const shownHeight = 2 * Math.floor((CLIP_FRAME.width * height) / width / 2)
  return { x, y: Math.max(creditLeast, Math.round((CLIP_FRAME.height - shownHeight) / 2) + creditDown) }
}

export function clipCreditWords({ creator, platform }: Clip['credit']): string {
  return `${plainSubtitle(creator)} · ${CLIP_PLATFORM_NAMES[platform]}`
}

function inOwnDirection(text: string, spoken: string): string {
  const dir = writtenDirection(text, spoken)
  return rowStart(text, dir) + inReadingOrder(text, dir)
}

function withHebrewFont(text: string): string {
  return hasHebrew(text) ? `{${HEBREW_SUBTITLES.tags}}${text}` : text
}
