export const PLATFORMS = ['instagram', 'facebook', 'tiktok', 'youtube', 'x'] as const
export type Platform = (typeof PLATFORMS)[number]

export const PLATFORM_NAMES: Readonly<Record<Platform, string>> = {
  instagram: 'Instagram',
  facebook: 'Facebook',
  tiktok: 'TikTok',
  youtube: 'YouTube',
  x: 'X',
}

/** How a Channel's login stands. */
export const CHANNEL_STATES = ['connected', 'login_expired', 'disconnected'] as const
export type ChannelState = (typeof CHANNEL_STATES)[number]

export function platformName(platform: Platform): string {
  return PLATFORM_NAMES[platform]
}
