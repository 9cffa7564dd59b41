import type { NotificationEvent } from './notification-events.ts'

/** What is news until somebody did what it asks. All else only tells. */
export const ASKING_EVENTS = [
  'post_needs_approval',
  'post_unclaimed_reminder',
  'autopilot_post_held',
  'grok_pick_up_tonight',
  'post_sent_back',
  'waiting_for_cost_approval',
  'post_failed',
  'clip_refused',
  'clips_folder_missing',
  'clips_pipeline_gone',
  'channel_login_expired',
  'tool_account_sign_in_expired',
  'ai_account_signed_out',
] as const satisfies readonly NotificationEvent[]
