import { fieldsOf, isOneOf, type ReadResult, type RuleResult, unreadable } from '../core/parsed.ts'
import { readable } from '../core/shape.ts'
import { t } from '../core/words.ts'
import { bellEntries } from './bell-entries.ts'
import { type Notification, notificationIsUnread, readNotification } from './notification-bell.ts'

/** A kind of Notification as Settings lists it: its title and who gets it, both English texts for `t`. */
export type NotificationRow<Event extends string = string> = {
  readonly event: Event
  readonly title: string
  readonly who: string
}

/** A kind's choice that a person may make. */
export type EventChoice = { readonly event: string; readonly on: boolean }

/** The kinds that pop up on this Computer. */
export const POP_UP_ROWS = [
  { event: 'post_needs_approval', title: 'Post waiting for approval', who: 'Editors and Managers' },
  { event: 'post_sent_back', title: 'Post sent back with notes', who: 'The Maker' },
  { event: 'post_failed', title: 'Post failed', who: 'The Maker and Managers' },
  { event: 'waiting_for_cost_approval', title: 'Post waiting for your OK to its cost', who: 'The Maker' },
  { event: 'channel_login_expired', title: 'Channel login expired', who: 'Managers' },
] as const satisfies readonly NotificationRow[]

export const POP_UP_EVENTS = POP_UP_ROWS.map(row => row.event)

/** The kinds that always pop up and always reach the phone. */
export const UNMUTABLE_EVENTS = ['post_failed', 'channel_login_expired', 'autopilot_stopped'] as const

export function canBeMuted(event: string): boolean {
  return !isOneOf(UNMUTABLE_EVENTS, event)
}

export function popUpChoice(
  event: string,
  on: boolean,
): RuleResult<EventChoice, 'no_pop_up' | 'cannot_be_muted'> {
  if (!isOneOf(POP_UP_EVENTS, event)) return { ok: false, rule: 'no_pop_up' }
  return on || canBeMuted(event) ? { ok: true, value: { event, on } } : { ok: false, rule: 'cannot_be_muted' }
}

export function mayPopUp(notification: Notification): boolean {
  return isOneOf(POP_UP_EVENTS, notification.event) && notificationIsUnread(notification)
}

/** Words a pop-up as the bell words the Notification. */
export function popUpWords(
  notification: Notification,
  now: number,
  timeZone: string,
): { readonly title: string; readonly body: string } {
  const { name } = notification.page
  const [entry] = bellEntries({ notifications: [notification], invitations: [] }, '', now, timeZone)
  return entry ? { title: entry.title, body: `${name}: ${entry.text}` } : { title: name, body: '' }
}

/** The Notifications to pop up; those that this version cannot show are left out. */
export function readPopUps(body: unknown): ReadResult<readonly Notification[]> {
  const { popUps } = fieldsOf(body)
  if (!Array.isArray(popUps)) {
    return unreadable(t("The online service's answer does not list the pop-ups to show."))
  }
  const shown = readable(popUps, readNotification).filter(({ event }) => isOneOf(POP_UP_EVENTS, event))
  return { ok: true, value: shown }
}
