import { ADDON_INSTALLS_CHANNELS, ADDONS_CHANNELS } from '../addons/window-calls.ts'
import type { BridgeHost } from '../runtime/runtime.ts'
import { family } from './frame.ts'

const { state, install, update, remove, changed } = ADDON_INSTALLS_CHANNELS

export const addonsApi = (host: BridgeHost) => ({
  ...family(host, ADDONS_CHANNELS),
  installs: family(host, { state, install, update, remove }, { onChange: changed }),
})
