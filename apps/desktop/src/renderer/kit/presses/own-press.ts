import { useEffect, useState } from 'react'
import { LATE_PRESS_MS } from './late-press.ts'

/**
 * For a button that appears where another was just pressed, such as Undo: an impatient second press was meant for
 * that other one, and is dropped.
 */
export function useOwnPress<Press>(onClick: Press, tookPlace: boolean) {
  const [isSeen, setIsSeen] = useState(false)
  useEffect(() => {
    if (!tookPlace) return
    const timer = setTimeout(() => setIsSeen(true), LATE_PRESS_MS)
    return () => {
      clearTimeout(timer)
      setIsSeen(false)
    }
  }, [tookPlace])
  // It looks as it is from the start: a row of buttons that lights up later would blink.
  return tookPlace && !isSeen ? { 'aria-disabled': true, 'data-early': '' } : { onClick }
}
