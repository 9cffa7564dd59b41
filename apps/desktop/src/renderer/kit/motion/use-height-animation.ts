import { type RefObject, useEffect, useLayoutEffect, useRef } from 'react'
import { durationToken, tokenText } from './motion-timing.ts'
import { prefersReducedMotion } from './use-reduced-motion.ts'

type Kept = {
  element: HTMLElement | null
  key: unknown
  height: number | undefined
  running: Animation | undefined
  observer: ResizeObserver | undefined
}

/** Animates an element's height when its content changes under a new key. */
export function useHeightAnimation(ref: RefObject<HTMLElement | null>, key: unknown): void {
  const kept = useRef<Kept>({
    element: null,
    key,
    height: undefined,
    running: undefined,
    observer: undefined,
  }).current

  useLayoutEffect(() => {
    observe(kept, ref.current)
    const element = ref.current
    // Measuring at every render would lay out the page each time.
    if (!element || Object.is(key, kept.key)) return

    const from = kept.running ? element.offsetHeight : kept.height
    kept.running?.cancel()
    kept.running = undefined
    const to = element.offsetHeight
    kept.key = key
    kept.height = to
    if (from === undefined || Math.abs(to - from) < 1 || prefersReducedMotion()) return

    const running = animateHeight(element, from, to)
    kept.running = running
    running.onfinish = () => {
      if (kept.running === running) kept.running = undefined
    }
  })

  useEffect(
    () => () => {
      kept.running?.cancel()
      kept.observer?.disconnect()
      kept.element = null
    },
    [kept],
  )
}

/** The clipping and sizing are part of the animation, so they end with it however it ends. */
function animateHeight(element: HTMLElement, from: number, to: number): Animation {
  const clipped = { overflow: 'hidden', boxSizing: 'border-box' }
  return element.animate(
    [
      { ...clipped, height: `${from}px` },
      { ...clipped, height: `${to}px` },
    ],
    {
      duration: durationToken(element, '--duration-slow', 150),
      easing: tokenText(element, '--ease-standard', 'ease'),
    },
  )
}

function observe(kept: Kept, element: HTMLElement | null) {
  if (element === kept.element) return
  kept.observer?.disconnect()
  kept.element = element
  if (!element) return
  kept.observer = new ResizeObserver(() => {
    if (!kept.running) kept.height = element.offsetHeight
  })
  kept.observer.observe(element)
}
