import { fieldsOf, isOneOf } from '@vellora/records/core/parsed.ts'
import {
  END_DATE_RULES,
  type EndDateChange,
  type EndDateRule,
  endDateProblemText,
  readEndDateChanged,
} from '@vellora/records/pipelines/end-date.ts'
import type { Changed, Deleted, Refused } from '@vellora/records/pipelines/pipeline-answers.ts'
import { STATE_RULES, type StateRule, stateProblemText } from '@vellora/records/pipelines/pipeline-state.ts'
import type { OnlineAsker } from '../session/online-asker.ts'
import type { OnlineAnswered } from '../session/online-service.ts'
import { readValue } from '../session/unreadable-answer.ts'
import { askPipeline, EDITORS_CHANGE, type PipelineCall, requireStatus } from './pipeline-calls.ts'

/** What moves a Pipeline from one state to another. */
export type StateCalls = {
  readonly setEndDate: (
    pageId: string,
    pipelineId: string,
    endsOn: string | null,
  ) => Promise<Changed<EndDateRule>>
  readonly restart: (pageId: string, pipelineId: string, endsOn: string) => Promise<Changed<EndDateRule>>
  readonly pause: (pageId: string, pipelineId: string) => Promise<Changed<StateRule>>
  readonly resume: (pageId: string, pipelineId: string) => Promise<Changed<StateRule>>
  readonly goLive: (pageId: string, pipelineId: string) => Promise<Changed<StateRule>>
  readonly deletePipeline: (pageId: string, pipelineId: string) => Promise<Deleted>
}

export function stateCalls(ask: OnlineAsker): StateCalls {
  function endDateChange(route: string, { what }: Pick<PipelineCall, 'what'>) {
    return async (pageId: string, pipelineId: string, endsOn: string | null) => {
      const path = `/pages/${pageId}/pipelines/${pipelineId}/${route}`
      const call = { method: 'POST', path, json: { endsOn }, what, forbidden: EDITORS_CHANGE }
      const answer = await askPipeline(ask, call)
      const rule = refusedRule(answer, END_DATE_RULES, [400, 409])
      if (rule) return { refused: rule, text: endDateProblemText(rule) }
      requireStatus(answer, call)
      return { changed: readChange(answer, "the Pipeline's new end date") }
    }
  }

  function stateChange(route: string, { what }: Pick<PipelineCall, 'what'>) {
    return async (pageId: string, pipelineId: string) => {
      const path = `/pages/${pageId}/pipelines/${pipelineId}/${route}`
      const call = { method: 'POST', path, what, forbidden: EDITORS_CHANGE }
      const answer = await askPipeline(ask, call)
      const refused = stateRefusal(answer)
      if (refused) return refused
      requireStatus(answer, call)
      return { changed: readChange(answer, "the Pipeline's new state") }
    }
  }

  return {
    setEndDate: endDateChange('end-date', { what: 'change the end date' }),
    restart: endDateChange('restart', { what: 'restart the Pipeline' }),
    pause: stateChange('pause', { what: 'pause the Pipeline' }),
    resume: stateChange('resume', { what: 'resume the Pipeline' }),
    goLive: stateChange('go-live', { what: 'make the Pipeline live' }),

    async deletePipeline(pageId, pipelineId) {
      const call = {
        method: 'DELETE',
        path: `/pages/${pageId}/pipelines/${pipelineId}`,
        what: 'delete the Pipeline',
        forbidden: EDITORS_CHANGE,
      }
      const answer = await askPipeline(ask, call)
      const refused = stateRefusal(answer)
      if (refused) return refused
      requireStatus(answer, call, 204)
      return { deleted: true }
    },
  }
}

function stateRefusal(answer: OnlineAnswered): Refused<StateRule> | undefined {
  const rule = refusedRule(answer, STATE_RULES, [409])
  return (
    rule && {
      refused: rule,
      // Worded when it is read, in the language of who reads it.
      get text() {
        return stateProblemText(rule)
      },
    }
  )
}

/** The online service names a rule of its own beside the code "invalid". */
function refusedRule<Rule extends string>(
  answer: OnlineAnswered,
  rules: readonly Rule[],
  statuses: readonly number[],
): Rule | undefined {
  const { error } = fieldsOf(answer.body)
  const code = error === 'invalid' ? fieldsOf(answer.body).rule : error
  const isCode = error === 'invalid' || error === 'changed'
  return statuses.includes(answer.status) && isCode && isOneOf(rules, code) ? code : undefined
}

function readChange(answer: OnlineAnswered, what: string): EndDateChange {
  return readValue(answer, readEndDateChanged(answer.body), { is: what, sent: what })
}
