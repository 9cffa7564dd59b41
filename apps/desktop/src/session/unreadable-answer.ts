import { isRecord, type ReadResult } from '@vellora/records/core/parsed.ts'
import { asSentence, sentence, type Wording } from '@vellora/records/core/sentence.ts'
import { LibraryCacheError } from './library-cache-error.ts'
import type { OnlineAnswered } from './online-service.ts'

/** How the sentences name an answer: "something that is not {is}", and "sent {sent} this version cannot read". */
export type AnswerNames = { readonly is: Wording; readonly sent: Wording }

/** The value that a reader found in an answer; throws `unreadableAnswer` otherwise. */
export function readValue<Value>(
  { body }: OnlineAnswered,
  read: ReadResult<Value>,
  names: AnswerNames | Wording,
): Value {
  if (read.ok) return read.value
  throw unreadableAnswer(body, read.problems[0] ?? '', names)
}

/** A body that is no record probably came from something in between, so only that one is worth another try. */
export function unreadableAnswer(
  body: unknown,
  problem: string,
  names: AnswerNames | Wording,
): LibraryCacheError {
  const { is, sent } = typeof names === 'object' && 'is' in names ? names : { is: names, sent: names }
  return isRecord(body)
    ? new LibraryCacheError(
        sentence(
          'The online service sent {sent} this version of Vellora cannot read ({problem}). Update Vellora; if it is up to date, the online service is at fault.',
          { sent: asSentence(sent), problem: asSentence(problem) },
        ),
        false,
      )
    : new LibraryCacheError(
        sentence('The online service sent something that is not {name}: {problem}', {
          name: asSentence(is),
          problem: asSentence(problem),
        }),
        true,
      )
}
