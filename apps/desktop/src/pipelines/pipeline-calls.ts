import { fieldsOf, isText } from '@vellora/records/core/parsed.ts'
import { sentence, type Wording } from '@vellora/records/core/sentence.ts'
import { PIPELINE_GONE, type Refusal, type Refusals, type SharedWords } from '../session/online-calls.ts'

export const MEMBERS_SEE = 'Only a Member of the Page can see its Pipelines'
export const EDITORS_CHANGE = 'Only an Editor of the Page can change its Pipelines'

export const ABOUT_PIPELINES: SharedWords = { refusals: { '404 not_found': PIPELINE_GONE } }

const PAGE_FULL =
  "This Page has no room for another Pipeline. Delete one that you don't need, then try again."

export const PAGE_FULL_REFUSALS: Refusals = { '409 too_many': PAGE_FULL, '413 too_large': tooLong(PAGE_FULL) }

/** For a Recipe that is too long by itself, or together with the others that the person saved on the Page. */
export function tooLong(alone: Wording): Refusal {
  return body => {
    const { pipeline } = fieldsOf(body)
    return isText(pipeline)
      ? sentence(
          'The Recipes that you saved on this Page are too long together, {pipeline} most of all. Shorten that one, or delete the Pipeline, then try again.',
          { pipeline },
        )
      : alone
  }
}

/** For a body that the online service turned down, and whose problems it lists. */
export function byFirstProblem(wording: (problem: unknown) => Wording): Refusal {
  return body => {
    const { problems } = fieldsOf(body)
    return Array.isArray(problems) ? wording(problems[0]) : undefined
  }
}
