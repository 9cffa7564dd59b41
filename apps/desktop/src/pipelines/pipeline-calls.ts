import { fieldsOf } from '@vellora/records/core/parsed.ts'
import type { Wording } from '@vellora/records/core/sentence.ts'
import { PIPELINE_GONE, type Refusal, type Refusals, type SharedWords } from '../session/online-calls.ts'

export const MEMBERS_SEE = 'Only a Member of the Page can see its Pipelines'
export const EDITORS_CHANGE = 'Only an Editor of the Page can change its Pipelines'

export const ABOUT_PIPELINES: SharedWords = { refusals: { '404 not_found': PIPELINE_GONE } }

const PAGE_FULL =
  "This Page has no room for another Pipeline. Delete one that you don't need, then try again."

export const PAGE_FULL_REFUSALS: Refusals = { '409 too_many': PAGE_FULL, '413 too_large': PAGE_FULL }

/** For a body that the online service turned down, and whose problems it lists. */
export function byFirstProblem(wording: (problem: unknown) => Wording): Refusal {
  return body => {
    const { problems } = fieldsOf(body)
    return Array.isArray(problems) ? wording(problems[0]) : undefined
  }
}
