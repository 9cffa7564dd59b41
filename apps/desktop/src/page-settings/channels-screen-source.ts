import {
  type PageChannels,
  readChannelsOfPage,
  readPausedPipelines,
} from '@vellora/records/channels/channels-screen.ts'
import type { SourceDependencies } from '../session/online-asker.ts'
import { onlineCalls, PAGE_GONE } from '../session/online-calls.ts'

export type ChannelsScreenSource = {
  readonly read: (pageId: string) => Promise<PageChannels>
  /** Returns the names of the Pipelines that paused with the Channel. */
  readonly disconnect: (pageId: string, channelId: string) => Promise<readonly string[]>
}

const CHANNEL_GONE =
  "That Channel is not there any more. The screen shows the Page's Channels as they are now."

export function onlineChannelsScreen(deps: SourceDependencies): ChannelsScreenSource {
  const online = onlineCalls(deps, { refusals: { 404: PAGE_GONE } })
  return {
    read: pageId =>
      online.read(
        {
          method: 'GET',
          path: `/pages/${pageId}/channels-screen`,
          what: "read the Page's Channels",
          forbidden: 'Only a Member of the Page can see its Channels',
        },
        body => readChannelsOfPage(body, pageId),
        { is: "the Page's Channels", sent: "the Page's Channels in a way" },
      ),
    async disconnect(pageId, channelId) {
      const { body } = await online.send({
        method: 'POST',
        path: `/pages/${pageId}/channels/${channelId}/disconnect`,
        what: 'disconnect the Channel',
        forbidden: 'Only a Manager can disconnect a Channel',
        refusals: { '404 no_such_channel': CHANNEL_GONE },
      })
      return readPausedPipelines(body)
    },
  }
}
