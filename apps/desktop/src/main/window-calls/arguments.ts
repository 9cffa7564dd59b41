// Checks of a request's arguments, for use inside `reading`.
import type { CheckResult, ReadResult } from '@vellora/records/core/parsed.ts'
import { isRecordId } from '@vellora/records/core/record-id.ts'
import { asSentence, sentence, sentenceBy, sentences, type Wording } from '@vellora/records/core/sentence.ts'
import {
  isPipelineFormat,
  type PipelineFormat,
  testPostName,
} from '@vellora/records/posts/pipeline-format.ts'
import { LibraryCacheError } from '../../session/library-cache-error.ts'

/** Returns an argument's value, or throws its refusal. */
export type Check<Value> = (argument: unknown) => Value

export const NOT_A_PAGE = "That is not a Page of Vellora's."
export const NOT_A_PIPELINE = "That is not a Pipeline of Vellora's."
export const NOT_A_POST = "That is not a Post of Vellora's."

export const pageIdOf = argument(isRecordId, NOT_A_PAGE)
export const pipelineIdOf = argument(isRecordId, NOT_A_PIPELINE)
export const postIdOf = argument(isRecordId, NOT_A_POST)
export const ofChannel = argument(isRecordId, "That is not a Channel of Vellora's.")
export const onOrOffOf = argument(value => typeof value === 'boolean', 'That is not on or off.')

/** The checks of the arguments that name a Page and one of its Pipelines. */
export const OF_PIPELINE = [pageIdOf, pipelineIdOf] as const

/** The checks of the arguments that name a Pipeline's test Post. */
export const OF_TEST_POST = [...OF_PIPELINE, formatOf] as const

/** Words what a call does with the test Post that `OF_TEST_POST` names. */
export function onTestPost(form: string) {
  return (_page: unknown, _pipeline: unknown, format: unknown) =>
    sentence(form, { test: asSentence(testPostName(formatOf(format))) })
}

/** Makes the check of one kind of argument from its type guard. */
export function argument<Value>(fits: (value: unknown) => value is Value, sentence: Wording): Check<Value> {
  return value => (fits(value) ? value : refuse(sentence))
}

/** Like `argument`, from a reader that says what is wrong. */
export function argumentBy<Value, Problem>(
  read: (value: unknown) => CheckResult<Value, Problem>,
  sentence: Wording | ((problem: Problem) => Wording),
): Check<Value> {
  return value => checked(read(value), sentence)
}

/** Like `argumentBy`, but refuses with all that is wrong, behind a `lead`. */
export function argumentByAll<Value>(
  read: (value: unknown) => ReadResult<Value>,
  ...lead: readonly string[]
): Check<Value> {
  return value => {
    const result = read(value)
    return result.ok ? result.value : refuse(sentences(...lead, ...result.problems))
  }
}

/** The check of an argument that may be left out. */
export function optional<Value>(check: Check<Value>): Check<Value | undefined> {
  return value => (value === undefined ? undefined : check(value))
}

/** The check of an argument that may be null. */
export function orNull<Value>(check: Check<Value>): Check<Value | null> {
  return value => (value === null ? null : check(value))
}

/** Anything that is not a Format counts as none. */
function formatOf(value: unknown): PipelineFormat | undefined {
  return isPipelineFormat(value) ? value : undefined
}

/** The check of a switch that is off unless it is `true`. */
export function isTrue(value: unknown): boolean {
  return value === true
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
  return refuse(() => sentence(problem))
}

/** Refuses a request that trying again cannot help. */
export function refuse(sentence: Wording | (() => Wording)): never {
  throw new LibraryCacheError(typeof sentence === 'function' ? sentenceBy(sentence) : sentence, false)
}
