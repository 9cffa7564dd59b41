import {
  type ClipRules,
  type LineRange,
  type LyricPart,
  partsThatFit,
} from '@vellora/records/footage/lyric/lyric-parts.ts'
import type { LyricTimings } from '@vellora/records/footage/lyric/lyric-timings.ts'

/** A part of a song that an earlier Post took, and the Post's title. */
export type UsedPart = LineRange & { readonly title?: string }

/** What a Post may be made of. */
export type SongChoices = {
  /** The parts that fit, those nearest to the length wanted first. */
  readonly parts: readonly LyricPart[]
  /** The parts taken already; none once the song starts over. */
  readonly used: readonly UsedPart[]
  readonly lastLine: number
  /** Where in the song the footage ends, when that keeps lines out. */
  readonly footageSeconds: number | undefined
}

/** The parts of a song that a Post can be made of. Once every part was taken, the song starts over. */
export function songChoices(
  timings: LyricTimings,
  rules: ClipRules,
  taken: readonly UsedPart[],
  footageEnd: number | undefined,
): SongChoices {
  const isLimit = footageEnd !== undefined && leavesRoom(timings, rules, footageEnd)
  const footageSeconds = isLimit ? footageEnd : undefined
  const fresh = partsWithin(timings, rules, taken, footageSeconds)
  const startsOver = fresh.length === 0 && taken.length > 0
  return {
    parts: nearestFirst(startsOver ? partsWithin(timings, rules, [], footageSeconds) : fresh, rules),
    used: startsOver ? [] : taken,
    lastLine: lastLineSung(timings, footageSeconds),
    footageSeconds,
  }
}

/** Whether footage that ends before the song does is still long enough for a part of it. */
function leavesRoom(timings: LyricTimings, rules: ClipRules, footageEnd: number): boolean {
  return (
    footageEnd < timings.seconds &&
    footageEnd >= rules.minSeconds &&
    partsWithin(timings, rules, [], footageEnd).length > 0
  )
}

/** Parts of whole sections, or of single lines where no sections fit. */
function partsWithin(
  timings: LyricTimings,
  rules: ClipRules,
  used: readonly LineRange[],
  footageSeconds: number | undefined,
): readonly LyricPart[] {
  const wanted = { used, footageSeconds, lastLine: lastLineSung(timings, footageSeconds) }
  const bySection = partsThatFit(timings, rules, wanted)
  return bySection.length > 0 ? bySection : partsThatFit(timings, rules, { ...wanted, byLine: true })
}

/** The last line that is sung by a time with all lines before it, which may go on longer than it does. */
function lastLineSung({ lines }: LyricTimings, by = Number.POSITIVE_INFINITY): number {
  const unsung = lines.findIndex(({ end }) => end > by)
  return unsung < 0 ? lines.length : unsung
}

function nearestFirst(
  parts: readonly LyricPart[],
  { minSeconds, maxSeconds }: ClipRules,
): readonly LyricPart[] {
  const wanted = (minSeconds + maxSeconds) / 2
  const off = ({ seconds }: LyricPart) => Math.abs(seconds - wanted)
  return parts.toSorted(
    (one, other) => off(one) - off(other) || one.from - other.from || one.seconds - other.seconds,
  )
}
