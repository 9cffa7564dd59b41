import type { Calendar } from '@vellora/records/calendar/calendar.ts'
import type { PostTiming } from '@vellora/records/calendar/calendar-drag.ts'
import type { Platform } from '@vellora/records/channels/channel.ts'
import type { PageChanged } from '@vellora/records/people/live-updates.ts'
import { push, tryCall } from '@vellora/records/window/window-call.ts'

export type MoveBody =
  { readonly at: string; readonly platform?: Platform | null } | { readonly restore: PostTiming }

/** The Calendar's calls. */
export const CALENDAR_CHANNELS = {
  read: tryCall<[from: string, until: string], Calendar>('calendar:read'),
  /** Answers the times from before, which a `restore` puts back. */
  move: tryCall<[pageId: string, postId: string, move: MoveBody], PostTiming>('calendar:move'),
  /** A Page's Posts, Pipelines, Channels, look or Members changed. */
  changed: push<PageChanged>('calendar:changed'),
}
