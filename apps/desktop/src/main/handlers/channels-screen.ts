import type { ChannelsScreenSource } from '../../page-settings/channels-screen-source.ts'
import { CHANNELS_SCREEN_CHANNELS } from '../../page-settings/window-calls.ts'
import { ofChannel, pageIdOf } from '../window-calls/arguments.ts'
import { handlersOf, type WindowHandlers } from '../window-calls/handlers-of.ts'
import { passingOnTo } from '../window-calls/passing-on.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'

export function serveChannelsScreen(link: WindowLink, source: ChannelsScreenSource | undefined): void {
  link.handleWindowCalls(channelsScreenHandlers(source))
}

export function channelsScreenHandlers(source: ChannelsScreenSource | undefined): WindowHandlers {
  return handlersOf(
    CHANNELS_SCREEN_CHANNELS,
    passingOnTo(source)({
      read: ["read the Page's Channels", pageIdOf],
      disconnect: ['disconnect the Channel', pageIdOf, ofChannel],
    }),
  )
}
