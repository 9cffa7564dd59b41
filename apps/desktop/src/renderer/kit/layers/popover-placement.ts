import { type RefObject, useLayoutEffect, useState } from 'react'
import { isRightToLeft } from '../focus/presses.ts'
import { type Place, placeByAnchor } from './placement.ts'

/** Keeps a popover beside its anchor while it is open: gives its place in the window, or nothing until measured. */
export function usePopoverPlacement(
  open: boolean,
  anchor: RefObject<Element | null>,
  popover: RefObject<HTMLElement | null>,
  /** A change of this places the popover anew. */
  again?: unknown,
): Place | undefined {
  const [place, setPlace] = useState<Place>()

  useLayoutEffect(() => {
    if (!open) return setPlace(undefined)
    const measure = () => {
      if (!anchor.current || !popover.current) return
      const size = { width: popover.current.offsetWidth, height: popover.current.offsetHeight }
      const window = { width: innerWidth, height: innerHeight }
      const next = placeByAnchor(anchor.current.getBoundingClientRect(), size, window, isRightToLeft())
      setPlace(last => (last?.left === next.left && last.top === next.top ? last : next))
    }
    measure()
    addEventListener('resize', measure)
    addEventListener('scroll', measure, true)
    return () => {
      removeEventListener('resize', measure)
      removeEventListener('scroll', measure, true)
    }
  }, [open, anchor, popover, again])

  return place
}
