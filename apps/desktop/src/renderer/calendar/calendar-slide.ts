import { type RefObject, useLayoutEffect, useRef } from 'react'
import { prefersReducedMotion } from '../kit/motion/use-reduced-motion.ts'

/** The last change of range or view. */
export type Slide = { readonly count: number; readonly way: 'next' | 'previous' | 'fade' }

type GridPicture = { readonly copy: HTMLElement; readonly scrolls: readonly (readonly [number, number])[] }

const TIMING = { duration: 240, easing: 'cubic-bezier(0.2, 0, 0, 1)' }
const SLIDE_PX = 48
const COPY_TIME_OUT_MS = 600
const SCROLLERS = '.cal-scroll, .cal-heads'

/** Animates the grid in `card` at each slide. Call what it returns just before a change of range. */
export function useCalendarSlide(card: RefObject<HTMLElement | null>, slide: Slide): () => void {
  const picture = useRef<GridPicture>(undefined)

  useLayoutEffect(() => {
    const grid = card.current?.firstElementChild
    const before = picture.current
    picture.current = undefined
    if (!grid || slide.count === 0) return
    const slides = slide.way !== 'fade' && !prefersReducedMotion()
    const towardEnd = getComputedStyle(grid).direction === 'rtl' ? -SLIDE_PX : SLIDE_PX
    const from = slides ? towardEnd * (slide.way === 'next' ? 1 : -1) : 0
    grid.animate({ opacity: [0, 1], translate: [`${from}px`, '0px'] }, TIMING)
    if (!slides || !before) return

    const { copy, scrolls } = before
    grid.after(copy)
    copy.querySelectorAll(SCROLLERS).forEach((part, place) => {
      part.scrollTo(...(scrolls[place] ?? [0, 0]))
    })
    const remove = () => copy.remove()
    copy.animate({ opacity: [1, 0], translate: ['0px', `${-from}px`] }, TIMING).onfinish = remove
    const timeOut = setTimeout(remove, COPY_TIME_OUT_MS)
    return () => {
      clearTimeout(timeOut)
      remove()
    }
  }, [card, slide])

  return () => {
    const grid = card.current?.firstElementChild
    const copy = grid?.cloneNode(true)
    if (!grid || !(copy instanceof HTMLElement)) return
    copy.classList.add('is-leaving')
    copy.inert = true
    copy.ariaHidden = 'true'
    for (const marked of copy.querySelectorAll('[id], [data-guide]')) {
      marked.removeAttribute('id')
      marked.removeAttribute('data-guide')
    }
    const scrolls = Array.from(
      grid.querySelectorAll(SCROLLERS),
      part => [part.scrollLeft, part.scrollTop] as const,
    )
    picture.current = { copy, scrolls }
  }
}
