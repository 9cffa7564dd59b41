import { fieldsOf, type ReadResult } from '@vellora/records/core/parsed.ts'
import { asSentence, sentence, sentenceBy, type Wording } from '@vellora/records/core/sentence.ts'
import { onlineAnswered } from './failure-sentences.ts'
import { LibraryCacheError } from './library-cache-error.ts'
import { type OnlineAsk, type OnlineAsker, onlineAsker, type SourceDependencies } from './online-asker.ts'
import type { OnlineAnswered } from './online-service.ts'

/** A whole sentence, or one chosen from the answer's body; `undefined` leaves the status to its usual sentence. */
export type Refusal = Wording | ((body: unknown) => Wording | undefined)

export type OnlineCall = OnlineAsk & {
  /** The statuses that mean it worked; 200 unless given. */
  readonly success?: readonly number[]
  /** By status, the answers that trying again cannot help. A 403 is worded by `forbidden`. */
  readonly refusals?: Readonly<Record<number, Refusal>>
}

/** `expected` names what the body should be: "your Pages". */
export type OnlineCalls = {
  /** Returns the answer whatever its status, for a source that reads a refusal as a value. */
  readonly ask: OnlineAsker
  /** Throws unless the status is a success. */
  readonly send: (call: OnlineCall) => Promise<OnlineAnswered>
  /** Sends, then reads the body. A failure names the reader's first problem. */
  readonly read: <Value>(
    call: OnlineCall,
    reader: (body: unknown) => ReadResult<Value>,
    expected: Wording,
  ) => Promise<Value>
  /** Sends, then reads the body with a reader that returns `undefined` or `null` for what it turns down. */
  readonly parse: <Value>(
    call: OnlineCall,
    reader: (body: unknown) => Value | null | undefined,
    expected: Wording,
  ) => Promise<Value>
}

/** The steps of a source's operation: ask, check the status, read the body, throw in words. */
export function onlineCalls(dependencies: SourceDependencies): OnlineCalls {
  const ask = onlineAsker(dependencies)
  const send = async (call: OnlineCall) => checkStatus(await ask(call), call)
  return {
    ask,
    send,
    async read(call, reader, expected) {
      const form = 'The online service sent something that is not {name}: {problem}'
      return readable(reader((await send(call)).body), sentence(form, { name: asSentence(expected) }))
    },
    async parse(call, reader, expected) {
      const value = reader((await send(call)).body)
      if (value !== undefined && value !== null) return value
      const form = 'The online service sent something that is not {name}.'
      throw new LibraryCacheError(sentence(form, { name: asSentence(expected) }), true)
    },
  }
}

export const PAGE_GONE = 'That Page is not there any more.'
export const PIPELINE_GONE = 'That Pipeline is not there any more.'
export const POST_GONE = 'That Post is not there any more.'

/** Chooses a refusal's sentence by the body's `error` code; `otherwise` is for any other code. */
export function byErrorCode(sentences: Readonly<Record<string, Refusal>>, otherwise?: Wording): Refusal {
  return body => {
    const { error } = fieldsOf(body)
    const sentence =
      typeof error === 'string' && Object.hasOwn(sentences, error) ? sentences[error] : otherwise
    return typeof sentence === 'function' ? sentence(body) : sentence
  }
}

/** The `refusals` of a call whose path names only a Page. */
export const PAGE_GONE_REFUSALS = { 404: byErrorCode({ not_found: PAGE_GONE }) }

export function checkStatus(
  answer: OnlineAnswered,
  { what, success = [200], refusals }: OnlineCall,
): OnlineAnswered {
  if (success.includes(answer.status)) return answer
  const refusal = refusals?.[answer.status]
  const wording = typeof refusal === 'function' ? sentenceBy(() => refusal(answer.body)) : refusal
  throw wording === undefined ? onlineAnswered(answer.status, what) : new LibraryCacheError(wording, false)
}

/** `unreadable` has a place for the first `{problem}` that the reader found. */
export function readable<Value>(read: ReadResult<Value>, unreadable: Wording): Value {
  if (read.ok) return read.value
  const { form, values } = asSentence(unreadable)
  throw new LibraryCacheError(sentence(form, { ...values, problem: asSentence(`${read.problems[0]}`) }), true)
}
