import { useEffect, useEffectEvent, useState } from 'react'
import { useLeaving } from '../motion/Presence.tsx'

/** Gives the focus back, when the caller goes, to the element that had it before the caller came. */
export function useFocusBack(mayReturn: () => boolean = () => true): void {
  const leaving = useLeaving()
  const [before] = useState(() => document.activeElement)
  const giveBack = useEffectEvent(() => {
    if (before instanceof HTMLElement && before.isConnected && mayReturn()) {
      before.focus({ preventScroll: true })
    }
  })

  useEffect(() => {
    if (!leaving) return () => giveBack()
  }, [leaving])
}
