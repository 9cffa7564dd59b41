/*
 * Makes the requests that set an end date, restart, pause, resume, take live or delete a Pipeline.
 * Two factories build the methods, one for changes that carry an end date and one for those that
 * carry nothing. Both go through a shared `ask`, as deletion does, which sends the request and
 * picks out a rule that stands against it. A broken rule comes back as a refusal with its text,
 * and otherwise the new state is read from the answer.
 */
import { fieldsOf, isOneOf } from '@vellora/records/core/parsed.ts'
import {
  END_DATE_RULES,
  type EndDateRule,
  endDateProblemText,
  readEndDateChanged,
} from '@vellora/records/pipelines/end-date.ts'
import type { Changed, Deleted, Refused } from '@vellora/records/pipelines/pipeline-answers.ts'
import { STATE_RULES, type StateRule, stateProblemText } from '@vellora/records/pipelines/pipeline-state.ts'
import type { OnlineCall, OnlineCalls } from '../session/online-calls.ts'
import type { OnlineAnswered } from '../session/online-service.ts'
import { readValue } from '../session/unreadable-answer.ts'
import { EDITORS_CHANGE } from './pipeline-calls.ts'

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

export function stateCalls({ send }: OnlineCalls): StateCalls {
  /** Asks for a change that one of the rules may be against. */
  async function ask<Rule extends string>(call: OnlineCall, rules: readonly Rule[], refusing = [409]) {
    // Used twice: `reads` tells `send` which refused answers to hand back, and the same test then
    // names the rule. Sharing it keeps the two from disagreeing.
    const ruleIn = (answer: OnlineAnswered) => refusedRule(answer, rules, refusing)
    const reads = (answer: OnlineAnswered) => ruleIn(answer) !== undefined
    // The call is spread last, so one that brings its own `forbidden` or `reads` replaces the
    // defaults.
    const answer = await send({ forbidden: EDITORS_CHANGE, reads, ...call })
    return { answer, rule: ruleIn(answer) }
  }

  function endDateChange(route: string, { what }: Pick<OnlineCall, 'what'>) {
    return async (pageId: string, pipelineId: string, endsOn: string | null) => {
      const call = { method: 'POST', path: pathOf(pageId, pipelineId, route), json: { endsOn }, what }
      // End dates can be refused with a 400 as well as a 409, so both are named here in place of
      // the default of 409 alone.
      const { answer, rule } = await ask(call, END_DATE_RULES, [400, 409])
      if (rule) return { refused: rule, text: endDateProblemText(rule) }
      return { changed: readValue(answer, readEndDateChanged(answer.body), "the Pipeline's new end date") }
    }
  }

  // Sends no body, and a rule counts only with a 409. The answer is read with the same reader as
  // an end date change.
  function stateChange(route: string, { what }: Pick<OnlineCall, 'what'>) {
    return async (pageId: string, pipelineId: string) => {
      const call = { method: 'POST', path: pathOf(pageId, pipelineId, route), what }
      const { answer, rule } = await ask(call, STATE_RULES)
      if (rule) return stateRefusal(rule)
      return { changed: readValue(answer, readEndDateChanged(answer.body), "the Pipeline's new state") }
    }
  }

  return {
    setEndDate: endDateChange('/end-date', { what: 'change the end date' }),
    restart: endDateChange('/restart', { what: 'restart the Pipeline' }),
    pause: stateChange('/pause', { what: 'pause the Pipeline' }),
    resume: stateChange('/resume', { what: 'resume the Pipeline' }),
    goLive: stateChange('/go-live', { what: 'make the Pipeline live' }),

    async deletePipeline(pageId, pipelineId) {
      const path = pathOf(pageId, pipelineId)
      // A 204 has no body, so success is told by the absence of a rule and nothing is read.
      const call = { method: 'DELETE', path, what: 'delete the Pipeline', success: [204] }
      const { rule } = await ask(call, STATE_RULES)
      return rule ? stateRefusal(rule) : { deleted: true }
    },
  }
}

function pathOf(pageId: string, pipelineId: string, route = ''): string {
  return `/pages/${pageId}/pipelines/${pipelineId}${route}`
}

function stateRefusal(rule: StateRule): Refused<StateRule> {
  return {
    refused: rule,
    // Worded when it is read, in the language of who reads it.
    get text() {
      // As a getter it runs again at each reading. Spreading or copying the refusal would turn it
      // into a plain string in the language of that moment.
      return stateProblemText(rule)
    },
  }
}

/** The online service names a rule of its own beside the code "invalid". */
function refusedRule<Rule extends string>(
  { status, body }: OnlineAnswered,
  rules: readonly Rule[],
  refusing: readonly number[],
): Rule | undefined {
  const { error, rule } = fieldsOf(body)
  // With the error "invalid" the rule is in its own field, while "changed" is itself the rule. Any
  // other error gives undefined and so no rule.
  const code = error === 'invalid' ? rule : error === 'changed' ? error : undefined
  // Status and code must both fit: "changed" with a 409 is returned if the given rules include it,
  // but with a 400 it counts only where `refusing` lists 400, as for end dates.
  return refusing.includes(status) && isOneOf(rules, code) ? code : undefined
}
