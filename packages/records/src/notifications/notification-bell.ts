import { isRecord, isText, isTime, type ReadResult } from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import { t } from '../core/words.ts'
import type { NamedUser } from '../people/named-user.ts'
import { isMemberAccess, isPageColour, type MemberAccess } from '../people/page.ts'
import { readPageLogo } from '../people/page-logo.ts'
import { isNotificationEvent, type NotificationEvent } from './notification-events.ts'

export const NOTIFICATION_DETAIL_MAX = 300

export type BellPage = {
  readonly id: string
  readonly name: string
  readonly colour: string
  readonly logo: string | null
}
export type BellPost = {
  readonly id: string
  readonly name: string
  /** The name that the screens call it by, where it has one of its own. */
  readonly pipeline?: string
  readonly slotAt: string
}
export type BellChannel = { readonly platform: string; readonly name: string }

/** Something that happened on a Page and concerns the person. */
export type Notification = {
  readonly id: string
  readonly page: BellPage
  readonly event: NotificationEvent
  readonly createdAt: string
  readonly read: boolean
  /** Whether somebody has done what it asked. */
  readonly settled: boolean
  readonly settledBy: NamedUser | null
  readonly settledByDelete?: true
  readonly post: BellPost | null
  readonly channel: BellChannel | null
  readonly pipeline?: { readonly id: string; readonly name: string }
  readonly causedBy: NamedUser | null
  /** More to say, in the online service's own words. */
  readonly detail?: string
}

/** An Invitation that waits for the person's answer. */
export type BellInvitation = {
  readonly id: string
  readonly page: BellPage
  readonly access: MemberAccess
  readonly invitedBy: NamedUser | null
  readonly sentAt: string
  readonly expiresAt: string
}

export type Bell = {
  readonly pages: readonly BellPage[]
  readonly notifications: readonly Notification[]
  readonly invitations: readonly BellInvitation[]
}

/** What the application knows of the signed-in person's bell. */
export type BellState =
  /** Nobody is signed in; not read yet; or no read has succeeded since the sign-in. */
  { readonly phase: 'idle' | 'loading' | 'unreachable' } | ({ readonly phase: 'ready' } & Bell)

/** What the bell lists; an entry that can't be read is left out. */
export function readBell(body: unknown): ReadResult<Bell> {
  if (!isRecord(body) || !Array.isArray(body.pages) || !Array.isArray(body.notifications)) {
    return {
      ok: false,
      problems: [t("The online service's answer does not list the person's Pages and Notifications.")],
    }
  }
  const pages = readableIn(body.pages, readBellPage)
  const notifications = readableIn(body.notifications, readNotification)
  const invitations = waitingInvitations(readableIn(body.invitations, readBellInvitation), pages)
  return { ok: true, value: { pages, notifications, invitations } }
}

export function readNotification(value: unknown): Notification | null {
  if (!isRecord(value)) return null
  const { id, event, createdAt, detail } = value
  const page = readBellPage(value.page)
  if (!isRecordId(id) || !page || !isNotificationEvent(event) || !isTime(createdAt)) return null
  const pipeline = readNamed(value.pipeline)
  return {
    id,
    page,
    event,
    createdAt,
    read: value.read === true,
    settled: value.settled === true,
    settledBy: readBellPerson(value.settledBy),
    ...(value.settledByDelete === true && { settledByDelete: true }),
    post: readBellPost(value.post),
    channel: readBellChannel(value.channel),
    ...(pipeline && { pipeline }),
    causedBy: readBellPerson(value.causedBy),
    ...(typeof detail === 'string' && detail.length <= NOTIFICATION_DETAIL_MAX && { detail }),
  }
}

/** The Invitations to Pages that the person isn't on yet. */
export function waitingInvitations<Waiting extends { readonly page: { readonly id: string } }>(
  invitations: readonly Waiting[],
  pages: readonly { readonly id: string }[],
): readonly Waiting[] {
  return invitations.filter(({ page }) => !pages.some(({ id }) => id === page.id))
}

/** Whether an accept was refused only because the person is on the Page already. */
export function acceptRefusedBecauseJoined(
  reason: string | undefined,
  pageId: string,
  pages: readonly { readonly id: string }[],
): boolean {
  return reason === 'already_member' || pages.some(({ id }) => id === pageId)
}

export function notificationIsUnread({ read, settled }: Notification): boolean {
  return !read && !settled
}

/** The entries of a list that read. */
function readableIn<Value>(value: unknown, readOne: (entry: unknown) => Value | null): readonly Value[] {
  return Array.isArray(value) ? value.flatMap((entry: unknown) => readOne(entry) ?? []) : []
}

function readBellPage(value: unknown): BellPage | null {
  if (!isRecord(value)) return null
  const { id, name, colour } = value
  if (!isRecordId(id) || !isText(name) || !isPageColour(colour)) return null
  return { id, name, colour, logo: readPageLogo(value.logo) }
}

function readBellInvitation(value: unknown): BellInvitation | null {
  if (!isRecord(value)) return null
  const { id, access, sentAt, expiresAt } = value
  const page = readBellPage(value.page)
  if (!isRecordId(id) || !page || !isMemberAccess(access) || !isTime(sentAt) || !isTime(expiresAt))
    return null
  return { id, page, access, invitedBy: readBellPerson(value.invitedBy), sentAt, expiresAt }
}

function readBellPerson(value: unknown): NamedUser | null {
  if (!isRecord(value) || !isText(value.id) || !isText(value.username)) return null
  return { id: value.id, username: value.username }
}

function readBellPost(value: unknown): BellPost | null {
  const named = readNamed(value)
  if (!named || !isRecord(value) || !isTime(value.slotAt)) return null
  const { slotAt, pipeline } = value
  return { ...named, slotAt, ...(isText(pipeline) && pipeline !== named.name && { pipeline }) }
}

function readBellChannel(value: unknown): BellChannel | null {
  if (!isRecord(value) || !isText(value.platform) || !isText(value.name)) return null
  return { platform: value.platform, name: value.name }
}

function readNamed(value: unknown): { readonly id: string; readonly name: string } | null {
  return isRecord(value) && isRecordId(value.id) && isText(value.name)
    ? { id: value.id, name: value.name }
    : null
}
