import { fieldsOf, isOneOf, type ReadResult } from '@vellora/records/core/parsed.ts'
import { asSentence, sentence, sentenceBy, type Wording } from '@vellora/records/core/sentence.ts'
import { onlineAnswered } from './failure-sentences.ts'
import { LibraryCacheError } from './library-cache-error.ts'
import { type OnlineAsk, onlineAsker, type SourceDependencies } from './online-asker.ts'
import type { OnlineAnswered } from './online-service.ts'
import { readValue, type Unreadable, type UnreadableError } from './unreadable-answer.ts'

/** An answer by its status, or by its status and the `error` code of its body: 404, "409 used". */
export type AnswerCode = number | `${number} ${string}`

/**
 * What a refusal means for a person: a whole sentence, for one that trying again cannot help, or the error itself.
 * `undefined` leaves it to the next entry, and at last to the usual sentence.
 */
export type Refusal = Wording | ((body: unknown, answer: OnlineAnswered) => Refused)
type Refused = Wording | LibraryCacheError | undefined

/** An entry with a code goes before one for the whole status. */
export type Refusals = Readonly<Record<AnswerCode, Refusal>>

export type OnlineCall = Omit<OnlineAsk, 'answersForbidden' | 'readsForbidden' | 'readsTooMany'> & {
  /** The statuses that mean it worked; 200 unless given. */
  readonly success?: readonly number[]
  /** The refusals that come back as answers, because the caller makes something of them. */
  readonly reads?: readonly AnswerCode[] | ((answer: OnlineAnswered) => boolean)
  readonly refusals?: Refusals
  /** For a refusal that `refusals` doesn't word. */
  readonly otherwise?: Refusal
}

/** What the calls about one subject have in common; a call's own go first. */
export type SharedWords = Pick<OnlineCall, 'forbidden' | 'refusals'>

/** How every source asks the online service. A failure is thrown as a `LibraryCacheError`, in words for a person. */
export type OnlineCalls = {
  /** Returns a success, or a refusal that the call reads. */
  readonly send: (call: OnlineCall) => Promise<OnlineAnswered>
  /** Sends, then reads the body. */
  readonly read: <Value>(
    call: OnlineCall,
    reader: (body: unknown) => ReadResult<Value>,
    unreadable: Unreadable,
  ) => Promise<Value>
  /** As `read`, with a reader that returns `undefined` or `null` for what it turns down. */
  readonly parse: <Value>(
    call: OnlineCall,
    reader: (body: unknown) => Value | null | undefined,
    unreadable: Wording | UnreadableError,
  ) => Promise<Value>
}

export const PAGE_GONE = 'That Page is not there any more.'
export const PIPELINE_GONE = 'That Pipeline is not there any more.'
export const POST_GONE = 'That Post is not there any more.'

export const PAGE_GONE_REFUSALS: Refusals = { '404 not_found': PAGE_GONE }

export function onlineCalls(dependencies: SourceDependencies, shared: SharedWords = {}): OnlineCalls {
  const ask = onlineAsker(dependencies)

  async function send(call: OnlineCall) {
    const { success = [200], reads = [], refusals, otherwise, ...asked } = call
    const listed = typeof reads === 'function' ? [] : reads
    const worded = (answer: OnlineAnswered) =>
      refusalOf(answer, [...entriesFor(answer, refusals), ...entriesFor(answer, shared.refusals)])
    const answer = await ask({
      ...shared,
      ...asked,
      answersForbidden: listed.includes(403),
      readsForbidden: (_, forbidden) => worded(forbidden)?.wording,
      readsTooMany: listed.includes(429) || refusals?.[429] !== undefined,
    })
    const isRead =
      typeof reads === 'function' ? reads(answer) : codesOf(answer).some(code => listed.includes(code))
    if (isRead || success.includes(answer.status)) return answer
    throw worded(answer) ?? refusalOf(answer, [otherwise]) ?? onlineAnswered(answer.status, call.what)
  }

  return {
    send,
    async read(call, reader, unreadable) {
      const answer = await send(call)
      return readValue(answer, reader(answer.body), unreadable)
    },
    async parse(call, reader, unreadable) {
      const { body } = await send(call)
      const value = reader(body)
      if (value !== undefined && value !== null) return value
      if (typeof unreadable === 'function') throw unreadable('', body)
      const form = 'The online service sent something that is not {name}.'
      throw new LibraryCacheError(sentence(form, { name: asSentence(unreadable) }), true)
    },
  }
}

/** The sentence for the refusal that `read` finds in a body, if it finds one. */
export function refusalSentence<Refused>(
  read: (body: unknown) => Refused | null | undefined,
  text: (refused: Refused) => string,
) {
  return (body: unknown): Wording | undefined => {
    const refused = read(body)
    return refused ? text(refused) : undefined
  }
}

/** The answers of one status with these codes, for `reads`. */
export function withCodes<Code extends string>(status: number, codes: readonly Code[]) {
  return codes.map(code => `${status} ${code}` as const)
}

/** Which of these codes a refusal has. */
export function codeIn<Code extends string>(
  { status, body }: OnlineAnswered,
  codes: readonly Code[],
): Code | undefined {
  const { error } = fieldsOf(body)
  return status >= 400 && isOneOf(codes, error) ? error : undefined
}

function codesOf({ status, body }: OnlineAnswered): readonly AnswerCode[] {
  return [`${status} ${String(fieldsOf(body).error)}`, status]
}

function entriesFor(answer: OnlineAnswered, refusals: Refusals | undefined) {
  return codesOf(answer).map(code => refusals?.[code])
}

function refusalOf(
  answer: OnlineAnswered,
  entries: readonly (Refusal | undefined)[],
): LibraryCacheError | undefined {
  for (const entry of entries) {
    const refused = typeof entry === 'function' ? sentenceBy(() => entry(answer.body, answer)) : entry
    if (refused instanceof LibraryCacheError) return refused
    if (refused !== undefined) return new LibraryCacheError(refused, false)
  }
  return undefined
}
