import { useEffect, useEffectEvent } from 'react'
import { LATE_PRESS_MS } from './late-press.ts'

const LOOKS_EVERY_MS = 100

/**
 * Calls `see` once news has been in sight for a moment: a press may be on its way to what was there before, or a question
 * may cover it.
 */
export function useSeenNews(isNews: boolean, latest: string | undefined, see: () => void): void {
  const seen = useEffectEvent(see)
  useEffect(() => {
    if (!isNews) return
    let inSightMs = 0
    const timer = setInterval(() => {
      inSightMs = document.querySelector('.vl-dialog') ? 0 : inSightMs + LOOKS_EVERY_MS
      if (inSightMs >= LATE_PRESS_MS) seen()
    }, LOOKS_EVERY_MS)
    return () => clearInterval(timer)
  }, [isNews, latest])
}
