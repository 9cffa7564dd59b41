import { type RefObject, useLayoutEffect, useRef } from 'react'
import { durationToken } from './motion-timing.ts'
import { useLeaving } from './Presence.tsx'

export type Box = {
  readonly left: number
  readonly top: number
  readonly width: number
  readonly height: number
}

/** Makes an element grow out of the one that opened it and, when it leaves, shrink back into it. */
export function useGrowFrom(
  ref: RefObject<HTMLElement | null>,
  origin: Element | null | undefined,
  arrives = true,
): void {
  const leaving = useLeaving()
  const showOrigin = useRef<() => void>(undefined)

  // Once: an element arrives from where it was opened.
  useLayoutEffect(() => {
    const element = ref.current
    if (!element || !arrives) return
    if (origin && growsFrom(element, origin)) showOrigin.current = hideWhileGrowing(element, origin)
    else element.dataset.grows = 'right'
    return () => {
      showOrigin.current?.()
      delete element.dataset.grows
    }
  }, [])

  useLayoutEffect(() => {
    const element = ref.current
    if (!element || !leaving) return
    showOrigin.current?.()
    if (origin) growsFrom(element, origin)
    else delete element.dataset.grows
  }, [leaving, origin, ref])
}

/** What of an element can be seen: its box, cut by the window and by every ancestor that clips. */
export function visibleBox(element: Element): Box | undefined {
  let { left, top, right, bottom } = element.getBoundingClientRect()
  const cut = (by: { left: number; top: number; right: number; bottom: number }) => {
    left = Math.max(left, by.left)
    top = Math.max(top, by.top)
    right = Math.min(right, by.right)
    bottom = Math.min(bottom, by.bottom)
  }
  cut({ left: 0, top: 0, right: innerWidth, bottom: innerHeight })
  for (const ancestor of ancestorsOf(element)) {
    const { overflowX, overflowY } = getComputedStyle(ancestor)
    if (overflowX !== 'visible' || overflowY !== 'visible') cut(ancestor.getBoundingClientRect())
  }
  return right > left && bottom > top ? { left, top, width: right - left, height: bottom - top } : undefined
}

function* ancestorsOf(element: Element) {
  for (let at = element.parentElement; at && at !== document.documentElement; at = at.parentElement) yield at
}

function growsFrom(element: HTMLElement, origin: Element): boolean {
  // What still grows would be measured too small.
  delete element.dataset.grows
  const from = origin.isConnected ? visibleBox(origin) : undefined
  const to = element.getBoundingClientRect()
  if (!from || to.width === 0 || to.height === 0) return false
  const { style, dataset } = element
  style.setProperty('--grow-translate', `${from.left - to.left}px ${from.top - to.top}px`)
  style.setProperty('--grow-scale', `${from.width / to.width} ${from.height / to.height}`)
  style.setProperty('--grow-radius', getComputedStyle(origin).borderTopLeftRadius)
  dataset.grows = 'box'
  return true
}

/** Hides the origin while its double grows out of it. Hiding takes the focus from it; that comes back after. */
function hideWhileGrowing(element: HTMLElement, origin: Element): () => void {
  const focused = origin.contains(document.activeElement) ? document.activeElement : null
  const growing = element.getAnimations().find(animation => animation.effect?.getComputedTiming().duration)
  const length = growing?.effect?.getComputedTiming().duration
  const duration = typeof length === 'number' ? length : durationToken(element, '--duration-slow', 150)
  const hiding = origin.animate({ visibility: ['hidden', 'hidden'] }, { duration })
  hiding.onfinish = () => {
    if (!(focused instanceof HTMLElement) || !focused.isConnected) return
    if (!document.activeElement || document.activeElement === document.body) {
      focused.focus({ preventScroll: true })
    }
  }
  return () => hiding.cancel()
}
