import { englishText, type Wording } from '@vellora/records/core/sentence.ts'
import { translated } from '@vellora/records/making/failure-words.ts'
import { sentenceOf } from './error-message.ts'

/** An error for a person. Its message is English, for logs and the agent; the window says `wording` in its language. */
export class WordedError extends Error {
  readonly wording: Wording

  constructor(wording: Wording, options?: ErrorOptions) {
    super(englishText(wording), options)
    this.wording = wording
  }
}

/** What a person is told of a thrown value. */
export function wordingOf(thrown: unknown): Wording {
  return thrown instanceof WordedError ? thrown.wording : sentenceOf(thrown)
}

type FailedAnswer = { readonly ok: false; readonly message: string }

/**
 * The answer to whoever asked for what failed. Its message is said in the language in force when it is read: the
 * window's on its way there, English for the agent.
 */
export function failedAnswer(wording: Wording): FailedAnswer
export function failedAnswer<Facts extends object>(wording: Wording, facts: Facts): FailedAnswer & Facts
export function failedAnswer(wording: Wording, facts = {}): FailedAnswer {
  return {
    ...facts,
    ok: false,
    get message() {
      return translated(wording)
    },
  }
}
