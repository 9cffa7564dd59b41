import { HOME_CHANNELS } from '../../home/channels.ts'
import type { HomeKeeper } from '../../home/home-keeper.ts'
import { answeringOnlyTo, type WindowHandlers } from '../window-calls/app-page.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'

/** Shows the window what the Home keeper holds, at each change. */
export function serveHome(link: WindowLink, keeper: HomeKeeper): void {
  link.handleWindowCalls(homeHandlers(keeper, link.pageUrl))
  keeper.onChange(state => link.tellEveryWindow(HOME_CHANNELS.changed, state))
}

export function homeHandlers(
  { state, refresh }: Pick<HomeKeeper, 'state' | 'refresh'>,
  pageUrl: string,
): WindowHandlers {
  const fromAppPage = answeringOnlyTo(pageUrl)
  return { [HOME_CHANNELS.state]: fromAppPage(state), [HOME_CHANNELS.refresh]: fromAppPage(refresh) }
}
