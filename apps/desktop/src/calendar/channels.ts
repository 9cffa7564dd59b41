export const CALENDAR_CHANNELS = {
  read: 'calendar:read',
  move: 'calendar:move',
  changed: 'calendar:changed',
} as const
