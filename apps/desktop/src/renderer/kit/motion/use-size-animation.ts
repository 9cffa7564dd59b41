import { type RefObject, useEffect, useLayoutEffect, useRef } from 'react'
import { durationToken, tokenText } from './motion-timing.ts'
import { prefersReducedMotion } from './use-reduced-motion.ts'

type Kept = { key: unknown; size: number | undefined; running: Animation | undefined }

const LEAST_CHANGE = 0.5

/** Animates an element's width or height when its content changes under a new key. */
export function useSizeAnimation(
  ref: RefObject<HTMLElement | null>,
  dimension: 'width' | 'height',
  key: unknown,
): void {
  const kept = useRef<Kept>({ key, size: undefined, running: undefined }).current

  useLayoutEffect(() => {
    const element = ref.current
    const keyChanged = !Object.is(key, kept.key)
    if (!element || (kept.running && !keyChanged)) return
    const from = kept.running ? element.getBoundingClientRect()[dimension] : kept.size
    kept.running?.cancel()
    const to = element.getBoundingClientRect()[dimension]
    Object.assign(kept, { key, size: to, running: undefined })
    if (!keyChanged || from === undefined || Math.abs(to - from) < LEAST_CHANGE || prefersReducedMotion())
      return

    const running = element.animate(
      { [dimension]: [`${from}px`, `${to}px`] },
      {
        duration: durationToken(element, '--duration-slow', 150),
        easing: tokenText(element, '--ease-standard', 'ease'),
      },
    )
    kept.running = running
    running.onfinish = running.oncancel = () => {
      if (kept.running === running) kept.running = undefined
    }
  })

  useEffect(() => {
    const element = ref.current
    if (!element) return
    const observer = new ResizeObserver(() => {
      if (!kept.running) kept.size = element.getBoundingClientRect()[dimension]
    })
    observer.observe(element)
    return () => observer.disconnect()
  }, [ref, dimension, kept])
}
