import { type PointerEvent, useEffect, useEffectEvent, useState } from 'react'
import type { Sides } from '../kit/layers/placement.ts'
import type { LibraryPick, LibraryPicks } from './library-picks.ts'

const DEAD_ZONE_PX = 5

/** What is not the main area's empty background. */
export const NOT_BACKGROUND =
  'button, input, select, textarea, a, label, [data-key], .lib-tools, .lib-head, .lib-pickbar, .lib-banner'

type Start = {
  readonly x: number
  readonly y: number
  readonly area: HTMLElement
  readonly base: LibraryPick | undefined
}

/** Picks every item that a rectangle drawn on the background touches. `box` is in window coordinates. */
export function useMarquee(picks: LibraryPicks, closeSheet: () => void) {
  const [start, setStart] = useState<Start>()
  const [box, setBox] = useState<Sides>()

  const moved = useEffectEvent(({ x, y, area, base }: Start, { clientX, clientY }: MouseEvent) => {
    if (!box && Math.hypot(clientX - x, clientY - y) < DEAD_ZONE_PX) return
    const drawn = {
      left: Math.min(x, clientX),
      right: Math.max(x, clientX),
      top: Math.min(y, clientY),
      bottom: Math.max(y, clientY),
    }
    const under = keysUnder(area, drawn)
    setBox(drawn)
    picks.setMain({ keys: new Set([...(base?.keys ?? []), ...under]), anchor: under[0] ?? base?.anchor })
    if (!box) closeSheet()
  })

  const released = useEffectEvent(({ base }: Start) => {
    if (!box && !base?.keys.size) picks.clear()
    setStart(undefined)
    setBox(undefined)
  })

  useEffect(() => {
    if (!start) return
    const ended = new AbortController()
    const { signal } = ended
    addEventListener('pointermove', event => moved(start, event), { signal })
    for (const name of ['pointerup', 'pointercancel'])
      addEventListener(name, () => released(start), { signal })
    return () => ended.abort()
  }, [start])

  function onPointerDown(event: PointerEvent<HTMLElement>) {
    const { target, currentTarget: area } = event
    if (event.button !== 0 || !(target instanceof Element) || target.closest(NOT_BACKGROUND)) return
    event.preventDefault()
    // The prevented press would leave the focus in the search field, where the Library's keys do nothing.
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
    setStart({
      x: event.clientX,
      y: event.clientY,
      area,
      base: event.ctrlKey || event.metaKey ? picks.main : undefined,
    })
  }

  return { box, onPointerDown }
}

function keysUnder(area: HTMLElement, box: Sides): readonly string[] {
  return Array.from(area.querySelectorAll<HTMLElement>('[data-key]')).flatMap(element => {
    const { left, right, top, bottom } = element.getBoundingClientRect()
    const touches = left < box.right && right > box.left && top < box.bottom && bottom > box.top
    return touches ? (element.dataset.key ?? []) : []
  })
}
