import {
  checkPipelineChannelsSaveBody,
  pipelineChannelsSaveProblemText,
} from '@vellora/records/pipelines/pipeline-channels.ts'
import type { ChannelPickerSource } from '../../pipelines/channel-picker-source.ts'
import { CHANNEL_PICKER_CHANNELS } from '../../pipelines/window-calls.ts'
import { argumentBy, OF_PIPELINE, pageIdOf } from '../window-calls/arguments.ts'
import { handlersOf, type WindowHandlers } from '../window-calls/handlers-of.ts'
import { passingOnTo } from '../window-calls/passing-on.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'

const channelsSaveOf = argumentBy(checkPipelineChannelsSaveBody, pipelineChannelsSaveProblemText)

export function serveChannelPicker(link: WindowLink, source: ChannelPickerSource | undefined): void {
  link.handleWindowCalls(channelPickerHandlers(source))
}

export function channelPickerHandlers(source: ChannelPickerSource | undefined): WindowHandlers {
  return handlersOf(
    CHANNEL_PICKER_CHANNELS,
    passingOnTo(source)({
      pageChannels: ["read the Page's Channels", pageIdOf],
      save: ["save the Pipeline's Channels", ...OF_PIPELINE, channelsSaveOf],
    }),
  )
}
