import type { ChannelsScreenSource } from '../../page-settings/channels-screen-source.ts'
import { CHANNELS_SCREEN_CHANNELS } from '../../page-settings/window-calls.ts'
import { ofChannel, pageIdOf } from '../window-calls/arguments.ts'
import { handlersOf, type WindowHandlers } from '../window-calls/handlers-of.ts'
import { answeringFrom } from '../window-calls/reading.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'

export function serveChannelsScreen(link: WindowLink, source: ChannelsScreenSource | undefined): void {
  link.handleWindowCalls(channelsScreenHandlers(source))
}

export function channelsScreenHandlers(source: ChannelsScreenSource | undefined): WindowHandlers {
  const online = answeringFrom(source)
  return handlersOf(CHANNELS_SCREEN_CHANNELS, {
    read: online("read the Page's Channels", (screen, page) => screen.read(pageIdOf(page))),
    disconnect: online('disconnect the Channel', (screen, page, channel) =>
      screen.disconnect(pageIdOf(page), ofChannel(channel)),
    ),
  })
}
