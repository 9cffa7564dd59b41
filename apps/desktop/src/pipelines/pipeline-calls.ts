import { fieldsOf } from '@vellora/records/core/parsed.ts'
import type { Wording } from '@vellora/records/core/sentence.ts'
import { PIPELINE_GONE, type Refusal, type SharedWords } from '../session/online-calls.ts'

export const MEMBERS_SEE = 'Only a Member of the Page can see its Pipelines'
export const EDITORS_CHANGE = 'Only an Editor of the Page can change its Pipelines'

export const ABOUT_PIPELINES: SharedWords = { refusals: { '404 not_found': PIPELINE_GONE } }

/** For a body that the online service turned down, and whose problems it lists. */
export function byFirstProblem(wording: (problem: unknown) => Wording): Refusal {
  return body => {
    const { problems } = fieldsOf(body)
    return Array.isArray(problems) ? wording(problems[0]) : undefined
  }
}
