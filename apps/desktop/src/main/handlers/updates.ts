import type { UpdateControl } from '../updates/updates.ts'
import { handlersOf, type WindowHandlers } from '../window-calls/handlers-of.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'
import { UPDATES_CHANNELS } from '../window-calls.ts'

export function serveUpdates(link: WindowLink, updates: UpdateControl): void {
  link.handleWindowCalls(updatesHandlers(updates))
  updates.onChange(offer => link.tellEveryWindow(UPDATES_CHANNELS.changed, offer))
}

export function updatesHandlers({ offer, check, accept, decline }: UpdateControl): WindowHandlers {
  return handlersOf(UPDATES_CHANNELS, { read: offer, check, accept, decline })
}
