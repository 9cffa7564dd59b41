import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { useLeaving } from '../motion/Presence.tsx'

/** Two presses of Enter that are no further apart are meant as one. */
const DOUBLE_ENTER_MS = 500

/** Gives the focus back, when the caller goes, to the element that had it before the caller came. */
export function useFocusBack(mayReturn: () => boolean = () => true): void {
  const leaving = useLeaving()
  const [before] = useState(() => document.activeElement)
  const enteredAt = useRef(Number.NEGATIVE_INFINITY)
  const giveBack = useEffectEvent(() => {
    if (before instanceof HTMLElement && before.isConnected && mayReturn()) {
      before.focus({ preventScroll: true })
      ignoreEnter(before, enteredAt.current + DOUBLE_ENTER_MS - performance.now())
    }
  })

  useEffect(() => {
    if (leaving) return
    const note = ({ key }: KeyboardEvent) => {
      if (key === 'Enter') enteredAt.current = performance.now()
    }
    window.addEventListener('keydown', note, true)
    return () => {
      window.removeEventListener('keydown', note, true)
      giveBack()
    }
  }, [leaving])
}

/** The second half of a double Enter would press what opened the thing that the first half closed. */
function ignoreEnter(element: HTMLElement, ms: number): void {
  if (ms <= 0) return
  element.addEventListener('keydown', event => event.key === 'Enter' && event.preventDefault(), {
    signal: AbortSignal.timeout(ms),
  })
}
