import { clamp } from '@vellora/records/core/clamp.ts'
import { useLayoutEffect, useMemo, useRef } from 'react'
import { prefersReducedMotion } from '../kit/motion/use-reduced-motion.ts'

export const NEAR_BOTTOM_PX = 48
export const GLIDE_PX = 96
export const HOLD_GAP_PX = 14

/** Keeps the log at its newest line for as long as the Member reads along. */
export function useChatScroll() {
  const log = useRef<HTMLDivElement>(null)
  const follower = useRef<ReturnType<typeof followLog>>(undefined)

  useLayoutEffect(() => {
    follower.current = log.current ? followLog(log.current) : undefined
    return follower.current?.stop
  }, [])

  return useMemo(
    () => ({
      log,
      follow: () => follower.current?.follow(),
      hold: (element: Element | undefined) => follower.current?.hold(element),
    }),
    [],
  )
}

function followLog(log: HTMLElement) {
  let isFollowing = true
  let held: Element | undefined
  let isGliding = false
  let lastTop = log.scrollTop
  let lastHeights = { content: log.scrollHeight, view: log.clientHeight }

  const topOf = (element: Element) =>
    element.getBoundingClientRect().top - log.getBoundingClientRect().top + log.scrollTop
  const bottom = () => Math.max(0, log.scrollHeight - log.clientHeight)
  const distance = () => target() - log.scrollTop

  function target(): number {
    const mark = [...log.querySelectorAll('[data-hold-top]')].at(-1)
    return mark ? clamp(topOf(mark) - HOLD_GAP_PX, 0, bottom()) : bottom()
  }

  function jump() {
    isGliding = false
    log.scrollTo({ top: target(), behavior: 'instant' })
    // Else `onScroll` would take the log's own move up, to a waiting card, for the Member's.
    lastTop = log.scrollTop
  }

  function follow() {
    isFollowing = true
    held = undefined
    jump()
  }

  /** Ends the following, and keeps the element's top in view until the Member scrolls or presses. */
  function hold(element: Element | undefined) {
    if (isGliding) log.scrollTo({ top: log.scrollTop, behavior: 'instant' })
    isFollowing = false
    isGliding = false
    held = element
    toHeld()
  }

  function toHeld() {
    if (!held?.isConnected) return
    const top = clamp(topOf(held) - HOLD_GAP_PX, 0, bottom())
    if (Math.abs(top - log.scrollTop) > 1)
      log.scrollTo({ top, behavior: prefersReducedMotion() ? 'instant' : 'smooth' })
  }

  function checkGrowth() {
    const heights = { content: log.scrollHeight, view: log.clientHeight }
    const change = heights.content - lastHeights.content
    const growth = heights.view === lastHeights.view ? change : Math.max(0, change)
    lastHeights = heights
    if (held) return toHeld()
    if (!isFollowing || (growth < 0 && !isGliding)) return
    if (prefersReducedMotion() || !(isGliding || growth > GLIDE_PX)) return jump()
    if (distance() < 1) return
    isGliding = true
    log.scrollTo({ top: target(), behavior: 'smooth' })
  }

  function onScroll() {
    const movedUp = log.scrollTop < lastTop
    lastTop = log.scrollTop
    if (held) return
    if (bottom() - log.scrollTop < NEAR_BOTTOM_PX) isFollowing = true
    else if (movedUp && !isGliding) isFollowing = false
    if (isGliding && Math.abs(distance()) < 1) isGliding = false
  }

  function onScrollEnd() {
    if (!isGliding) return
    isGliding = false
    if (isFollowing && Math.abs(distance()) >= 1) jump()
  }

  function takeOver() {
    isGliding = false
    held = undefined
  }

  const sizes = new ResizeObserver(checkGrowth)
  const children = new MutationObserver(changes => {
    for (const { addedNodes, removedNodes } of changes) {
      for (const node of removedNodes) if (node instanceof Element) sizes.unobserve(node)
      for (const node of addedNodes) if (node instanceof Element) sizes.observe(node)
    }
    checkGrowth()
  })
  for (const element of [log, ...log.children]) sizes.observe(element)
  children.observe(log, { childList: true })

  const ended = new AbortController()
  const options = { passive: true, signal: ended.signal }
  log.addEventListener('scroll', onScroll, options)
  log.addEventListener('scrollend', onScrollEnd, options)
  for (const type of ['wheel', 'touchstart', 'pointerdown', 'keydown'])
    log.addEventListener(type, takeOver, options)
  follow()

  function stop() {
    ended.abort()
    sizes.disconnect()
    children.disconnect()
  }

  return { follow, hold, stop }
}
