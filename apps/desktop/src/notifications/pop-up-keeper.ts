import { type Language, spokenIn } from '@vellora/records/core/words.ts'
import type { Notification } from '@vellora/records/notifications/notification-bell.ts'
import { mayPopUp, popUpWords, readPopUps } from '@vellora/records/notifications/notification-pop-up.ts'
import { createSerialQueue } from '../base/serial-queue.ts'
import { localTimeZone } from '../base/time-zone.ts'
import { createWarnings, type WarningLog } from '../base/warnings.ts'
import { describeFailure } from '../session/describe-failure.ts'
import { type PersonAnswer, personAsker } from '../session/person-asker.ts'
import type { SessionKeeper } from '../session/session-keeper.ts'
import type { NotificationsKeeper } from './notifications-keeper.ts'

/** A Notification as the desktop shows it. */
export type PopUp = {
  readonly id: string
  readonly pageId: string
  readonly postId: string | null
  readonly title: string
  readonly body: string
}

export type PopUpKeeperDeps = {
  /** `undefined` in a build without an online service. */
  readonly baseUrl: string | undefined
  readonly session: Pick<SessionKeeper, 'token' | 'retry'>
  readonly bell: Pick<NotificationsKeeper, 'state' | 'onChange'>
  readonly show: (popUp: PopUp) => void
  readonly language: () => Language
  readonly fetch?: typeof fetch
  readonly logger?: WarningLog
  readonly requestTimeoutMs?: number
  readonly retryAfterMs?: number
  readonly now?: () => number
  readonly timeZone?: () => string
}

/**
 * Pops up what is new in the bell. The online service says what to show: it knows what this Computer has shown
 * before, and what the person wants to see.
 */
export function createPopUpKeeper({
  baseUrl,
  session,
  bell,
  show,
  language,
  fetch,
  logger,
  requestTimeoutMs = 20_000,
  retryAfterMs = 30_000,
  now = Date.now,
  timeZone = localTimeZone,
}: PopUpKeeperDeps): { readonly stop: () => void } {
  const { warn, warnIfChanged, forget } = createWarnings(logger)
  const ask = personAsker({ baseUrl, session, fetch, timeoutMs: requestTimeoutMs })
  const inTurn = createSerialQueue()
  /** Notifications that were asked about since the person signed in. */
  const asked = new Set<string>()
  /** Those of them to ask about next. */
  let waiting: readonly string[] = []
  /** Counts sign-outs. An answer that finds a newer number is dropped. */
  let epoch = 0
  let timer: NodeJS.Timeout | undefined

  function consider() {
    const state = bell.state()
    if (state.phase === 'idle') reset()
    if (state.phase !== 'ready') return
    const fresh = state.notifications.filter(mayPopUp).flatMap(({ id }) => (asked.has(id) ? [] : id))
    if (fresh.length === 0) return
    for (const id of fresh) asked.add(id)
    waiting = [...waiting, ...fresh]
    void inTurn(fetchPopUps)
  }

  async function fetchPopUps() {
    const about = waiting
    if (about.length === 0) return
    waiting = []
    const mine = epoch
    const hasSignedOut = () => mine !== epoch
    const answer = await ask('POST', '/notifications/pop-ups', hasSignedOut)
    if (hasSignedOut()) return

    const popUps = answer ? popUpsIn(answer) : 'the Session is over'
    if (typeof popUps !== 'string') {
      forget()
      popUps.forEach(showPopUp)
      return
    }
    warnIfChanged(`Could not ask for the pop-ups to show: ${popUps}`)
    for (const id of about) asked.delete(id)
    clearTimeout(timer)
    timer = setTimeout(consider, retryAfterMs)
  }

  function showPopUp(notification: Notification) {
    const { id, page, post } = notification
    const words = spokenIn(language(), () => popUpWords(notification, now(), timeZone()))
    try {
      show({ id, pageId: page.id, postId: post?.id ?? null, ...words })
    } catch (error) {
      warn(`Could not show a pop-up: ${describeFailure(error)}`)
    }
  }

  function reset() {
    epoch++
    asked.clear()
    waiting = []
    clearTimeout(timer)
  }

  const unfollow = bell.onChange(consider)
  consider()

  return {
    stop() {
      unfollow()
      reset()
    },
  }
}

/** What to show, or why nobody knows. */
function popUpsIn(answer: PersonAnswer): readonly Notification[] | string {
  if (answer.kind !== 'answer') return answer.reason
  if (answer.status !== 200) return `the online service answered ${answer.status}`
  const read = readPopUps(answer.body)
  return read.ok ? read.value : read.problems.join(' ')
}
