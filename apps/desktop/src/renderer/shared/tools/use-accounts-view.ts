import { useEffect, useState } from 'react'
import { followPushed } from '../../kit/state/follow-pushed.ts'

/** One accounts family of the bridge. */
type AccountsFamily<State> = {
  readonly state: () => Promise<State>
  readonly onChange: (callback: (state: State) => void) => () => void
  readonly refresh: () => Promise<unknown>
}

export type AccountsView<State> =
  { readonly phase: 'looking' } | { readonly phase: 'failed'; readonly message: string } | State

/** Checking the accounts starts programs, which delays the answers that the screen is waiting for. */
const CHECK_DELAY_MS = 250

/** Follows this Computer's accounts, and has them checked again whenever the window gets the focus. */
export function useAccountsView<State>(family: AccountsFamily<State>): {
  readonly view: AccountsView<State>
  readonly reload: () => void
} {
  const [view, setView] = useState<AccountsView<State>>({ phase: 'looking' })
  const [round, setRound] = useState(0)

  useEffect(() => {
    const ended = new AbortController()
    const fail = (reason: unknown) => {
      const message = reason instanceof Error ? reason.message : String(reason)
      if (!ended.signal.aborted) setView({ phase: 'failed', message })
    }
    const read = () => {
      const first = family.state()
      first.catch(fail)
      return first
    }
    setView({ phase: 'looking' })
    const stop = followPushed({ read, onChange: family.onChange }, setView)
    const look = setTimeout(() => void family.refresh().catch(fail), CHECK_DELAY_MS)
    window.addEventListener('focus', () => void family.refresh().catch(() => {}), { signal: ended.signal })
    return () => {
      ended.abort()
      clearTimeout(look)
      stop()
    }
  }, [family, round])

  return { view, reload: () => setRound(last => last + 1) }
}
