/*
 * Builds the window's add-on calls from their channel lists, with installs as a nested group.
 */
import { ADDON_INSTALLS_CHANNELS, ADDONS_CHANNELS } from '../addons/window-calls.ts'
import type { BridgeHost } from '../runtime/runtime.ts'
import { family } from './frame.ts'

/**
 * `changed` is listened to, not called, so it is kept out of `calls`.
 */
const { changed, ...calls } = ADDON_INSTALLS_CHANNELS

export const addonsApi = (host: BridgeHost) => ({
  ...family(host, ADDONS_CHANNELS),
  installs: family(host, calls, { onChange: changed }),
})
