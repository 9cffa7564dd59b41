import { clamp } from '@vellora/records/core/clamp.ts'
import { type MouseEvent, type PointerEvent, useEffect, useRef, useState } from 'react'
import { useEscape } from '../../kit/focus/presses.ts'

type Drag = {
  readonly id: string
  readonly from: number
  readonly place: number
  /** How far the dragged row is from where it lay, and its height. */
  readonly offset: number
  readonly height: number
}

/** Within so many pixels of its edge, the list's scroller moves by a share of the distance each frame. */
const SCROLL_EDGE = 56
const SCROLL_SHARE = 0.25
/** A hand isn't quite still while it presses. */
const CLICK_MOVES = 3

/** Dragging a row of a list up and down by its grip. The rows are the list's `li` children, in the order of `ids`. */
export function useRowDrag(ids: readonly string[], onDrop: (id: string, place: number) => void) {
  const [drag, setDrag] = useState<Drag>()
  const pointerY = useRef(0)
  const frame = useRef(0)
  /** The click that ends a drag is no press. */
  const hasMoved = useRef(false)
  /** Measures the drag as the pointer is now, which may be past the last frame. */
  const measure = useRef<() => Drag>(undefined)

  function end() {
    cancelAnimationFrame(frame.current)
    measure.current = undefined
    setDrag(undefined)
  }
  useEffect(() => () => cancelAnimationFrame(frame.current), [])
  useEscape(end, drag !== undefined)

  function start(event: PointerEvent<HTMLElement>, id: string) {
    const rows = [...(event.currentTarget.closest('li')?.parentElement?.children ?? [])].map(row =>
      row.getBoundingClientRect(),
    )
    const from = ids.indexOf(id)
    const own = rows[from]
    if (event.button !== 0 || !event.isPrimary || drag || rows.length !== ids.length || !own) return
    const scroller = scrollerOf(event.currentTarget)
    const startY = event.clientY + scroller.scrollTop
    const reach = { up: (rows[0] ?? own).top - own.top, down: (rows.at(-1) ?? own).bottom - own.bottom }
    pointerY.current = event.clientY
    hasMoved.current = false
    event.currentTarget.setPointerCapture(event.pointerId)

    const measured = (): Drag => {
      const moved = pointerY.current + scroller.scrollTop - startY
      hasMoved.current ||= Math.abs(moved) > CLICK_MOVES
      const offset = clamp(moved, reach.up, reach.down)
      const passed = rows.filter((row, index) => {
        const middle = row.top + row.height / 2
        return index < from ? own.top + offset > middle : index > from && own.bottom + offset > middle
      })
      return { id, from, place: passed.length, offset, height: own.height }
    }
    const follow = () => {
      scrollNearEdge(scroller, pointerY.current)
      const now = measured()
      setDrag(last => (last?.offset === now.offset ? last : now))
      frame.current = requestAnimationFrame(follow)
    }
    measure.current = measured
    follow()
  }

  return {
    drag,
    /** How far down the row at an index is drawn from its place. */
    shiftOf(index: number): number {
      if (!drag) return 0
      if (index === drag.from) return drag.offset
      if (index > drag.from && index <= drag.place) return -drag.height
      return index < drag.from && index >= drag.place ? drag.height : 0
    },
    /** `onPress` is for who presses the grip without dragging it. */
    gripOf: (id: string, onPress: (grip: HTMLElement) => void) => ({
      onClick: ({ currentTarget }: MouseEvent<HTMLElement>) => {
        if (!hasMoved.current) onPress(currentTarget)
        hasMoved.current = false
      },
      onPointerDown: (event: PointerEvent<HTMLElement>) => start(event, id),
      onPointerMove: (event: PointerEvent) => {
        pointerY.current = event.clientY
      },
      onPointerUp: (event: PointerEvent) => {
        pointerY.current = event.clientY
        const dropped = measure.current?.()
        end()
        if (dropped) onDrop(dropped.id, dropped.place)
      },
      onLostPointerCapture: end,
    }),
  }
}

function scrollerOf(element: Element): Element {
  const parent = element.parentElement
  if (!parent) return element
  return /auto|scroll/.test(getComputedStyle(parent).overflowY) ? parent : scrollerOf(parent)
}

function scrollNearEdge(scroller: Element, y: number) {
  const { top, bottom } = scroller.getBoundingClientRect()
  const past = y - clamp(y, top + SCROLL_EDGE, bottom - SCROLL_EDGE)
  if (past !== 0) scroller.scrollTop += past * SCROLL_SHARE
}
