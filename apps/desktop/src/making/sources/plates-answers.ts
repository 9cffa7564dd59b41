import { fieldsOf, isText } from '@vellora/records/core/parsed.ts'
import { onlineAnswered } from '../../session/failure-sentences.ts'
import { LibraryCacheError } from '../../session/library-cache-error.ts'
import type { AnsweredFile, OnlineAnswered } from '../../session/online-service.ts'

/** A failure that trying again does not mend, as a call for plates words it. */
export function notAccepted(sentence: string, answer: OnlineAnswered, what: string): LibraryCacheError {
  return new LibraryCacheError(sentence, false, { detail: detailOf(answer, what, ' (no code)') })
}

/** The failure of a status that a call for plates does not read. */
export function platesAnswered(answer: OnlineAnswered, what: string, retryable = false): LibraryCacheError {
  return onlineAnswered(answer.status, what, retryable, detailOf(answer, what, ''))
}

/** The file that the online service answered with. When it is not of the wanted type, `useless` is the failure. */
export function fileOfType(
  { file }: OnlineAnswered,
  wanted: string,
  what: string,
  useless: string,
): AnsweredFile {
  if (file?.type.toLowerCase().startsWith(wanted)) return file
  const detail = `the online service answered 200 with ${file?.type || 'no type'} when Vellora tried to ${what}`
  throw new LibraryCacheError(useless, true, { detail })
}

function detailOf({ status, body }: OnlineAnswered, what: string, noCode: string): string {
  const { error } = fieldsOf(body)
  const code = isText(error) ? ` (${error})` : noCode
  return `the online service answered ${status}${code} when Vellora tried to ${what}`
}
