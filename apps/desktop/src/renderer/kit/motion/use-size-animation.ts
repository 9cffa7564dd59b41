/*
 * Animates one dimension of an element from its last known size to the size it has under a new
 * key. A layout effect measures after renders, and a resize observer catches changes between them,
 * both leaving the stored size alone while an animation runs under an unchanged key.
 */
import { type RefObject, useEffect, useLayoutEffect, useRef } from 'react'
import { durationToken, tokenText } from './motion-timing.ts'
import { prefersReducedMotion } from './use-reduced-motion.ts'

type AnimationState = { key: unknown; size: number | undefined; running: Animation | undefined }

const LEAST_CHANGE = 0.5

/** Animates an element's width or height when its content changes under a new key. */
export function useSizeAnimation(
  ref: RefObject<HTMLElement | null>,
  dimension: 'width' | 'height',
  key: unknown,
): void {
  const state = useRef<AnimationState>({ key, size: undefined, running: undefined }).current

  useLayoutEffect(() => {
    const element = ref.current
    const keyChanged = !Object.is(key, state.key)
    if (!element || (state.running && !keyChanged)) return
    // The size of the moment has to be read before the cancel, and the final size after it.
    const from = state.running ? element.getBoundingClientRect()[dimension] : state.size
    state.running?.cancel()
    const to = element.getBoundingClientRect()[dimension]
    Object.assign(state, { key, size: to, running: undefined })
    if (!keyChanged || from === undefined || Math.abs(to - from) < LEAST_CHANGE || prefersReducedMotion())
      return

    const running = element.animate(
      { [dimension]: [`${from}px`, `${to}px`] },
      {
        duration: durationToken(element, '--duration-slow', 150),
        easing: tokenText(element, '--ease-standard', 'ease'),
      },
    )
    state.running = running
    // The cancel event comes later, when a newer animation may already be stored; the comparison
    // keeps that one.
    running.onfinish = running.oncancel = () => {
      if (state.running === running) state.running = undefined
    }
  })

  useEffect(() => {
    const element = ref.current
    if (!element) return
    const observer = new ResizeObserver(() => {
      if (!state.running) state.size = element.getBoundingClientRect()[dimension]
    })
    observer.observe(element)
    return () => observer.disconnect()
  }, [ref, dimension, state])
}
