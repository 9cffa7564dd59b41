import { type BellEntry, bellEntries } from '@vellora/records/notifications/bell-entries.ts'
import type { BellState } from '@vellora/records/notifications/notification-bell.ts'
import { type RefObject, useEffect, useEffectEvent, useId, useMemo, useRef, useState } from 'react'
import { useEscape } from '../kit/focus/presses.ts'
import { useNow } from '../kit/state/use-now.ts'
import { localTimeZone } from '../logic/dates.ts'
import { useBellState } from './use-bell-state.ts'

const LARGEST_COUNT = 99
/** The panel has a guide of its own. */
const PART_OF_THE_BELL = '.guide, .guide-help'

export type Bell = {
  readonly state: BellState
  readonly entries: readonly BellEntry[]
  readonly unread: number
  /** Unread entries that came since the panel was last closed. */
  readonly fresh: number
  /** Grows whenever something new comes in while the panel is closed. */
  readonly pops: number
  readonly open: boolean
  readonly toggle: () => void
  /** Closes the panel first. */
  readonly openPost: (pageId: string, postId: string) => void
  readonly panelId: string
  readonly button: RefObject<HTMLButtonElement | null>
  readonly panel: RefObject<HTMLDivElement | null>
}

export function useBell(userId: string, openSheet: Bell['openPost']): Bell {
  const state = useBellState()
  const now = useNow()
  const [seen, setSeen] = useSeen(userId)
  const [open, setOpen] = useState(false)
  const panelId = useId()
  const button = useRef<HTMLButtonElement>(null)
  const panel = useRef<HTMLDivElement>(null)

  const entries = useMemo(
    () => (state.phase === 'ready' ? bellEntries(state, userId, now, localTimeZone()) : []),
    [state, userId, now],
  )
  const unread = entries.filter(entry => entry.unread)
  const fresh = seen ? unread.filter(({ key }) => !seen.has(key)) : []
  const pops = useRises(seen && state.phase === 'ready' && !open ? fresh.length : undefined)

  function close() {
    setOpen(false)
    if (state.phase === 'ready') setSeen(unread.map(({ key }) => key))
  }

  useEscape(() => {
    close()
    button.current?.focus()
  }, open)

  const closeIfOutside = useEffectEvent(({ target }: Event) => {
    if (!(target instanceof Element) || target.closest(PART_OF_THE_BELL)) return
    if (![button, panel].some(({ current }) => current?.contains(target))) close()
  })
  useEffect(() => {
    if (!open) return
    const ended = new AbortController()
    for (const name of ['pointerdown', 'focusin']) {
      document.addEventListener(name, event => closeIfOutside(event), { signal: ended.signal })
    }
    return () => ended.abort()
  }, [open])

  function openPost(pageId: string, postId: string) {
    if (open) close()
    openSheet(pageId, postId)
  }

  const openPressed = useEffectEvent(async () => {
    const { takePressed, markRead } = window.vellora.notifications
    const pressed = await takePressed().catch(() => null)
    if (!pressed) return
    if (pressed.postId === null) return setOpen(true)
    markRead(pressed.notificationId).catch(() => {})
    openPost(pressed.pageId, pressed.postId)
  })
  useEffect(() => {
    void openPressed()
    return window.vellora.notifications.onPopUpPressed(() => void openPressed())
  }, [])

  return {
    state,
    entries,
    unread: unread.length,
    fresh: fresh.length,
    pops,
    open,
    toggle: () => (open ? close() : setOpen(true)),
    openPost,
    panelId,
    button,
    panel,
  }
}

export function countLabel(count: number): string {
  return count > LARGEST_COUNT ? `${LARGEST_COUNT}+` : String(count)
}

/** How often a count has risen from one known value to the next. */
function useRises(count: number | undefined): number {
  const [last, setLast] = useState({ count, rises: 0 })
  if (count !== last.count) {
    const hasRisen = count !== undefined && last.count !== undefined && count > last.count
    setLast({ count, rises: last.rises + Number(hasRisen) })
  }
  return last.rises
}

/** The keys of the entries seen on this Computer; `undefined` while they are read. */
function useSeen(userId: string) {
  const [seen, setSeen] = useState<{ readonly userId: string; readonly keys: ReadonlySet<string> }>()

  useEffect(() => {
    const show = (keys: readonly string[]) =>
      setSeen(last => (last?.userId === userId ? last : { userId, keys: new Set(keys) }))
    window.vellora.notifications.seen().then(show, () => show([]))
  }, [userId])

  function markSeen(keys: readonly string[]) {
    setSeen({ userId, keys: new Set(keys) })
    window.vellora.notifications.markSeen(keys).catch(() => {})
  }

  return [seen?.userId === userId ? seen.keys : undefined, markSeen] as const
}
