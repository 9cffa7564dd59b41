import { fieldsOf, typedText } from '@vellora/records/core/parsed.ts'
import {
  type PipelineRulesLook,
  type RulesLook,
  readPipelineRulesLook,
  rulesLookProblemText,
} from '@vellora/records/pipelines/pipeline-rules-look.ts'
import { LibraryCacheError } from '../library-cache/library-cache-error.ts'
import { onlineAsker, type SourceDependencies } from '../library-cache/online-asker.ts'
import {
  askDone,
  askPipeline,
  EDITORS_CHANGE,
  holdToStatus,
  MEMBERS_SEE,
  problemsOf,
  readValue,
} from './pipeline-calls.ts'

/** What the Posts of a Pipeline keep to, and how they look. */
export type RulesLookSource = {
  readonly read: (pageId: string, pipelineId: string) => Promise<PipelineRulesLook>
  readonly save: (pageId: string, pipelineId: string, settings: RulesLook) => Promise<PipelineRulesLook>
}

const NAMES = { is: 'the rules and look', sent: 'rules and a look' }

export function onlineRulesLook(dependencies: SourceDependencies): RulesLookSource {
  const ask = onlineAsker(dependencies)
  return {
    async read(pageId, pipelineId) {
      const path = pathOf(pageId, pipelineId)
      const call = { method: 'GET', path, what: 'read the rules and look', forbidden: MEMBERS_SEE }
      const answer = await askDone(ask, call)
      return readValue(answer, readPipelineRulesLook(answer.body, pageId, pipelineId), NAMES)
    },

    async save(pageId, pipelineId, settings) {
      const call = {
        method: 'POST',
        path: pathOf(pageId, pipelineId),
        json: settings,
        what: 'save the rules and look',
        forbidden: EDITORS_CHANGE,
      }
      const answer = await askPipeline(ask, call)
      const problems = problemsOf(answer)
      if (problems) throw notTaken(problems[0])
      holdToStatus(answer, call)
      return readValue(answer, readPipelineRulesLook(answer.body, pageId, pipelineId), NAMES)
    },
  }
}

function pathOf(pageId: string, pipelineId: string): string {
  return `/pages/${pageId}/pipelines/${pipelineId}/rules-look`
}

function notTaken(problem: unknown): LibraryCacheError {
  const { field, rule } = fieldsOf(problem)
  const why =
    problem === undefined
      ? 'it did not say why'
      : rulesLookProblemText({ field: typedText(field), rule: typedText(rule) })
  return new LibraryCacheError(`The online service would not take the rules and look: ${why}`, false)
}
