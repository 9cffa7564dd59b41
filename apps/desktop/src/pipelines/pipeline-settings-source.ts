import { fieldsOf, isString, isText } from '@vellora/records/core/parsed.ts'
import { asSentence, sentence, sentenceBy, sentences, type Wording } from '@vellora/records/core/sentence.ts'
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
import { onlineAsker, type SourceDependencies } from '../session/online-asker.ts'
import type { OnlineAnswered } from '../session/online-service.ts'
import { readValue } from '../session/unreadable-answer.ts'
import {
  askOrThrow,
  askPipeline,
  EDITORS_CHANGE,
  MEMBERS_SEE,
  problemsOf,
  requireStatus,
} from './pipeline-calls.ts'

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

/** A Pipeline's Autonomy, Credit caps, Fixes, AI and Format. */
export function onlinePipelineSettings(dependencies: SourceDependencies): PipelineSettingsSource {
  const ask = onlineAsker(dependencies)
  const pathOf = (pageId: string, pipelineId: string) => `/pages/${pageId}/pipelines/${pipelineId}/settings`
  return {
    async read(pageId, pipelineId) {
      const answer = await askOrThrow(ask, {
        method: 'GET',
        path: pathOf(pageId, pipelineId),
        what: "read the Pipeline's settings",
        forbidden: MEMBERS_SEE,
      })
      return readValue(answer, readPipelineSettings(answer.body, pageId, pipelineId), NAMES)
    },

    async change(pageId, pipelineId, change) {
      const call = {
        method: 'POST',
        path: pathOf(pageId, pipelineId),
        json: change,
        what: "change the Pipeline's settings",
        forbidden: EDITORS_CHANGE,
      }
      const answer = await askPipeline(ask, call)
      const sentence = refusalSentence(answer)
      if (sentence !== undefined) throw new LibraryCacheError(sentence, false)
      const refused = answer.status === 409 && readSwitchRefused(answer.body)
      if (refused) throw new AutonomySwitchRefused(refused)
      requireStatus(answer, call)
      return readValue(answer, readPipelineSettings(answer.body, pageId, pipelineId), NAMES)
    },
  }
}

function refusalSentence(answer: OnlineAnswered): Wording | undefined {
  const problems = problemsOf(answer)
  if (problems) {
    const first = isString(problems[0]) ? problems[0] : 'it did not say why'
    return sentence('The online service would not take the change: {first}', { first: asSentence(first) })
  }
  if (answer.status !== 409) return undefined
  const { error, text } = fieldsOf(answer.body)
  switch (error) {
    case 'channels_not_allowed':
      return isString(text) ? sentences(text, "Take them off the Pipeline's Channels first.") : undefined
    case 'format_fixed':
      return isString(text) ? text : undefined
    case 'clips_not_manual':
      return isText(text) ? text : CLIPS_NOT_MANUAL_LINE
    case 'clips_reel_only':
      return isText(text) ? text : CLIPS_REEL_ONLY_LINE
    default:
      return undefined
  }
}
