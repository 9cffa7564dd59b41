/*
 * Provides three separate hooks for tables that move: one keeps removed rows on show for a while,
 * one animates a box from its old height to its new one, and one tells whether a box can scroll
 * further sideways. `useLeavingRows` compares each new list with the last through `historyAfter`
 * and weaves the leaving rows back in at their former places.
 */
import { useEffect, useLayoutEffect, useRef, useState } from 'react'

export type DrawnRow<Row> = { readonly row: Row; readonly late: boolean; readonly leaving: boolean }

type RowHistory<Row> = {
  readonly scope: string
  readonly rows: readonly Row[]
  readonly late: ReadonlySet<string>
  readonly leaving: readonly { readonly row: Row; readonly place: number }[]
}

/** Marks the rows that came after a scope's first rows, and keeps those that went for `leaveMs`. `rows` must be memoised. */
export function useLeavingRows<Row>(
  rows: readonly Row[],
  keyOf: (row: Row) => string,
  scope: string,
  leaveMs: number,
): readonly DrawnRow<Row>[] {
  const fresh: RowHistory<Row> = { scope, rows, late: new Set(), leaving: [] }
  const [history, setHistory] = useState(fresh)
  // Setting state while rendering makes React render again at once, before it paints. That ends
  // because the new history holds this very `rows`; a list built anew on each render would loop.
  if (history.scope !== scope) setHistory(fresh)
  else if (history.rows !== rows) setHistory(historyAfter(history, rows, keyOf))

  const { leaving, late } = history
  // Each new list makes a new `leaving` array, which restarts the timer, so the leaving rows go
  // together, `leaveMs` after the last change.
  useEffect(() => {
    if (leaving.length === 0) return
    const timer = setTimeout(() => setHistory(now => ({ ...now, leaving: [] })), leaveMs)
    return () => clearTimeout(timer)
  }, [leaving, leaveMs])

  // The places are in ascending order, so each splice can count on the earlier rows being back. If
  // B and D leave A B C D, B goes in at 1 and D at 3, which restores the order.
  const drawn = history.rows.map(row => ({ row, late: late.has(keyOf(row)), leaving: false }))
  if (leaveMs > 0)
    for (const { row, place } of leaving) drawn.splice(place, 0, { row, late: false, leaving: true })
  return drawn
}

/** Animates a box's height when `state` changes. Call what it returns just before the change. */
export function useHeightChange(box: HTMLElement | null, state: unknown, ms: number): () => void {
  const before = useRef<number>(undefined)
  // Runs after the DOM has changed and before paint, so `offsetHeight` is already the new height.
  // The old height is cleared once used, so a later change without a fresh measure doesn't
  // animate.
  useLayoutEffect(() => {
    if (!box || before.current === undefined) return
    const frames = [before.current, box.offsetHeight].map(height => ({
      height: `${height}px`,
      overflowY: 'hidden',
    }))
    before.current = undefined
    box.animate(frames, { duration: ms, easing: 'ease-out' })
  }, [box, state, ms])
  return () => {
    before.current = box?.offsetHeight
  }
}

function historyAfter<Row>(
  before: RowHistory<Row>,
  rows: readonly Row[],
  keyOf: (row: Row) => string,
): RowHistory<Row> {
  const had = new Set(before.rows.map(keyOf))
  const has = new Set(rows.map(keyOf))
  // A row stays late for as long as it is in the list. One that returns while leaving drops out of
  // `leaving` and counts as late, since the last list lacked it.
  return {
    scope: before.scope,
    rows,
    late: new Set([...has].filter(key => before.late.has(key) || !had.has(key))),
    leaving: [...before.leaving, ...before.rows.map((row, place) => ({ row, place }))]
      .filter(({ row }) => !has.has(keyOf(row)))
      .sort((one, other) => one.place - other.place),
  }
}

/** Whether a box that scrolls sideways has more to show at its end. */
export function useScrollState(box: HTMLElement | null, on: boolean): boolean {
  const [hasMore, setHasMore] = useState(false)
  // The one pixel of slack allows for a fractional `scrollLeft`: with 600 of 1000 pixels visible,
  // 399.5 already counts as the end.
  useEffect(() => {
    if (!box || !on) return
    // Right to left, `scrollLeft` runs below zero.
    const measure = () => setHasMore(Math.abs(box.scrollLeft) + box.clientWidth < box.scrollWidth - 1)
    // Observing also reports once at the start, which gives the first measure. The content is
    // watched too, since it can widen while the box keeps its size.
    const observer = new ResizeObserver(measure)
    observer.observe(box)
    if (box.firstElementChild) observer.observe(box.firstElementChild)
    box.addEventListener('scroll', measure, { passive: true })
    return () => {
      observer.disconnect()
      box.removeEventListener('scroll', measure)
    }
  }, [box, on])
  // `hasMore` keeps its last value once `on` is false, so it is masked here.
  return on && hasMore
}
