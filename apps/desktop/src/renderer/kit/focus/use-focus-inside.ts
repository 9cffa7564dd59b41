import { type RefObject, useLayoutEffect } from 'react'
import { useLeaving } from '../motion/Presence.tsx'
import { useFocusBack } from './use-focus-back.ts'

/** Moves the focus into a panel when it opens, unless a child has taken it, and gives it back when the panel goes. */
export function useFocusInside(
  panel: RefObject<HTMLElement | null>,
  first?: RefObject<HTMLElement | null>,
): void {
  const leaving = useLeaving()
  useFocusBack()
  useLayoutEffect(() => {
    if (leaving || panel.current?.contains(document.activeElement)) return
    const target = first?.current ?? panel.current
    target?.focus({ preventScroll: true })
  }, [leaving, panel, first])
}
