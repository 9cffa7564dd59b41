import type { HomeKeeper } from '../../home/home-keeper.ts'
import { HOME_CHANNELS } from '../../home/window-calls.ts'
import { handlersOf, type WindowHandlers } from '../window-calls/handlers-of.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'

/** Shows the window what the Home keeper holds, at each change. */
export function serveHome(link: WindowLink, keeper: HomeKeeper): void {
  link.handleWindowCalls(homeHandlers(keeper))
  keeper.onChange(state => link.tellEveryWindow(HOME_CHANNELS.changed, state))
}

export function homeHandlers({ state, refresh }: Pick<HomeKeeper, 'state' | 'refresh'>): WindowHandlers {
  return handlersOf(HOME_CHANNELS, { state, refresh })
}
