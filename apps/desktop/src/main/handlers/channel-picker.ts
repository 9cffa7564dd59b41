import {
  checkPipelineChannelsSaveBody,
  pipelineChannelsSaveProblemText,
} from '@vellora/records/pipelines/pipeline-channels.ts'
import type { ChannelPickerSource } from '../../pipelines/channel-picker-source.ts'
import { CHANNEL_PICKER_CHANNELS } from '../../pipelines/window-calls.ts'
import { checked, pageIdOf, pipelineIdOf } from '../window-calls/arguments.ts'
import { handlersOf, type WindowHandlers } from '../window-calls/handlers-of.ts'
import { answeringFrom } from '../window-calls/reading.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'

export function serveChannelPicker(link: WindowLink, source: ChannelPickerSource | undefined): void {
  link.handleWindowCalls(channelPickerHandlers(source))
}

export function channelPickerHandlers(source: ChannelPickerSource | undefined): WindowHandlers {
  const online = answeringFrom(source)
  return handlersOf(CHANNEL_PICKER_CHANNELS, {
    pageChannels: online("read the Page's Channels", (picker, page) => picker.pageChannels(pageIdOf(page))),
    save: online("save the Pipeline's Channels", (picker, page, pipeline, edit) =>
      picker.save(
        pageIdOf(page),
        pipelineIdOf(pipeline),
        checked(checkPipelineChannelsSaveBody(edit), pipelineChannelsSaveProblemText),
      ),
    ),
  })
}
