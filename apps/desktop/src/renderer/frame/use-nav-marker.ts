import { type RefObject, useLayoutEffect, useRef } from 'react'
import { durationToken, tokenText } from '../kit/motion/motion-timing.ts'
import { prefersReducedMotion } from '../kit/motion/use-reduced-motion.ts'

type Marked = { readonly section: string; readonly item: HTMLElement }

const MARKER = '::before'
const FADE_IN: Keyframe[] = [{ opacity: 0 }, { opacity: 1 }]

/** Moves the plate behind the current section: it slides within a group and fades from one group to another. */
export function useNavMarker(navigation: RefObject<HTMLElement | null>, section: string): void {
  const last = useRef<Marked>(undefined)

  useLayoutEffect(() => {
    const item = navigation.current?.querySelector<HTMLElement>('.nav-item[aria-current="page"]')
    if (!item) return
    const before = last.current
    last.current = { section, item }
    if (before && before.section !== section) moveMarker(before.item, item)
  })
}

function moveMarker(last: HTMLElement, item: HTMLElement): void {
  const isSameGroup = last.parentElement === item.parentElement
  if (!isSameGroup && last.isConnected) fadeOut(last)
  if (prefersReducedMotion()) {
    item.animate(FADE_IN, { duration: durationToken(item, '--duration-fast', 60), pseudoElement: MARKER })
    return
  }
  const way = last.getBoundingClientRect().top - item.getBoundingClientRect().top
  const slide = [{ translate: `0 ${way}px` }, { translate: '0 0' }]
  item.animate(isSameGroup ? slide : FADE_IN, {
    duration: durationToken(item, '--duration-slow', 150),
    easing: tokenText(item, '--ease-standard', 'ease'),
    pseudoElement: MARKER,
  })
}

function fadeOut(item: HTMLElement): void {
  const isStill = prefersReducedMotion()
  const scale = isStill ? '1' : tokenText(item, '--motion-leave-scale', '0.96')
  item.animate(
    [
      { opacity: 1, scale: '1' },
      { opacity: 0, scale },
    ],
    {
      duration: durationToken(item, isStill ? '--duration-fast' : '--duration-base', 100),
      easing: isStill ? 'linear' : tokenText(item, '--ease-exit', 'ease-in'),
      pseudoElement: MARKER,
    },
  )
}
