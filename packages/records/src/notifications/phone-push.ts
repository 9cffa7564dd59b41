import { isOneOf, type RuleResult } from '../core/parsed.ts'
import { canBeMuted, type EventChoice, type NotificationRow } from './notification-pop-up.ts'

const MINUTE_SECONDS = 60
const HOUR_SECONDS = 60 * MINUTE_SECONDS
/** How long a push about a Post that waits for a person is still news. */
const PUSH_FRESH_MINUTES = 30

/** The kinds that are pushed to a person's phone. */
export const PHONE_PUSH_ROWS = [
  {
    event: 'post_needs_approval',
    title: 'Post waiting for approval',
    who: 'Editors and Managers · with the cover on Android',
  },
  { event: 'autopilot_post_held', title: 'Autopilot held back a Post', who: 'Editors and Managers' },
  {
    event: 'autopilot_tiktok_pick',
    title: 'TikTok needs your pick on an Autopilot Post',
    who: 'Editors and Managers',
  },
  { event: 'autopilot_computer_off', title: 'Turn your Computer on', who: 'The Maker' },
  {
    event: 'grok_pick_up_tonight',
    title: "Pick up tonight's Post for Grok",
    who: "The Pipeline's last Maker · when nobody said OK to picking it up by itself",
  },
  { event: 'post_failed', title: 'Post failed', who: 'The Maker and Managers' },
  { event: 'channel_login_expired', title: 'Channel login expired', who: 'Managers' },
] as const satisfies readonly NotificationRow[]

export type PhonePushEvent = (typeof PHONE_PUSH_ROWS)[number]['event']
export const PHONE_PUSH_EVENTS = PHONE_PUSH_ROWS.map(row => row.event)

/**
 * How long a push service keeps trying, and how urgently, in the words of the Web Push protocol.
 * @kept For a service that pushes to phones; ours only keeps the choices.
 */
export const PHONE_PUSH_KINDS: Readonly<
  Record<PhonePushEvent, { readonly ttlSeconds: number; readonly urgency: 'normal' | 'high' }>
> = {
  post_needs_approval: { ttlSeconds: PUSH_FRESH_MINUTES * MINUTE_SECONDS, urgency: 'high' },
  autopilot_post_held: { ttlSeconds: PUSH_FRESH_MINUTES * MINUTE_SECONDS, urgency: 'high' },
  autopilot_tiktok_pick: { ttlSeconds: 6 * HOUR_SECONDS, urgency: 'high' },
  autopilot_computer_off: { ttlSeconds: 12 * HOUR_SECONDS, urgency: 'high' },
  grok_pick_up_tonight: { ttlSeconds: HOUR_SECONDS, urgency: 'high' },
  post_failed: { ttlSeconds: 12 * HOUR_SECONDS, urgency: 'high' },
  channel_login_expired: { ttlSeconds: 12 * HOUR_SECONDS, urgency: 'normal' },
}

export function phonePushChoice(
  event: string,
  on: boolean,
): RuleResult<EventChoice, 'no_phone_push' | 'cannot_be_muted'> {
  if (!isOneOf(PHONE_PUSH_EVENTS, event)) return { ok: false, rule: 'no_phone_push' }
  return on || canBeMuted(event) ? { ok: true, value: { event, on } } : { ok: false, rule: 'cannot_be_muted' }
}
