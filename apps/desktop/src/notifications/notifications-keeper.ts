/*
 * Keeps the signed-in person's bell and publishes it as idle, loading, ready or unreachable. A
 * read loop asks for the whole bell at intervals, and live connections to the bell's Pages have it
 * read sooner. A press changes the published bell at once, is sent, and is followed by another
 * read that confirms or undoes it. The count of changes in flight ties the two together: a read
 * that overlapped a press is thrown away, as it may lack it.
 */
import {
  acceptRefusedBecauseJoined,
  type Bell,
  type BellState,
  readBell,
} from '@vellora/records/notifications/notification-bell.ts'
import { createObservable, type Observable } from '../base/observable.ts'
import { createWarnings } from '../base/warnings.ts'
import { createReadLoop } from '../keepers/read-loop.ts'
import { describeFailure } from '../session/describe-failure.ts'
import { followPages, type LiveReadDeps } from '../session/live-socket.ts'
import { type PersonAnswer, personAsker } from '../session/person-asker.ts'
import {
  acceptChange,
  type BellChange,
  type BellChangeResult,
  changeResult,
  notAccepted,
  READ_ALL_CHANGE,
  readChange,
  reasonOf,
  refused,
} from './bell-changes.ts'
import { createChangesInFlight } from './changes-in-flight.ts'
import type { BellPressed } from './window-calls.ts'

export type NotificationsKeeperDeps = LiveReadDeps & {
  /** The person accepted an Invitation. */
  readonly onJoinedPage?: () => void
}

/** The signed-in person's bell. A press shows at once, and never rejects. */
export type NotificationsKeeper = Pick<Observable<BellState>, 'state' | 'onChange'> & {
  readonly refresh: () => Promise<void>
  readonly markRead: (notificationId: string) => Promise<BellPressed>
  readonly markAllRead: () => Promise<BellPressed>
  readonly acceptInvitation: (invitationId: string) => Promise<BellPressed>
  readonly stop: () => void
}

export function createNotificationsKeeper({
  session,
  fetch,
  logger,
  requestTimeoutMs = 20_000,
  pollEveryMs = 5 * 60_000,
  retryAfterMs = 30_000,
  onJoinedPage,
  ...live
}: NotificationsKeeperDeps): NotificationsKeeper {
  const { warn, warnIfChanged, forget } = createWarnings(logger)
  const published = createObservable<BellState>({ phase: 'idle' })
  const ask = personAsker({ baseUrl: live.baseUrl, session, fetch, timeoutMs: requestTimeoutMs })
  const changes = createChangesInFlight()

  // `pages` and `loop` use each other. These callbacks reach `loop` only when they are called, so
  // none may run before it is created below.
  const pages = followPages({
    ...live,
    session,
    opened: () => loop.refresh(),
    changed: ({ change }) => {
      if (change === 'notifications') void loop.refresh()
    },
    failed: (pageId, why) =>
      warn(
        `Could not open a live connection to Page ${pageId} for the bell: ${why}. Trying again with longer waits; the bell is still read now and then.`,
      ),
  })
  const loop = createReadLoop({
    session,
    read,
    failed: failure => notRead(describeFailure(failure)),
    retryAfterMs,
    signedIn: () => published.change({ phase: 'loading' }),
    release() {
      changes.forget()
      forget()
      pages.stop()
    },
    signedOut: () => published.change({ phase: 'idle' }),
  })

  async function read(hasSignedOut: () => boolean): Promise<number | undefined> {
    // Must be taken before the request, so that a press begun while the answer is on its way is
    // noticed too.
    const mayLackChange = changes.watch()
    const answer = await ask('GET', '/notifications', hasSignedOut)
    // Each change has the bell read again when it has been answered.
    if (!answer || mayLackChange()) return undefined
    const bell = bellIn(answer)
    if (typeof bell === 'string') {
      notRead(bell)
      return retryAfterMs
    }
    forget()
    published.change({ phase: 'ready', ...bell })
    // The Pages to listen to come from the bell itself, so a newly joined Page is followed after
    // the next good read.
    pages.follow(bell.pages.map(({ id }) => id))
    return pollEveryMs
  }

  function notRead(reason: string) {
    warnIfChanged(`Could not read the bell: ${reason}`)
    // A bell that was read once stays on show when a later read fails; only one that is not ready
    // becomes unreachable.
    if (published.state().phase !== 'ready') published.change({ phase: 'unreachable' })
  }

  function show(change: (bell: Bell) => Bell) {
    const state = published.state()
    if (state.phase === 'ready') published.change({ phase: 'ready', ...change(state) })
  }

  async function send(change: BellChange): Promise<BellChangeResult> {
    if (!loop.isActive()) return refused('You are not signed in.')
    const hasSignedOut = loop.watch()
    // Counted before the bell is changed and the request goes out, so a read already under way
    // cannot publish over what the press shows.
    const answered = changes.begin()
    if (change.shows) show(change.shows)
    const answer = await ask('POST', change.path, hasSignedOut)
    // After a sign-out the count was already set to 0. Ending this change then would make it -1,
    // the next person's first change would bring it to 0, and a read begun during that change
    // would wrongly count. Otherwise the end comes before the refresh, so that the new read does
    // not find this change still in flight.
    if (!hasSignedOut()) {
      answered()
      void loop.refresh()
    }
    return changeResult(change, answer, warn)
  }

  async function acceptInvitation(invitationId: string): Promise<BellPressed> {
    // Looked up before sending, because a read during the request may take the Invitation out of
    // the bell, and its Page is needed if the answer is a refusal.
    const before = published.state()
    const invitation =
      before.phase === 'ready' ? before.invitations.find(({ id }) => id === invitationId) : undefined
    const result = await send(acceptChange(invitationId))
    // A refusal still counts as accepted if the person turns out to be on the Page, for example
    // after an earlier accept whose answer was lost.
    if (!result.ok && !(invitation && (await hasJoined(invitation.page.id, result.reason)))) {
      return notAccepted(result)
    }
    show(bell => ({ ...bell, invitations: bell.invitations.filter(({ id }) => id !== invitationId) }))
    onJoinedPage?.()
    return { ok: true }
  }

  /** Whether an Invitation was refused only because the person is on its Page already. */
  async function hasJoined(pageId: string, reason: string | undefined): Promise<boolean> {
    if (reason === undefined) return false
    // `send` does not wait for its own refresh, so this one is awaited to compare against the
    // latest Pages.
    await loop.refresh()
    const bell = published.state()
    return acceptRefusedBecauseJoined(reason, pageId, bell.phase === 'ready' ? bell.pages : [])
  }

  return {
    state: published.state,
    onChange: published.onChange,
    refresh: loop.refresh,
    markRead: notificationId => send(readChange(notificationId)),
    markAllRead: () => send(READ_ALL_CHANGE),
    acceptInvitation,
    stop: loop.stop,
  }
}

/** The bell, or why there is none. */
function bellIn(answer: PersonAnswer): Bell | string {
  if (answer.kind !== 'answer') return answer.reason
  if (answer.status !== 200) return `${reasonOf(answer)}, not the bell`
  const read = readBell(answer.body)
  return read.ok ? read.value : read.problems.join(' ')
}
