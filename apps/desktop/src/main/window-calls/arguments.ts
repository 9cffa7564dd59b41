// Checks of a request's arguments, for use inside `reading`: each returns the value or throws its refusal.
import type { CheckResult } from '@vellora/records/core/parsed.ts'
import { isRecordId } from '@vellora/records/core/record-id.ts'
import { sentenceBy, type Wording } from '@vellora/records/core/sentence.ts'
import { LibraryCacheError } from '../../session/library-cache-error.ts'

export const NOT_A_PAGE = "That is not a Page of Vellora's."
export const NOT_A_PIPELINE = "That is not a Pipeline of Vellora's."
export const NOT_A_POST = "That is not a Post of Vellora's."

export const pageIdOf = argument(isRecordId, NOT_A_PAGE)
export const pipelineIdOf = argument(isRecordId, NOT_A_PIPELINE)
export const postIdOf = argument(isRecordId, NOT_A_POST)
export const ofChannel = argument(isRecordId, "That is not a Channel of Vellora's.")
export const onOrOffOf = argument(value => typeof value === 'boolean', 'That is not on or off.')

/** Makes the check of one kind of argument from its type guard. */
export function argument<Value>(fits: (value: unknown) => value is Value, sentence: Wording) {
  return (value: unknown): Value => (fits(value) ? value : refuse(sentence))
}

/** The value that a checker or reader accepted. Refuses with the sentence, or with the first problem in words. */
export function checked<Value, Problem>(
  result: CheckResult<Value, Problem>,
  sentence: Wording | ((problem: Problem) => Wording),
): Value {
  if (result.ok) return result.value
  const [problem] = result.problems
  if (typeof sentence !== 'function') return refuse(sentence)
  if (problem === undefined) throw new Error('A check failed without naming a problem.')
  return refuse(sentenceBy(() => sentence(problem)))
}

/** Refuses a request that trying again cannot help. */
export function refuse(sentence: Wording): never {
  throw new LibraryCacheError(sentence, false)
}
