import { isNumber } from '../core/parsed.ts'

/** From when to when, in seconds. */
export type TimeStretch = { readonly start: number; readonly end: number }

export function stretchLength({ start, end }: TimeStretch): number {
  return end - start
}

/** The stretches between starts and ends as FFmpeg reports them; one that is left open lasts until the end. */
export function stretchesBetween(
  marks: readonly { readonly start?: number; readonly end?: number }[],
  seconds: number,
): readonly TimeStretch[] {
  const stretches: TimeStretch[] = []
  let open: number | undefined
  const close = (end: number) => {
    if (open !== undefined) stretches.push({ start: open, end })
    open = undefined
  }
  for (const { start, end } of marks) {
    if (isNumber(start)) open = start
    if (isNumber(end)) close(end)
  }
  close(Math.max(open ?? 0, isNumber(seconds) ? seconds : 0))
  return stretches
}
