export const CHANNELS_SCREEN_CHANNELS = {
  read: 'channels-screen:read',
  disconnect: 'channels-screen:disconnect',
} as const

export const PAGE_LOGO_CHANNELS = {
  read: 'page-logo:read',
  set: 'page-logo:set',
  remove: 'page-logo:remove',
} as const

export const PAGE_SETTINGS_CHANNELS = {
  read: 'page-settings:read',
  change: 'page-settings:change',
  delete: 'page-settings:delete',
} as const
