import { type PipelineSettings, readPipelineSettings } from '@vellora/records/pipelines/pipeline-settings.ts'
import { onlineAsker, type SourceDependencies } from '../session/online-asker.ts'
import { readValue } from '../session/unreadable-answer.ts'
import { askDone, MEMBERS_SEE } from './pipeline-calls.ts'

const NAMES = { is: "the Pipeline's settings", sent: 'settings' }

export type PipelineSettingsSource = {
  readonly read: (pageId: string, pipelineId: string) => Promise<PipelineSettings>
}

/** A Pipeline's Autonomy, Credit caps, Fixes, AI and Format. */
export function onlinePipelineSettings(dependencies: SourceDependencies): PipelineSettingsSource {
  const ask = onlineAsker(dependencies)
  return {
    async read(pageId, pipelineId) {
      const answer = await askDone(ask, {
        method: 'GET',
        path: `/pages/${pageId}/pipelines/${pipelineId}/settings`,
        what: "read the Pipeline's settings",
        forbidden: MEMBERS_SEE,
      })
      return readValue(answer, readPipelineSettings(answer.body, pageId, pipelineId), NAMES)
    },
  }
}
