/*
 * Animates a block from the height it had before a change of key to the height it has after. A
 * layout effect runs after every render, before the browser paints, but measures only under a new
 * key. Between those changes a resize observer keeps the last height current, so the next
 * animation starts from what was on screen.
 */
import { type RefObject, useEffect, useLayoutEffect, useRef } from 'react'
import { durationToken, tokenText } from './motion-timing.ts'
import { prefersReducedMotion } from './use-reduced-motion.ts'

type AnimationState = {
  element: HTMLElement | null
  key: unknown
  height: number | undefined
  running: Animation | undefined
  observer: ResizeObserver | undefined
}

/** Animates an element's height when its content changes under a new key. */
export function useHeightAnimation(ref: RefObject<HTMLElement | null>, key: unknown): void {
  const state = useRef<AnimationState>({
    element: null,
    key,
    height: undefined,
    running: undefined,
    observer: undefined,
  }).current

  useLayoutEffect(() => {
    observe(state, ref.current)
    const element = ref.current
    // Measuring at every render would lay out the page each time.
    if (!element || Object.is(key, state.key)) return

    // An interrupted animation hands over its height of the moment, so this is read before the
    // cancel; the real new height can be read only after it.
    const from = state.running ? element.offsetHeight : state.height
    state.running?.cancel()
    state.running = undefined
    const to = element.offsetHeight
    state.key = key
    state.height = to
    if (from === undefined || Math.abs(to - from) < 1 || prefersReducedMotion()) return

    const running = animateHeight(element, from, to)
    state.running = running
    running.onfinish = () => {
      if (state.running === running) state.running = undefined
    }
  })

  useEffect(
    () => () => {
      // Forgetting the element lets `observe` attach a new observer if the effects run again.
      state.running?.cancel()
      state.observer?.disconnect()
      state.element = null
    },
    [state],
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

function observe(state: AnimationState, element: HTMLElement | null) {
  if (element === state.element) return
  state.observer?.disconnect()
  state.element = element
  if (!element) return
  state.observer = new ResizeObserver(() => {
    // The animation's own frames resize the element too, and would overwrite the height it is
    // heading for.
    if (!state.running) state.height = element.offsetHeight
  })
  state.observer.observe(element)
}
