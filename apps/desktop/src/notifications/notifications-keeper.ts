import { ownValue } from '@vellora/records/core/own-value.ts'
import { fieldsOf, isText } from '@vellora/records/core/parsed.ts'
import {
  acceptRefusedBecauseJoined,
  type Bell,
  type BellState,
  readBell,
} from '@vellora/records/notifications/notification-bell.ts'
import { createObservable, type Observable } from '../base/observable.ts'
import { createWarnings } from '../base/warnings.ts'
import { followPages, type LiveReadDeps } from '../home/live-socket.ts'
import { createReadLoop } from '../keepers/read-loop.ts'
import { describeFailure } from '../session/describe-failure.ts'
import { type PersonAnswer, personAsker } from '../session/person-asker.ts'
import type { BellPressed } from './channels.ts'

export type NotificationsKeeperDeps = LiveReadDeps & {
  /** The person accepted an Invitation. */
  readonly onJoinedPage?: () => void
}

type Refused = Extract<BellPressed, { ok: false }>

/** The signed-in person's bell. A press shows at once, and never rejects. */
export type NotificationsKeeper = Pick<Observable<BellState>, 'state' | 'onChange'> & {
  readonly refresh: () => Promise<void>
  readonly markRead: (notificationId: string) => Promise<BellPressed>
  readonly markAllRead: () => Promise<BellPressed>
  readonly acceptInvitation: (invitationId: string) => Promise<BellPressed>
  readonly stop: () => void
}

type Press = {
  readonly path: string
  readonly succeeds: number
  /** As the log says it, after "Could not". */
  readonly deed: string
  /** What the person reads when the online service does not do it. */
  readonly refusal: string
  /** How the bell looks at once. */
  readonly shows?: (bell: Bell) => Bell
}

/** `reason` is the online service's code for why it did not do it. */
type Pressed = { readonly ok: true } | (Refused & { readonly reason?: string })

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
  /** Presses under way. */
  let pressing = 0
  /** Raised as a press begins and as it ends: a read that finds it moved on may not know of the press. */
  let presses = 0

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
    letGo() {
      pressing = 0
      forget()
      pages.letGo()
    },
    signedOut: () => published.change({ phase: 'idle' }),
  })

  async function read(hasGone: () => boolean): Promise<number | undefined> {
    const before = presses
    const answer = await ask('GET', '/notifications', hasGone)
    // Each press has the bell read again when it ends.
    if (!answer || pressing > 0 || presses !== before) return undefined
    const bell = bellIn(answer)
    if (typeof bell === 'string') {
      notRead(bell)
      return retryAfterMs
    }
    forget()
    published.change({ phase: 'ready', ...bell })
    pages.follow(bell.pages.map(({ id }) => id))
    return pollEveryMs
  }

  function notRead(reason: string) {
    warnIfChanged(`Could not read the bell: ${reason}`)
    if (published.state().phase !== 'ready') published.change({ phase: 'unreachable' })
  }

  function show(change: (bell: Bell) => Bell) {
    const state = published.state()
    if (state.phase === 'ready') published.change({ phase: 'ready', ...change(state) })
  }

  async function press({ path, succeeds, deed, refusal, shows }: Press): Promise<Pressed> {
    if (!loop.isActive()) return refused('You are not signed in.')
    const hasGone = loop.watch()
    pressing++
    presses++
    if (shows) show(shows)
    const answer = await ask('POST', path, hasGone)
    if (!hasGone()) {
      pressing--
      presses++
      void loop.refresh()
    }

    if (!answer) return refused('You are signed out. Sign in again.')
    if (answer.kind === 'not_asked') return refused('Vellora is not connected to the online service.')
    if (answer.kind === 'answer' && answer.status === succeeds) return { ok: true }
    warn(`Could not ${deed}: ${reasonOf(answer)}`)
    if (answer.kind === 'no_answer') return refused('Vellora could not reach the online service. Try again.')
    const { reason } = fieldsOf(answer.body)
    return { ...refused(refusal), ...(isText(reason) && { reason }) }
  }

  async function acceptInvitation(invitationId: string): Promise<BellPressed> {
    const before = published.state()
    const invitation =
      before.phase === 'ready' ? before.invitations.find(({ id }) => id === invitationId) : undefined
    const pressed = await press({
      path: `/invitations/${encodeURIComponent(invitationId)}/accept`,
      succeeds: 200,
      deed: 'accept an Invitation',
      refusal: "That invitation can't be accepted any more.",
    })
    if (!pressed.ok && !(invitation && (await hasJoined(invitation.page.id, pressed.reason)))) {
      return refused(ownValue(WHY_NOT_ACCEPTED, pressed.reason ?? '') ?? pressed.message)
    }
    show(bell => ({ ...bell, invitations: bell.invitations.filter(({ id }) => id !== invitationId) }))
    onJoinedPage?.()
    return { ok: true }
  }

  /** Whether an Invitation was refused only because the person is on its Page already. */
  async function hasJoined(pageId: string, reason: string | undefined): Promise<boolean> {
    if (reason === undefined) return false
    await loop.refresh()
    const bell = published.state()
    return acceptRefusedBecauseJoined(reason, pageId, bell.phase === 'ready' ? bell.pages : [])
  }

  return {
    state: published.state,
    onChange: published.onChange,
    refresh: loop.refresh,
    markRead: notificationId =>
      press({
        path: `/notifications/${encodeURIComponent(notificationId)}/read`,
        succeeds: 204,
        deed: 'mark a Notification read',
        refusal: 'Vellora could not mark that read. Try again.',
        shows: bell => withRead(bell, id => id === notificationId),
      }),
    markAllRead: () =>
      press({
        path: '/notifications/read-all',
        succeeds: 204,
        deed: 'mark every Notification read',
        refusal: 'Vellora could not mark them read. Try again.',
        shows: bell => withRead(bell, () => true),
      }),
    acceptInvitation,
    stop: loop.stop,
  }
}

const WHY_NOT_ACCEPTED: Readonly<Record<string, string>> = {
  page_full: 'That Page already has its 3 people.',
  already_member: 'You are already on that Page.',
  lapsed: 'That invitation has run out. Ask for a new one.',
  cancelled: 'That invitation was cancelled.',
  used: 'That invitation was already used.',
}

function refused(message: string): Refused {
  return { ok: false, message }
}

/** The bell, or why there is none. */
function bellIn(answer: PersonAnswer): Bell | string {
  if (answer.kind !== 'answer') return answer.reason
  if (answer.status !== 200) return `${reasonOf(answer)}, not the bell`
  const read = readBell(answer.body)
  return read.ok ? read.value : read.problems.join(' ')
}

function reasonOf(answer: PersonAnswer): string {
  return answer.kind === 'answer' ? `the online service answered ${answer.status}` : answer.reason
}

function withRead(bell: Bell, isMeant: (id: string) => boolean): Bell {
  return {
    ...bell,
    notifications: bell.notifications.map(entry => (isMeant(entry.id) ? { ...entry, read: true } : entry)),
  }
}
