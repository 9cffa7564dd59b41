/**
 * Plain channel names, equal key by key to those in window-calls.ts, so a name changed in one must
 * change in both.
 */
export const NOTIFICATIONS_CHANNELS = {
  state: 'notifications:state',
  changed: 'notifications:changed',
  refresh: 'notifications:refresh',
  markRead: 'notifications:mark-read',
  markAllRead: 'notifications:mark-all-read',
  acceptInvitation: 'notifications:accept-invitation',
  seen: 'notifications:seen',
  markSeen: 'notifications:mark-seen',
  popUpPressed: 'notifications:pop-up-pressed',
  takePressed: 'notifications:take-pressed',
} as const
