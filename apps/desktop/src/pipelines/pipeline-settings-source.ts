import { fieldsOf, isString } from '@vellora/records/core/parsed.ts'
import { asSentence, sentence, sentenceBy, sentences } from '@vellora/records/core/sentence.ts'
import {
  readSwitchRefused,
  type SwitchRefused,
  switchRefusedText,
} from '@vellora/records/making/manual/manual-switch.ts'
import { CLIPS_NOT_MANUAL_LINE, CLIPS_REEL_ONLY_LINE } from '@vellora/records/pipelines/new-pipeline.ts'
import {
  type PipelineSettings,
  type PipelineSettingsChange,
  readPipelineSettings,
} from '@vellora/records/pipelines/pipeline-settings.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'
import type { SourceDependencies } from '../session/online-asker.ts'
import { onlineCalls, type Refusals } from '../session/online-calls.ts'
import { ABOUT_PIPELINES, byFirstProblem, EDITORS_CHANGE, MEMBERS_SEE } from './pipeline-calls.ts'

const NAMES = { is: "the Pipeline's settings", sent: 'settings' }

export type PipelineSettingsSource = {
  readonly read: (pageId: string, pipelineId: string) => Promise<PipelineSettings>
  /** Answers all the settings as they are after the change. */
  readonly change: (
    pageId: string,
    pipelineId: string,
    change: PipelineSettingsChange,
  ) => Promise<PipelineSettings>
}

/** Posts that are being made keep the Pipeline from switching into or out of Manual. */
export class AutonomySwitchRefused extends LibraryCacheError {
  override name = 'AutonomySwitchRefused'
  readonly refused: SwitchRefused

  constructor(refused: SwitchRefused) {
    // One Post would be named by its time, which only the window can put on the Page's clock.
    const posts = refused.posts.length > 1 ? refused.posts : []
    const reader = { now: Date.now(), timeZone: 'UTC', viewer: null }
    super(
      sentenceBy(() => switchRefusedText({ ...refused, posts }, reader)),
      false,
    )
    this.refused = refused
  }
}

const CHANGE_REFUSALS: Refusals = {
  '400 invalid': byFirstProblem(problem => {
    const first = isString(problem) ? problem : 'it did not say why'
    return sentence('The online service would not take the change: {first}', { first: asSentence(first) })
  }),
  '409 channels_not_allowed': body => {
    const { text } = fieldsOf(body)
    return isString(text) ? sentences(text, "Take them off the Pipeline's Channels first.") : undefined
  },
  '409 format_fixed': ownText,
  '409 clips_not_manual': body => ownText(body) || CLIPS_NOT_MANUAL_LINE,
  '409 clips_reel_only': body => ownText(body) || CLIPS_REEL_ONLY_LINE,
  409: body => {
    const refused = readSwitchRefused(body)
    return refused ? new AutonomySwitchRefused(refused) : undefined
  },
}

/** A Pipeline's Autonomy, Credit caps, Fixes, AI and Format. */
export function onlinePipelineSettings(dependencies: SourceDependencies): PipelineSettingsSource {
  const online = onlineCalls(dependencies, ABOUT_PIPELINES)
  const pathOf = (pageId: string, pipelineId: string) => `/pages/${pageId}/pipelines/${pipelineId}/settings`
  return {
    read: (pageId, pipelineId) =>
      online.read(
        {
          method: 'GET',
          path: pathOf(pageId, pipelineId),
          what: "read the Pipeline's settings",
          forbidden: MEMBERS_SEE,
        },
        body => readPipelineSettings(body, pageId, pipelineId),
        NAMES,
      ),

    change: (pageId, pipelineId, change) =>
      online.read(
        {
          method: 'POST',
          path: pathOf(pageId, pipelineId),
          json: change,
          what: "change the Pipeline's settings",
          forbidden: EDITORS_CHANGE,
          refusals: CHANGE_REFUSALS,
        },
        body => readPipelineSettings(body, pageId, pipelineId),
        NAMES,
      ),
  }
}

function ownText(body: unknown): string | undefined {
  const { text } = fieldsOf(body)
  return isString(text) ? text : undefined
}
