import { readWizardChannels, type WizardChannel } from '@vellora/records/channels/wizard-channels.ts'
import { fieldsOf, isString } from '@vellora/records/core/parsed.ts'
import type { Refused } from '@vellora/records/pipelines/pipeline-answers.ts'
import {
  type PipelineChannelsRefusal,
  type PipelineChannelsSave,
  pipelineChannelsRefusalText,
  readSavedPipelineChannels,
} from '@vellora/records/pipelines/pipeline-channels.ts'
import type { SourceDependencies } from '../session/online-asker.ts'
import { codeIn, onlineCalls, PAGE_GONE_REFUSALS, withCodes } from '../session/online-calls.ts'
import { readValue } from '../session/unreadable-answer.ts'
import { ABOUT_PIPELINES, EDITORS_CHANGE } from './pipeline-calls.ts'

const REFUSALS: readonly PipelineChannelsRefusal[] = ['stale', 'unchanged', 'channels_not_allowed']

const NOT_TAKEN =
  'The online service would not take the Channels. Update Vellora; if it is up to date, the online service is at fault.'

/** Which of its Page's Channels a Pipeline posts to. */
export type ChannelPickerSource = {
  readonly pageChannels: (pageId: string) => Promise<readonly WizardChannel[]>
  readonly save: (
    pageId: string,
    pipelineId: string,
    save: PipelineChannelsSave,
  ) => Promise<
    { readonly saved: Pick<PipelineChannelsSave, 'channelIds'> } | Refused<PipelineChannelsRefusal>
  >
}

export function onlineChannelPicker(deps: SourceDependencies): ChannelPickerSource {
  const online = onlineCalls(deps, ABOUT_PIPELINES)
  return {
    pageChannels: pageId =>
      online.read(
        {
          method: 'GET',
          path: `/pages/${pageId}/channels`,
          what: "read the Page's Channels",
          forbidden: 'Only a Member of the Page can see its Channels',
          refusals: PAGE_GONE_REFUSALS,
        },
        body => readWizardChannels(body, pageId),
        "the Page's Channels",
      ),

    async save(pageId, pipelineId, { basedOn, channelIds }) {
      const answer = await online.send({
        method: 'POST',
        path: `/pages/${pageId}/pipelines/${pipelineId}/channels`,
        json: { basedOn, channelIds },
        what: "save the Pipeline's Channels",
        forbidden: EDITORS_CHANGE,
        reads: withCodes(409, REFUSALS),
        refusals: { '400 invalid': NOT_TAKEN },
      })
      const refused = codeIn(answer, REFUSALS)
      if (refused) {
        const { text } = fieldsOf(answer.body)
        return {
          refused,
          text:
            refused === 'channels_not_allowed' && isString(text)
              ? text
              : pipelineChannelsRefusalText(refused),
        }
      }
      return { saved: readValue(answer, readSavedPipelineChannels(answer.body), "the Pipeline's Channels") }
    },
  }
}
