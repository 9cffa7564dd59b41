import { type RefObject, useLayoutEffect, useRef } from 'react'
import { durationToken, tokenText } from '../motion/motion-timing.ts'
import { prefersReducedMotion } from '../motion/use-reduced-motion.ts'

/** Slides the marker of a tab list to the tab just selected, and fades that tab's panel in. */
export function useTabMarker(
  list: RefObject<HTMLElement | null>,
  tab: unknown,
  marker: '::after' | '::before' = '::after',
): void {
  const last = useRef<{ readonly tab: unknown; readonly selected: HTMLElement }>(undefined)

  useLayoutEffect(() => {
    const selected = list.current?.querySelector<HTMLElement>('[role="tab"][aria-selected="true"]')
    if (!selected) return
    const before = last.current
    last.current = { tab, selected }
    if (!before?.selected.isConnected || Object.is(before.tab, tab)) return

    const still = prefersReducedMotion()
    const timing = still
      ? { duration: durationToken(selected, '--duration-fast', 60) }
      : {
          duration: durationToken(selected, '--duration-base', 100),
          easing: tokenText(selected, '--ease-spring', 'ease-out'),
        }
    selected.animate(still ? FADE : slideFrom(before.selected, selected), {
      ...timing,
      pseudoElement: marker,
    })
    const panel = document.getElementById(selected.getAttribute('aria-controls') ?? '')
    panel?.animate(still ? FADE : riseBy(tokenText(panel, '--motion-panel-distance', '4px')), timing)
  })
}

const FADE: Keyframe[] = [{ opacity: 0 }, { opacity: 1 }]

function slideFrom(before: HTMLElement, selected: HTMLElement): Keyframe[] {
  const [from, to] = [before.getBoundingClientRect(), selected.getBoundingClientRect()]
  const transformOrigin = '0 50%'
  return [
    { transformOrigin, translate: `${from.left - to.left}px 0`, scale: `${from.width / to.width} 1` },
    { transformOrigin, translate: '0 0', scale: '1 1' },
  ]
}

function riseBy(distance: string): Keyframe[] {
  return [
    { opacity: 0, translate: `0 ${distance}` },
    { opacity: 1, translate: '0 0' },
  ]
}
