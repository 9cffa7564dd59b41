import { blink, frameRuns } from '../film-lines.ts'
import { type HeadingBlock, LAUNCH_FILM_RUNTIME, type ScheduledLine } from '../film-schedule.ts'
import type { FilmTiming, PlacedLine } from './draft.ts'

const USUAL_STAY_SECONDS = 1.2

/** Groups the headings. `inputsReady` are the frames by which a screen must be seen again. */
export function headingBlocks(
  headings: readonly PlacedLine[],
  inputsReady: readonly number[],
  timing: FilmTiming,
): readonly HeadingBlock[] {
  const inOrder = headings.toSorted((one, other) => one.line.first - other.line.first)
  return [...Map.groupBy(inOrder, ({ placing, line }) => placing.block ?? line.n).values()].map(lines => {
    const out = leavingFrame(lines, inputsReady, timing)
    const end = out + LAUNCH_FILM_RUNTIME.leaveFrames
    const rows = rowsOf(lines, end)
    const shown = rows.flat()
    const from = Math.min(...shown.map(line => line.first))
    const rests = (frame: number) =>
      !shown.some(({ first, last }) => first <= frame && frame <= last) &&
      shown.some(({ last, to }) => last < frame && frame < to)
    return { rows, from, out, end, caret: frameRuns(from, out, rests).flatMap(run => blink(...run)) }
  })
}

/** When asked, but gone before the next input; holding after the last letter wins over that, and the film's end over all. */
function leavingFrame(
  lines: readonly PlacedLine[],
  inputsReady: readonly number[],
  { fps, frames, frameAt }: FilmTiming,
): number {
  const { headingHoldSeconds, leaveFrames } = LAUNCH_FILM_RUNTIME
  const last = Math.max(...lines.map(({ line }) => line.last))
  const asked = Math.max(
    last + Math.round(USUAL_STAY_SECONDS * fps),
    ...lines.map(({ placing }) => frameAt(placing.out ?? 0)),
  )
  const nextReady = Math.min(...inputsReady.filter(ready => ready > last))
  const readUntil = last + Math.round(headingHoldSeconds * fps) + 1
  return Math.min(Math.max(Math.min(asked, nextReady - leaveFrames), readUntil), frames - leaveFrames)
}

function rowsOf(lines: readonly PlacedLine[], end: number): readonly (readonly ScheduledLine[])[] {
  const rows: ScheduledLine[][] = []
  for (const { placing, line } of lines) {
    const shown = { ...line, from: line.first, to: end }
    const row = placing.place === 'swap' ? rows.at(-1) : undefined
    // A row's first line stays; each word after it gives way to the next.
    const replaced = row && row.length > 1 ? row.splice(-1) : []
    if (row) row.push(...replaced.map(word => ({ ...word, to: line.first })), shown)
    else rows.push([shown])
  }
  return rows
}
