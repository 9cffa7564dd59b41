import { clamp } from '@vellora/records/core/clamp.ts'
import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'

/** In pixels. Without `minWidth` there is one column. */
export type GridShape = { readonly rowHeight: number; readonly gap: number; readonly minWidth?: number }

/** Rows this far outside the view are drawn too once the first are painted, so that scrolling and Tab find them there. */
const OVERSCAN_PX = 400

/**
 * For a long grid of equally high rows that scrolls with the frame's screen: the slice of its `count` items to draw,
 * and the style that gives the grid its whole height.
 */
export function useVisibleRows(
  grid: RefObject<HTMLElement | null>,
  count: number,
  { rowHeight, gap, minWidth }: GridShape,
) {
  const [{ columns, first, end }, setRows] = useState({ columns: 1, first: 0, end: 0 })
  const pitch = rowHeight + gap
  const around = useRef(0)

  const measure = useEffectEvent(() => {
    if (!grid.current) return
    const { top, width } = grid.current.getBoundingClientRect()
    const next = {
      columns: minWidth ? Math.max(1, Math.floor((width + gap) / (minWidth + gap))) : 1,
      first: Math.max(0, Math.floor((-top - around.current) / pitch)),
      end: Math.max(1, Math.ceil((innerHeight - top + around.current) / pitch)),
    }
    if (next.columns !== columns || next.first !== first || next.end !== end) setRows(next)
  })

  useLayoutEffect(() => measure(), [count, pitch, minWidth])

  useEffect(() => {
    const scroller = grid.current?.closest('.frame-screen')
    if (!scroller || !grid.current) return
    const follow = () => measure()
    let painted: ReturnType<typeof setTimeout> | undefined
    const frame = requestAnimationFrame(() => {
      painted = setTimeout(() => {
        around.current = OVERSCAN_PX
        measure()
      })
    })
    const sizes = new ResizeObserver(follow)
    // The parent grows and shrinks with what stands above the grid.
    for (const element of [scroller, grid.current.parentElement ?? scroller]) sizes.observe(element)
    scroller.addEventListener('scroll', follow, { passive: true })
    return () => {
      cancelAnimationFrame(frame)
      clearTimeout(painted)
      sizes.disconnect()
      scroller.removeEventListener('scroll', follow)
    }
  }, [grid])

  const rows = Math.ceil(count / columns)
  const skipped = clamp(first, 0, Math.max(0, rows - 1))
  return {
    from: skipped * columns,
    to: end * columns,
    style: {
      display: 'grid',
      gridTemplateColumns: `repeat(${columns}, minmax(0, 1fr))`,
      gridAutoRows: rowHeight,
      gap,
      height: Math.max(0, rows * pitch - gap),
      paddingBlockStart: skipped * pitch,
      overflowAnchor: 'none',
    } as const,
  }
}
