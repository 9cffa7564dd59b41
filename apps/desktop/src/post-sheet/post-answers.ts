import { fieldsOf, isRecord, type ReadResult } from '@vellora/records/core/parsed.ts'
import { asSentence, sentence, sentenceBy, sentences, type Wording } from '@vellora/records/core/sentence.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'
import type { SourceDependencies } from '../session/online-asker.ts'
import { byErrorCode, checkStatus, type OnlineCall, onlineCalls, POST_GONE } from '../session/online-calls.ts'
import type { OnlineAnswered } from '../session/online-service.ts'
import { unreadableAnswer } from '../session/unreadable-answer.ts'

export const MEMBERS_ONLY = 'Only a Member of the Page can see its Posts'

export type PostCall = Omit<OnlineCall, 'method'> & {
  /** POST unless given. */
  readonly method?: OnlineCall['method']
  /** The sentence for a status that nothing else words. */
  readonly otherwise?: Wording
  /** Used in place of `what` in the usual sentence for such a status. */
  readonly statusWhat?: Wording
}

/** How an unreadable answer is named. Without `thing`, no unreadable answer is worth another try. */
export type Unreadable = { readonly thing?: string; readonly sent: string; readonly closing: string }

export type PostAnswers = ReturnType<typeof postAnswers>

/** Asks the online service one thing about a Post, and throws in words what did not work. */
export function postAnswers(deps: SourceDependencies) {
  const online = onlineCalls(deps)

  async function send({
    method = 'POST',
    otherwise,
    statusWhat,
    ...asked
  }: PostCall): Promise<OnlineAnswered> {
    const refusals: OnlineCall['refusals'] = { 404: byErrorCode({ not_found: POST_GONE }), ...asked.refusals }
    const call = { ...asked, method, refusals }
    const answer = await online.ask(call)
    if (otherwise === undefined || answer.status === 200)
      return checkStatus(answer, { ...call, what: statusWhat ?? call.what })
    const refusal = refusals[answer.status]
    const wording = typeof refusal === 'function' ? sentenceBy(() => refusal(answer.body)) : refusal
    throw new LibraryCacheError(wording ?? otherwise, false)
  }

  return {
    async read<Value>(
      call: PostCall,
      reader: (body: unknown) => ReadResult<Value>,
      { thing, sent, closing }: Unreadable,
    ): Promise<Value> {
      const { body } = await send(call)
      const read = reader(body)
      if (read.ok) return read.value
      const problem = asSentence(read.problems[0] ?? '')
      if (thing !== undefined && !isRecord(body)) throw unreadableAnswer(body, read.problems[0] ?? '', thing)
      const form = 'The online service sent {sent} this version of Vellora cannot read ({problem}). {closing}'
      const values = { sent: asSentence(sent), problem, closing: asSentence(closing) }
      throw new LibraryCacheError(sentence(form, values), false)
    },
    /** For a reader that names no problem; `unreadable` is the whole sentence. */
    async parse<Value>(
      call: PostCall,
      reader: (body: unknown) => Value | null | undefined,
      unreadable: string,
      retryable = false,
    ): Promise<Value> {
      const value = reader((await send(call)).body)
      if (value === null || value === undefined) throw new LibraryCacheError(unreadable, retryable)
      return value
    },
  }
}

export function postPath(pageId: string, postId: string, tail = ''): string {
  return `/pages/${pageId}/posts/${postId}${tail}`
}

export function answerNamed(name: string, closing: string): Unreadable {
  return { thing: name, sent: name, closing }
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

/** A 409 in its own words, or else in the fallback's. */
export function conflict(sentence: (body: unknown) => Wording | undefined, fallback: string) {
  return { 409: (body: unknown) => sentence(body) ?? fallback }
}

/** For a press that is the Maker's alone, whose refusals also come as a 403. */
export function makersRefusals(sentence: (body: unknown) => Wording | undefined, fallback: string) {
  return { refusals: conflict(sentence, fallback), readsForbidden: sentence }
}

/** A 400 that lists its problems as sentences. */
export function problemList(lead: string, fallback: string) {
  return {
    400: (body: unknown) => {
      const { error, problems } = fieldsOf(body)
      if (error !== 'invalid' || !Array.isArray(problems)) return undefined
      const texts = problems.filter(problem => typeof problem === 'string')
      return texts.length > 0 ? sentences(lead, ...texts) : fallback
    },
  }
}
