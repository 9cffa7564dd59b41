import {
  allRead,
  checkedValue,
  isNotNegative,
  isNumber,
  isPositive,
  isRecord,
  isWholePositive,
  jsonText,
  type ReadResult,
  readList,
  unreadable,
} from '../core/parsed.ts'

export const CUTS_MAX = 40
export const CUT_BOXES_MAX = 3

/** Left, top, width and height, in the video's own pixels. */
export type CutBox = readonly [left: number, top: number, width: number, height: number]

/** A stretch of one file of the footage. */
export type Cut = {
  /** The file's place among the footage's names, from 1. */
  readonly n: number
  readonly from: number
  readonly to: number
  /** What the cut is framed on, one box above the other. Without them it is framed where its picture shows most. */
  readonly boxes?: readonly CutBox[]
}

/** Reads the cuts that follow one another in a clip, as a list or as an AI step's answer with such a list. */
export function readCutList(value: unknown): ReadResult<readonly Cut[]> {
  const entries = isRecord(value) ? value.cuts : value
  if (!Array.isArray(entries) || entries.length === 0) return unreadable('The cut list holds no cuts.')
  if (entries.length > CUTS_MAX) {
    return unreadable(`The cut list holds ${entries.length} cuts; a Post has at most ${CUTS_MAX}.`)
  }
  return allRead(Array.from(entries, (entry: unknown, index) => readCut(entry, `Cut ${index + 1}`)))
}

/** Tells an AI which of its cuts a clip shows at these seconds, one sentence for each that falls in the clip. */
export function cutsAtSeconds(cuts: readonly Cut[], seconds: readonly number[]): readonly string[] {
  const ends = endsOf(cuts)
  return [...new Set(seconds)]
    .filter(second => second >= 0)
    .toSorted((one, other) => one - other)
    .flatMap(second => {
      const place = ends.findIndex(end => second < end)
      const cut = cuts[place]
      if (!cut) return []
      const { n, from, to } = cut
      return [`At ${second} s the reel shows your cut ${place + 1} (file ${n}, ${from} to ${to} s).`]
    })
}

/** Where each cut ends when they follow one another. */
function endsOf(cuts: readonly Cut[]): readonly number[] {
  let end = 0
  return cuts.map(({ from, to }) => {
    end += Math.max(0, to - from)
    return end
  })
}

function readCut(value: unknown, where: string): ReadResult<Cut> {
  if (!isRecord(value)) return unreadable(`${where} is not an object.`)
  const { n, from, to } = value
  const isFile = isWholePositive(n)
  const isStart = isNotNegative(from)
  const isSpan = isNumber(from) && isNumber(to) && to > from
  const boxes = readBoxes(value.boxes, where)
  return checkedValue(
    isFile && isSpan && boxes.ok
      ? { n, from, to, ...(boxes.value.length > 0 && { boxes: boxes.value }) }
      : undefined,
    [
      !isFile &&
        `${where}: n ${jsonText(n)} is not a file of the footage; write a whole number, counted from 1.`,
      !isStart && `${where}: from ${jsonText(from)} is not a second of the file.`,
      !isSpan && `${where}: to ${jsonText(to)} is not a second after from.`,
      ...(boxes.ok ? [] : boxes.problems),
    ],
  )
}

function readBoxes(value: unknown, where: string): ReadResult<readonly CutBox[]> {
  if (value === undefined) return { ok: true, value: [] }
  if (!Array.isArray(value) || value.length > CUT_BOXES_MAX) {
    return unreadable(`${where}: boxes is a list of 1 to ${CUT_BOXES_MAX} boxes, set one above the other.`)
  }
  return readList(
    value,
    readBox,
    place => `${where}, box ${place} is not a box [left, top, width, height] in the video's own pixels.`,
  )
}

function readBox(value: unknown): CutBox | undefined {
  if (!Array.isArray(value) || value.length !== 4) return undefined
  const [left, top, width, height]: readonly unknown[] = value
  const isBox =
    isNumber(left) && isNumber(top) && left >= 0 && top >= 0 && isPositive(width) && isPositive(height)
  return isBox ? [left, top, width, height] : undefined
}
