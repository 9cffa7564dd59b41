import {
  type PointerEvent,
  type RefObject,
  startTransition,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'

const ENTRY_GAPS_PX = 9

/** How to scroll to a day, and leave the screen around the grid where it is. */
export const IN_ITS_GRID = { block: 'nearest', inline: 'nearest', container: 'nearest' } as const

/**
 * The narrowest column in which these entries and heads still fit. The style sheet caps what a long name asks for. Of the
 * entries it measures only the one with the most words: laying them all out twice more is slow.
 */
export function timeGridMinColumnWidth(
  entries: readonly HTMLElement[],
  heads: readonly HTMLElement[],
): number {
  const wordiest = entries.toSorted((one, other) => lengthOf(other) - lengthOf(one)).slice(0, 1)
  const measured = [...wordiest, ...heads]
  for (const element of measured) element.classList.add('is-measuring')
  const widest = Math.max(
    0,
    ...wordiest.map(entry => entry.offsetWidth + ENTRY_GAPS_PX),
    ...heads.map(head => head.offsetWidth),
  )
  for (const element of measured) element.classList.remove('is-measuring')
  return widest
}

const lengthOf = ({ textContent }: HTMLElement) => textContent.length

/** Measures only the entry with the most marks: laying a full month out twice more is slow. */
export function monthMinColumnWidth(grid: HTMLElement): number {
  const [fullest] = [...grid.querySelectorAll<HTMLElement>('[data-entry]')].sort(
    (one, other) => other.childElementCount - one.childElementCount,
  )
  if (!fullest) return 0
  fullest.classList.add('is-measuring')
  const width = fullest.offsetWidth + ENTRY_GAPS_PX
  fullest.classList.remove('is-measuring')
  return width
}

/**
 * Keeps today in view in a range that is larger than its room: `show` scrolls to it. Whoever has scrolled elsewhere stays
 * there while the room changes.
 */
export function useTodayInView(
  scroller: RefObject<HTMLElement | null>,
  show: (scroller: HTMLElement) => void,
  rangeAndAsk: readonly unknown[],
) {
  const shownAt = useRef({ left: 0, top: 0 })
  const showNow = () => {
    if (!scroller.current) return
    show(scroller.current)
    const { scrollLeft: left, scrollTop: top } = scroller.current
    shownAt.current = { left, top }
  }
  useLayoutEffect(showNow, rangeAndAsk)
  return {
    followToday() {
      if (scroller.current && stillStandsAt(scroller.current, shownAt.current)) showNow()
    },
  }
}

/** In more room, the browser itself scrolls back. */
function stillStandsAt(
  { scrollLeft, scrollWidth, clientWidth, scrollTop, scrollHeight, clientHeight }: HTMLElement,
  { left, top }: { readonly left: number; readonly top: number },
): boolean {
  const isAt = (now: number, then: number, furthest: number) =>
    Math.abs(Math.abs(now) - Math.min(Math.abs(then), furthest)) < 2
  return (
    isAt(scrollLeft, left, scrollWidth - clientWidth) && isAt(scrollTop, top, scrollHeight - clientHeight)
  )
}

/** Keeps `top` at the top of the body until the person scrolls, and again once `hour` changes. */
export function useFirstHourScroll(body: RefObject<HTMLElement | null>, hour: number, top: number) {
  const scrolledAtHour = useRef<number>(undefined)
  const follow = () => {
    if (scrolledAtHour.current === hour) return
    scrolledAtHour.current = undefined
    if (body.current) body.current.scrollTop = top
  }
  useLayoutEffect(follow, [hour, top])
  const takeOver = () => {
    scrolledAtHour.current = hour
  }
  // A press on what lies in the body scrolls nothing; one on its scroll bar is on the body itself.
  const pressed = ({ target, currentTarget }: PointerEvent<HTMLElement>) => {
    if (target === currentTarget) takeOver()
  }
  // Near an edge, the browser scrolls under what is dragged.
  return {
    follow,
    handlers: { onWheel: takeOver, onKeyDown: takeOver, onPointerDown: pressed, onDragStart: takeOver },
  }
}

/**
 * How far down a range is drawn, of the `height` that it has: at first what can be in view, and half a window's
 * height more at each of the next moments. `range` is false while it has no entries.
 */
export function useDrawnDepth(range: string | false | undefined, height: number): number {
  const [drawn, setDrawn] = useState({ range, depth: innerHeight })
  const depth = drawn.range === range ? drawn.depth : innerHeight
  useEffect(() => {
    if (range && depth < height) startTransition(() => setDrawn({ range, depth: depth + innerHeight / 2 }))
  }, [range, depth, height])
  return depth
}

/** Where the person scrolled to before it was drawn. What is drawn there stays: it may hold the focus, or be dragged. */
export function useSeenTops(range: string | false | undefined) {
  const [seen, setSeen] = useState({ range, tops: [] as readonly number[] })
  const tops = seen.range === range ? seen.tops : []
  return {
    isSeen: (top: number) => tops.some(seenTop => Math.abs(top - seenTop) < innerHeight),
    see(top: number) {
      if (!tops.some(seenTop => Math.abs(top - seenTop) < innerHeight / 8))
        setSeen({ range, tops: [...tops, top] })
    },
  }
}
