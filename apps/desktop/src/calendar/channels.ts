import { push } from '@vellora/records/core/window-call.ts'
import type { PageChanged } from '@vellora/records/people/live-updates.ts'

export const CALENDAR_CHANNELS = {
  /** A Page's Posts, Pipelines, Channels, look or Members changed. */
  changed: push<PageChanged>('calendar:changed'),
}
