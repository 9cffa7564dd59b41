import type { ReadResult } from '@vellora/records/core/parsed.ts'
import { asSentence, sentence, sentenceBy } from '@vellora/records/core/sentence.ts'
import type { SourceDependencies } from '../session/online-asker.ts'
import { onlineCalls } from '../session/online-calls.ts'
import type { AnswerNames } from '../session/unreadable-answer.ts'
import { ABOUT_PIPELINES, byFirstProblem, EDITORS_CHANGE, MEMBERS_SEE } from './pipeline-calls.ts'

/** Settings of a Pipeline that are read and saved as a whole. */
export type WholeSettingsSource<Settings, Kept> = {
  readonly read: (pageId: string, pipelineId: string) => Promise<Kept>
  /** `basedOn` is what the person saw stored. What others saved since is kept, and never replaced unseen. */
  readonly save: (pageId: string, pipelineId: string, settings: Settings, basedOn?: Settings) => Promise<Kept>
}

type WholeSettingsDeps<Settings, Kept> = {
  /** The last part of their address. */
  readonly path: string
  readonly names: AnswerNames
  /** What was asked, as a failure names it. */
  readonly reading: string
  readonly saving: string
  readonly read: (body: unknown, pageId: string, pipelineId: string) => ReadResult<Kept>
  readonly sent: (settings: Settings) => object
  /** Why the online service would not take them, from the first problem that it found. */
  readonly whyNot: (problem: unknown) => string
  /** Has a place for the `{problem}`. */
  readonly refusal: string
}

export function onlineWholeSettings<Settings, Kept>(
  dependencies: SourceDependencies,
  { path, names, reading, saving, read, sent, whyNot, refusal }: WholeSettingsDeps<Settings, Kept>,
): WholeSettingsSource<Settings, Kept> {
  const online = onlineCalls(dependencies, ABOUT_PIPELINES)
  const pathOf = (pageId: string, pipelineId: string) => `/pages/${pageId}/pipelines/${pipelineId}/${path}`
  return {
    read: (pageId, pipelineId) =>
      online.read(
        { method: 'GET', path: pathOf(pageId, pipelineId), what: reading, forbidden: MEMBERS_SEE },
        body => read(body, pageId, pipelineId),
        names,
      ),

    save: (pageId, pipelineId, settings, basedOn) =>
      online.read(
        {
          method: 'POST',
          path: pathOf(pageId, pipelineId),
          json: { ...sent(settings), ...(basedOn && { basedOn: sent(basedOn) }) },
          what: saving,
          forbidden: EDITORS_CHANGE,
          refusals: {
            '409 changed': 'Someone has just changed the same thing. Look at it, then save again.',
            '400 invalid': byFirstProblem(problem => {
              const why = problem === undefined ? 'it did not say why' : sentenceBy(() => whyNot(problem))
              return sentence(refusal, { problem: asSentence(why) })
            }),
          },
        },
        body => read(body, pageId, pipelineId),
        names,
      ),
  }
}
