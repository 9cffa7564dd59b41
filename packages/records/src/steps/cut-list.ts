import {
  isNumber,
  isPositive,
  isRecord,
  isWholePositive,
  jsonText,
  type ReadResult,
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
  const problems: string[] = []
  const cuts = Array.from(entries, (entry: unknown, index) => readCut(entry, `Cut ${index + 1}`, problems))
  return problems.length > 0
    ? { ok: false, problems }
    : { ok: true, value: cuts.filter(cut => cut !== undefined) }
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

function readCut(value: unknown, where: string, problems: string[]): Cut | undefined {
  if (!isRecord(value)) {
    problems.push(`${where} is not an object.`)
    return undefined
  }
  const { n, from, to } = value
  const isSpan = isNumber(from) && isNumber(to) && to > from
  if (!isWholePositive(n)) {
    problems.push(
      `${where}: n ${jsonText(n)} is not a file of the footage; write a whole number, counted from 1.`,
    )
  }
  if (!isNumber(from) || from < 0) {
    problems.push(`${where}: from ${jsonText(from)} is not a second of the file.`)
  }
  if (!isSpan) problems.push(`${where}: to ${jsonText(to)} is not a second after from.`)
  const boxes = readBoxes(value.boxes, where, problems)
  return isWholePositive(n) && isSpan ? { n, from, to, ...(boxes.length > 0 && { boxes }) } : undefined
}

function readBoxes(value: unknown, where: string, problems: string[]): readonly CutBox[] {
  if (value === undefined) return []
  if (!Array.isArray(value) || value.length > CUT_BOXES_MAX) {
    problems.push(`${where}: boxes is a list of 1 to ${CUT_BOXES_MAX} boxes, set one above the other.`)
    return []
  }
  return Array.from(value, readBox).flatMap((box, index) => {
    if (box) return [box]
    problems.push(
      `${where}, box ${index + 1} is not a box [left, top, width, height] in the video's own pixels.`,
    )
    return []
  })
}

function readBox(value: unknown): CutBox | undefined {
  if (!Array.isArray(value) || value.length !== 4) return undefined
  const [left, top, width, height]: readonly unknown[] = value
  const isBox =
    isNumber(left) && isNumber(top) && left >= 0 && top >= 0 && isPositive(width) && isPositive(height)
  return isBox ? [left, top, width, height] : undefined
}
