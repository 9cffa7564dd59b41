/** The platforms whose Channels Vellora can connect, in the order in which the first run shows them. */
export const CONNECTABLE_PLATFORMS = ['youtube', 'facebook', 'instagram', 'tiktok', 'x'] as const
export type ConnectablePlatform = (typeof CONNECTABLE_PLATFORMS)[number]

export function parseConnectablePlatform(value: unknown): ConnectablePlatform | undefined {
  return CONNECTABLE_PLATFORMS.find(platform => platform === value)
}
