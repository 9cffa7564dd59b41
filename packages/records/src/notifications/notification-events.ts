import { oneOf } from '../core/shape.ts'

/** What a person can be told about. */
export const NOTIFICATION_EVENTS = [
  'post_needs_approval',
  'post_unclaimed_reminder',
  'post_expired',
  'autopilot_post_held',
  'autopilot_stopped',
  'autopilot_computer_off',
  'autopilot_goes_on',
  'autopilot_tiktok_pick',
  'clip_refused',
  'clips_folder_missing',
  'clips_pipeline_gone',
  'grok_pick_up_tonight',
  'post_sent_back',
  'post_published',
  'post_taken_over',
  'no_computer_can_make',
  'waiting_for_ai_usage',
  'waiting_for_tool_credits',
  'waiting_for_cost_approval',
  'post_failed',
  'tiktok_draft_to_finish',
  'channel_login_expired',
  'pipeline_paused_no_channel',
  'x_posts_used_up',
  'tool_account_sign_in_expired',
  'ai_account_signed_out',
  'invitation_received',
  'invitation_accepted',
  'access_changed',
  'removed_from_page',
  'weekly_summary',
] as const

export type NotificationEvent = (typeof NOTIFICATION_EVENTS)[number]
export const isNotificationEvent = oneOf(NOTIFICATION_EVENTS)
