import { type BellState, notificationIsUnread } from '@vellora/records/notifications/notification-bell.ts'
import { usePushed } from '../kit/state/use-pushed.ts'

/** The signed-in person's bell, followed from the main process. */
export function useBellState(): BellState {
  const { state: read, onChange } = window.vellora.notifications
  return usePushed({ read, onChange }) ?? { phase: 'loading' }
}

/** The ids of the Pages that something unread is about. */
export function pagesWithNews(bell: BellState): ReadonlySet<string> {
  if (bell.phase !== 'ready') return new Set()
  const news = bell.notifications
    .filter(notificationIsUnread)
    // The bell shows the Invitation in its place, and nothing once the person has joined.
    .filter(({ event }) => event !== 'invitation_received')
  return new Set(news.map(({ page }) => page.id))
}
