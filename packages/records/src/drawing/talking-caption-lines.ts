import type { WordsPlace } from '../compositions/pictures/picture-settings.ts'
import type { FaceBox } from '../footage/talking/talking-face.ts'
import type { TalkingLook } from '../footage/talking/talking-looks.ts'
import type { TimedWord } from '../footage/talking/talking-timeline.ts'
import { CLIP_SUBTITLES } from './clip-subtitles.ts'
import {
  continuesLine,
  fitsLine,
  type LineBreaks,
  type LineWord,
  spokenLines,
  timedLines,
} from './spoken-lines.ts'

/** In pixels of the frame, and in seconds. */
export const TALKING_CAPTIONS = {
  width: 1080,
  height: 1920,
  bottom: CLIP_SUBTITLES.bottom,
  /** A tall phone crops about 100 pixels off each side. */
  side: 120,
  faceGap: 40,
  /** The hook goes no higher to make way for a face. */
  highest: 260,
  /** Words that make way for a face stay below this, clear of the hook and the 3D pictures. */
  highestWords: 520,
  /** The size of words that a near face leaves one row. */
  nearScale: 0.72,
  hookTop: 300,
  hookSeconds: 2.8,
  hookLeast: 0.5,
  hold: 0.3,
  shortest: 0.5,
  fadeOut: 0.12,
  /** How long a key word takes to light up. */
  light: 0.08,
  travel: 40,
  startScale: 85,
  startBlur: 10,
  bigScale: 2,
  /** On one row. */
  maxWords: 4,
  rows: 2,
  leastLetters: 8,
  /** A key word that cannot grow this much does not grow. */
  leastBig: 1.2,
} as const

export const CAPTION_ROW_WIDTH = TALKING_CAPTIONS.width - 2 * TALKING_CAPTIONS.side
export const CAPTION_LINE_HEIGHT = 1.1

export type CaptionWord = LineWord & { readonly key: boolean }
export type CaptionLine = {
  readonly start: number
  readonly end: number
  readonly words: readonly CaptionWord[]
}

/** Where a Post's words stand, and how they fit there. */
export type CaptionsPlace = {
  readonly bottom: number
  readonly height: number
  /** That a line may have. */
  readonly rows: number
  /** Of the look's size. */
  readonly scale: number
}

type Measures = Pick<TalkingLook, 'size' | 'width' | 'mark'>
type Line = readonly LineWord[]

/** Puts every split that overflows behind all that fit. */
const OVERFLOW_PENALTY = 1000

export function talkingLineBreaks({ size, width }: Measures, rows: number): Required<LineBreaks> {
  return {
    rows,
    maxWords: TALKING_CAPTIONS.maxWords * rows,
    maxLetters: Math.max(TALKING_CAPTIONS.leastLetters, Math.floor(CAPTION_ROW_WIDTH / (size * width))),
    pause: CLIP_SUBTITLES.pause,
  }
}

/** The first word of a line's second row. The rows come out even, the top one rather the longer. */
export function talkingRowBreak(
  texts: readonly string[],
  { maxWords, maxLetters, rows = 1 }: LineBreaks,
): number | undefined {
  const letters = (row: readonly string[]) => row.join(' ').length
  const fits = (row: readonly string[]) => row.length <= maxWords / rows && letters(row) <= maxLetters
  if (rows < 2 || texts.length < 2 || fits(texts)) return undefined
  const scores = texts.slice(1).map((_, index) => {
    const [top, under] = [texts.slice(0, index + 1), texts.slice(index + 1)]
    return Math.max(letters(top), letters(under) + 0.5) + (fits(top) && fits(under) ? 0 : OVERFLOW_PENALTY)
  })
  return scores.indexOf(Math.min(...scores)) + 1
}

/** `key` names words by their `n`. No line spans a cut. */
export function talkingCaptionLines(
  words: readonly TimedWord[],
  key: readonly number[],
  breaks: Required<LineBreaks>,
  seconds: number,
): readonly CaptionLine[] {
  const starts = words.flatMap(({ breath }, at) => (at === 0 || breath ? [at] : []))
  const lines = starts.flatMap((first, run) => {
    const ofRun = spokenLines(words.slice(first, starts[run + 1]), seconds, breaks)
    return withoutLoneWords(ofRun, breaks).map(line => line.map(word => ({ ...word, at: first + word.at })))
  })
  const isKey = (word: LineWord | undefined) => word !== undefined && key.includes(words[word.at]?.n ?? -1)
  const marked = lines.map(line =>
    line.map((word, at) => ({ ...word, key: isKey(word) || (isKey(line[at - 1]) && isKey(line[at + 1])) })),
  )
  return timedLines(marked, seconds, TALKING_CAPTIONS)
}

/**
 * Below the face, in one small row where there is no room for more; above a face that is low in the frame. Words that
 * are asked for in the middle stand as near to it as the face lets them.
 */
export function talkingCaptionsPlace(
  { size, mark }: Measures,
  face?: FaceBox,
  asked?: WordsPlace,
): CaptionsPlace {
  const { height, bottom, faceGap, highestWords, rows, nearScale } = TALKING_CAPTIONS
  const placeOf = (most: number, scale: number) => {
    // A big key word takes a row of its own, twice as high.
    const [ofLine, high] = mark === 'big' ? [1, 3] : [most, most]
    return { bottom, rows: ofLine, scale, height: size * scale * high * CAPTION_LINE_HEIGHT }
  }
  const [usual, small] = [placeOf(rows, 1), placeOf(1, nearScale)]
  const underFace = face ? face.y + face.height + faceGap : 0
  const middle = Math.round(Math.max((height + usual.height) / 2, underFace + usual.height))
  if (asked === 'middle' && middle < bottom) return { ...usual, bottom: middle }
  if (!face) return usual
  const under = [usual, small].find(({ height }) => face.y + face.height <= bottom - height)
  if (under) return under
  const above = face.y - faceGap
  // With no room anywhere, the small row lies on the chin and leaves the mouth free.
  return above - usual.height >= highestWords ? { ...usual, bottom: Math.round(above) } : small
}

/** A word that is left alone in mid-sentence joins the line before it, or takes that line's last word. */
function withoutLoneWords(lines: readonly Line[], breaks: LineBreaks): readonly Line[] {
  const kept: Line[] = []
  for (const line of lines) {
    const before = kept.at(-1)
    const lone = line.length === 1 ? line[0] : undefined
    if (!before || !lone || !continuesLine(before, lone, breaks)) kept.push(line)
    else if (fitsLine([...before, lone], breaks)) kept.splice(-1, 1, [...before, lone])
    else if (before.length > 1) kept.splice(-1, 1, before.slice(0, -1), [...before.slice(-1), lone])
    else kept.push(line)
  }
  return kept
}
