import { MINUTE_MS } from '@vellora/records/core/calendar-days.ts'
import { useEffect, useState } from 'react'

/**
 * The time now, in milliseconds, drawn again as each minute begins while the window can be seen. What has just been read
 * may name a time within this minute: it is told by the clock of its own arrival.
 */
export function useNow(read?: unknown): number {
  const [now, setNow] = useState(Date.now)
  const [known, setKnown] = useState(read)
  if (known !== read) {
    setKnown(read)
    setNow(Date.now())
  }

  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>
    const tick = () => {
      clearTimeout(timer)
      if (document.visibilityState === 'hidden') return
      setNow(Date.now())
      timer = setTimeout(tick, MINUTE_MS - (Date.now() % MINUTE_MS))
    }
    tick()
    // Timers stand still while the computer sleeps.
    window.addEventListener('focus', tick)
    document.addEventListener('visibilitychange', tick)
    return () => {
      clearTimeout(timer)
      window.removeEventListener('focus', tick)
      document.removeEventListener('visibilitychange', tick)
    }
  }, [])

  return now
}
