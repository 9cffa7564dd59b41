import { clamp } from '@vellora/records/core/clamp.ts'
import { useLayoutEffect, useMemo, useRef } from 'react'
import { prefersReducedMotion } from '../kit/motion/use-reduced-motion.ts'

export const NEAR_BOTTOM_PX = 48
export const GLIDE_PX = 96
export const HOLD_GAP_PX = 14

/** An element, and how much of it must be seen. */
type ScrollAnchor = { readonly element: Element; readonly height: number }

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
      hold: (anchor: ScrollAnchor | undefined) => follower.current?.hold(anchor),
    }),
    [],
  )
}

function followLog(log: HTMLElement) {
  let isFollowing = true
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
    jump()
  }

  /** Ends the following, and scrolls until that much of the element is in view. */
  function hold(anchor: ScrollAnchor | undefined) {
    const wasGliding = isGliding
    isFollowing = false
    isGliding = false
    const top = anchor
      ? topOf(anchor.element) + Math.min(anchor.height, log.clientHeight) - log.clientHeight
      : 0
    if (top - log.scrollTop > 1)
      log.scrollTo({ top, behavior: prefersReducedMotion() ? 'instant' : 'smooth' })
    else if (wasGliding) log.scrollTo({ top: log.scrollTop, behavior: 'instant' })
  }

  function checkGrowth() {
    const heights = { content: log.scrollHeight, view: log.clientHeight }
    const change = heights.content - lastHeights.content
    const growth = heights.view === lastHeights.view ? change : Math.max(0, change)
    lastHeights = heights
    if (!isFollowing || (growth < 0 && !isGliding)) return
    if (prefersReducedMotion() || !(isGliding || growth > GLIDE_PX)) return jump()
    if (distance() < 1) return
    isGliding = true
    log.scrollTo({ top: target(), behavior: 'smooth' })
  }

  function onScroll() {
    const movedUp = log.scrollTop < lastTop
    lastTop = log.scrollTop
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
