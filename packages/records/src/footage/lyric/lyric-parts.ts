import { fieldsOf, isNumber, isPositive, type ReadResult, unreadable, valueRead } from '../../core/parsed.ts'
import { milliseconds } from '../../core/rounding.ts'
import type { Step } from '../../recipes/recipe.ts'
import type { LyricTimings, TimedLyricLine } from './lyric-timings.ts'

/** How long a clip starts before its first line, and runs on after its last word. */
export const CLIP_LEAD_SECONDS = 0.6
export const CLIP_TAIL_SECONDS = 1

/** The shortest and the longest clip. */
export type ClipRules = { readonly minSeconds: number; readonly maxSeconds: number }
/** How long a part of a song is, where nobody asks for a length, and the limits of what may be asked for. */
export const LYRIC_CLIP: ClipRules = { minSeconds: 10, maxSeconds: 45 }

/** The numbers of the first and the last line of a part of a song. */
export type LineRange = { readonly from: number; readonly to: number }

/** A part of a song that a clip can be made of. */
export type LyricPart = LineRange & {
  /** The clip's length. */
  readonly seconds: number
  /** The sections that it spans; none in lyrics without sections. */
  readonly names: readonly string[]
}

type PartsWanted = {
  /** The parts that earlier Posts took. */
  readonly used?: readonly LineRange[]
  readonly lastLine?: number
  readonly footageSeconds?: number
  /** Whether a part may start and end inside a section. */
  readonly byLine?: boolean
}

/** What parts are put together from: a section, or a single line. */
type Block = LineRange & { readonly names: readonly string[] }

/** A pause inside a line this long is no pause in singing. */
const LINE_PAUSE_SECONDS = 4
const LEAST_WORD_SECONDS = 0.1

export function parseClipRules(value: unknown): ReadResult<ClipRules> {
  const { minSeconds, maxSeconds } = fieldsOf(value)
  return isPositive(minSeconds) && isNumber(maxSeconds) && maxSeconds >= minSeconds
    ? { ok: true, value: { minSeconds, maxSeconds } }
    : unreadable(
        'needs settings.clip as { minSeconds, maxSeconds }, the shortest and longest clip in seconds, the longest not shorter than the shortest.',
      )
}

/** The longest clip that any of a Recipe's steps may choose, in seconds. */
export function longestClip(steps: readonly Pick<Step, 'settings'>[]): number | undefined {
  const clips = steps.flatMap(({ settings }) => valueRead(parseClipRules(settings.clip)) ?? [])
  return clips.length > 0 ? Math.max(...clips.map(({ maxSeconds }) => maxSeconds)) : undefined
}

/** When the last of some lines has been sung. */
export function sungUntil({ lines }: Pick<LyricTimings, 'lines'>, { from, to }: LineRange): number {
  return Math.max(0, ...lines.slice(from - 1, to).map(({ end }) => end))
}

/** Where the clip around some lines starts and ends in the song; the lines beside them stay out where they can. */
export function clipRange(
  timings: Pick<LyricTimings, 'lines' | 'seconds'>,
  range: LineRange,
  footageSeconds = Number.POSITIVE_INFINITY,
): { readonly start: number; readonly end: number } {
  const { lines, seconds } = timings
  const first = lines[range.from - 1]?.start ?? 0
  const before = lines[range.from - 2]?.end ?? 0
  const after = lines[range.to]?.start ?? Number.POSITIVE_INFINITY
  const sung = sungUntil(timings, range)
  const tail = Math.max(sung, Math.min(sung + CLIP_TAIL_SECONDS, after))
  return {
    start: milliseconds(Math.min(first, Math.max(0, before, first - CLIP_LEAD_SECONDS))),
    end: milliseconds(Math.min(seconds, footageSeconds, tail)),
  }
}

/** A song's sections as they are sung. One sung again straight away is one section. */
export function namedParts({
  lines,
}: Pick<LyricTimings, 'lines'>): readonly (LineRange & { readonly name: string })[] {
  if (lines.every(({ section }) => section === undefined)) return []
  const parts: (LineRange & { readonly name: string })[] = []
  let last: string | number | undefined
  for (const { n, part, section } of lines) {
    const heading = part ?? section ?? ''
    const open = heading === last ? parts.pop() : undefined
    parts.push({ from: open?.from ?? n, to: n, name: section ?? 'Opening' })
    last = heading
  }
  return parts
}

/** All parts of a song that give a clip of a fitting length and can be shown word by word. */
export function partsThatFit(
  timings: LyricTimings,
  { minSeconds, maxSeconds }: ClipRules,
  { used = [], lastLine = timings.lines.length, footageSeconds, byLine = false }: PartsWanted = {},
): readonly LyricPart[] {
  const blocks = blocksOf(timings, byLine)
  const isFree = (range: LineRange) => !used.some(other => sharesLine(range, other))
  return blocks.flatMap((first, index) => {
    const parts: LyricPart[] = []
    let names: readonly string[] = []
    for (const block of blocks.slice(index)) {
      const range = { from: first.from, to: block.to }
      if (
        block.to > lastLine ||
        !isFree(range) ||
        timings.lines.slice(block.from - 1, block.to).some(isUnfit)
      )
        break
      const { start, end } = clipRange(timings, range, footageSeconds)
      const seconds = milliseconds(end - start)
      if (seconds > maxSeconds) break
      names = block === first ? block.names.slice(-1) : [...names, ...block.names]
      if (seconds >= minSeconds) parts.push({ ...range, seconds, names })
    }
    return parts
  })
}

export function sharesLine(one: LineRange, other: LineRange): boolean {
  return one.from <= other.to && other.from <= one.to
}

function blocksOf(timings: LyricTimings, byLine: boolean): readonly Block[] {
  const { lines } = timings
  const named = byLine ? [] : namedParts(timings)
  if (named.length === 0) return lines.map(({ n }) => ({ from: n, to: n, names: [] }))
  return named.map(({ from, to, name }) => ({
    from,
    to,
    names: [...(lines[from - 1]?.instrumentalBefore ?? []), name],
  }))
}

/** Whether a line's words cannot be shown as they are sung: squeezed together, torn apart, or mostly guessed. */
function isUnfit({ words }: TimedLyricLine): boolean {
  const length = milliseconds((words.at(-1)?.end ?? 0) - (words[0]?.start ?? 0))
  const isSqueezed = words.length >= 2 && length < milliseconds(words.length * LEAST_WORD_SECONDS)
  const isTorn = words.some(
    ({ start }, index) => milliseconds(start - (words[index - 1]?.end ?? start)) > LINE_PAUSE_SECONDS,
  )
  return isSqueezed || isTorn || words.filter(({ heard }) => heard).length * 2 < words.length
}
