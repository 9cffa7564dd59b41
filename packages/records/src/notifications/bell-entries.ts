import { heygenExpiryWords } from '../accounts/heygen-key.ts'
import { PLATFORMS, platformName } from '../channels/channel.ts'
import {
  DAY_MS,
  dayInZone,
  daysBetweenInZone,
  HOUR_MS,
  MINUTE_MS,
  shortDayFrom,
} from '../core/calendar-days.ts'
import { nameInSentence } from '../core/joined-words.ts'
import { isOneOf } from '../core/parsed.ts'
import { t } from '../core/words.ts'
import { accessWithArticle } from '../people/members.ts'
import type { NamedUser } from '../people/named-user.ts'
import { postHasSlot } from '../posts/post-slot.ts'
import { homeSlotLabel } from '../posts/slot-label.ts'
import {
  type Bell,
  type BellChannel,
  type BellInvitation,
  type BellPage,
  type BellPost,
  type Notification,
  notificationIsUnread,
  waitingInvitations,
} from './notification-bell.ts'
import {
  ACTIONS,
  type BellActionId,
  type BellFacts,
  type BellIcon,
  type BellTone,
  type BellWords,
  SETTLED_VERB,
  WORDS,
} from './notification-words.ts'

export type BellAction = { readonly id: BellActionId; readonly name: string; readonly primary: boolean }

/** A line of the bell, in the language in force. */
export type BellEntry = {
  readonly key: string
  readonly kind: 'notification' | 'invitation'
  readonly id: string
  readonly page: BellPage
  readonly at: string
  readonly title: string
  readonly text: string
  readonly tone: BellTone
  readonly icon: BellIcon
  /** How long ago, in words. */
  readonly age: string
  readonly unread: boolean
  /** Who has done what it asked. */
  readonly settledLine: string | null
  readonly settledByOther: boolean
  readonly postId: string | null
  readonly channel: BellChannel | null
  readonly actions: readonly BellAction[]
}

/** Everything that the bell lists for a person, newest first. */
export function bellEntries(
  bell: Omit<Bell, 'pages'> & Partial<Pick<Bell, 'pages'>>,
  userId: string,
  now: number,
  timeZone: string,
): readonly BellEntry[] {
  return [
    ...bell.notifications
      // The Invitation itself stands for it.
      .filter(({ event }) => event !== 'invitation_received')
      .map(notification => entryOfNotification(notification, userId, now, timeZone)),
    ...waitingInvitations(bell.invitations, bell.pages ?? []).map(invitation =>
      entryOfInvitation(invitation, now, timeZone),
    ),
  ].sort((one, other) => Date.parse(other.at) - Date.parse(one.at) || (one.key < other.key ? -1 : 1))
}

export function entryOfNotification(
  notification: Notification,
  userId: string,
  now: number,
  timeZone: string,
  slotLabel = homeSlotLabel,
): BellEntry {
  const { id, page, event, createdAt, settled } = notification
  const words = WORDS[event]
  const facts = factsOf(notification, now, timeZone, slotLabel)
  const { title, actions } = titleAndActions(words, facts.detail)
  return {
    key: `notification:${id}`,
    kind: 'notification',
    id,
    page,
    at: createdAt,
    title: t(settled ? (words.settledTitle ?? title) : title),
    text: settled ? facts.post : words.text(facts),
    tone: settled ? (words.settledTone ?? words.tone) : words.tone,
    icon: words.icon,
    age: notificationAge(createdAt, now, timeZone),
    unread: notificationIsUnread(notification),
    settledLine: settled ? settledLine(notification, userId) : null,
    settledByOther: settled && notification.settledBy?.id !== userId,
    postId: notification.post?.id ?? null,
    channel: notification.channel,
    actions: settled ? [] : actions.map(actionNamed),
  }
}

export function entryOfInvitation(invitation: BellInvitation, now: number, timeZone: string): BellEntry {
  const { id, page, access, invitedBy, sentAt } = invitation
  const { title, tone, icon } = WORDS.invitation_received
  return {
    key: `invitation:${id}`,
    kind: 'invitation',
    id,
    page,
    at: sentAt,
    title: t(title),
    text: t('{by} invited you to join {name} as {accessWithArticle}.', {
      by: causerName(invitedBy),
      name: page.name,
      accessWithArticle: accessWithArticle(access),
    }),
    tone,
    icon,
    age: notificationAge(sentAt, now, timeZone),
    unread: true,
    settledLine: null,
    settledByOther: false,
    postId: null,
    channel: null,
    actions: [actionNamed('accept')],
  }
}

export function notificationAge(at: string, now: number, timeZone: string): string {
  const age = now - Date.parse(at)
  if (age < MINUTE_MS) return t('Just now')
  if (age < HOUR_MS) return t('{minutesAgo} min', { minutesAgo: Math.floor(age / MINUTE_MS) })
  if (age < DAY_MS) return t('{hours} h', { hours: Math.floor(age / HOUR_MS) })
  if (daysBetweenInZone(at, now, timeZone) === 1) return t('Yesterday')
  return shortDayFrom(dayInZone(now, timeZone), dayInZone(at, timeZone))
}

function factsOf(
  notification: Notification,
  now: number,
  timeZone: string,
  slotLabel: typeof homeSlotLabel,
): BellFacts {
  const { post, page, causedBy, channel, pipeline, detail, detailHe } = notification
  return {
    post: post ? postWords(post) : t('A Post'),
    slot: post && postHasSlot(post.slotAt) ? slotLabel(post.slotAt, now, timeZone) : null,
    isSlotPast: post !== null && Date.parse(post.slotAt) <= now,
    page: nameInSentence(page.name),
    by: causerName(causedBy),
    channel: channel
      ? t('{name} on {platform}', { name: channel.name, platform: shownPlatform(channel.platform) })
      : t('A Channel'),
    pipeline: pipeline ? nameInSentence(pipeline.name) : t('A Pipeline'),
    detail: detail === undefined ? null : heygenExpiryWords(detail),
    ...(detailHe && { detailHe }),
  }
}

function postWords({ name, pipeline }: BellPost): string {
  return pipeline ? t('"{name}" of {pipeline}', { name, pipeline }) : t('"{name}"', { name })
}

function titleAndActions(words: BellWords, detail: string | null): Pick<BellWords, 'title' | 'actions'> {
  if (detail === null) return words
  return words.detailed?.find(({ when }) => !when || when(detail)) ?? words
}

function settledLine({ event, settledBy, settledByDelete }: Notification, userId: string): string {
  const verb = settledByDelete ? 'Deleted' : (SETTLED_VERB[event] ?? 'Done')
  return t('{done} by {person}', { done: t(verb), person: settlerName(settledBy, userId) })
}

function settlerName(person: NamedUser | null, userId: string): string {
  if (!person) return t('someone')
  return person.id === userId ? t('you') : `@${person.username}`
}

function causerName(person: NamedUser | null): string {
  return person ? `@${person.username}` : t('Someone')
}

function shownPlatform(platform: string): string {
  return isOneOf(PLATFORMS, platform) ? platformName(platform) : platform
}

function actionNamed(id: BellActionId): BellAction {
  const { name, primary } = ACTIONS[id]
  return { id, name: t(name), primary }
}
