import { roundTo2 } from '@vellora/records/core/rounding.ts'
import type { HeardWord } from '@vellora/records/timings/word-timings.ts'

const LEAD_SECONDS = 0.5

/** The seconds at which the parts of a song begin that are shown with their words: each with the line that is nearest. */
export function songParts(words: readonly HeardWord[], seconds: number): readonly number[] {
  // The words of a song that came without its lyrics are in no lines.
  const isFirst = ({ line }: HeardWord, place: number) =>
    line === undefined || line !== words[place - 1]?.line
  const lines = words.filter(isFirst).map(({ start }) => start)
  const first = words[0]?.start ?? 0
  const count = Math.max(1, Math.round(((words.at(-1)?.end ?? 0) - first) / seconds))
  return Array.from({ length: count }, (_, part) => {
    const about = first + part * seconds
    const [nearest = first] = lines.toSorted((one, other) => Math.abs(one - about) - Math.abs(other - about))
    return roundTo2(Math.max(0, nearest - LEAD_SECONDS))
  })
}
