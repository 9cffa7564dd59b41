import { useEffect, useEffectEvent } from 'react'

const LOGIN_POLL_MS = 2000

/** Reads the Channels again and again while a platform's login is open in the browser. */
export function useLoginPoll(isWaiting: boolean, reload: () => void): void {
  const poll = useEffectEvent(reload)
  useEffect(() => {
    if (!isWaiting) return
    const timer = setInterval(() => poll(), LOGIN_POLL_MS)
    return () => clearInterval(timer)
  }, [isWaiting])
}
