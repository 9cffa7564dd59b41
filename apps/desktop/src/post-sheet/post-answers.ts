import { fieldsOf, isRecord } from '@vellora/records/core/parsed.ts'
import { asSentence, sentence, sentences, type Wording } from '@vellora/records/core/sentence.ts'
import { POST_GONE, type Refusals, type SharedWords } from '../session/online-calls.ts'
import { unreadableAnswer, unreadableAs } from '../session/unreadable-answer.ts'

export type OfPost = [pageId: string, postId: string]
/** `version` is the one that the person looked at. */
export type OfVersion = [pageId: string, postId: string, version: number]

export const MEMBERS_ONLY = 'Only a Member of the Page can see its Posts'

export const ABOUT_POSTS: SharedWords = { refusals: { '404 not_found': POST_GONE } }

/** Without a `thing`, no answer is worth another try. */
type PostAnswer = { readonly thing?: string; readonly sent: string; readonly closing: string }

/** For an answer that doesn't read, after which the person had better look at the Post. */
export function answerWith({ thing, sent, closing }: PostAnswer) {
  const form = 'The online service sent {sent} this version of Vellora cannot read ({problem}). {closing}'
  const whole = sentence(form, { sent: asSentence(sent), closing: asSentence(closing) })
  return (problem: string, body: unknown) =>
    thing === undefined || isRecord(body)
      ? unreadableAs(whole, false)(problem)
      : unreadableAnswer(body, problem, thing)
}

export function answerNamed(name: string, closing: string) {
  return answerWith({ thing: name, sent: name, closing })
}

export function postPath(pageId: string, postId: string, tail = ''): string {
  return `/pages/${pageId}/posts/${postId}${tail}`
}

/** A 409 in its own words, or else in the fallback's. */
export function conflict(sentence: (body: unknown) => Wording | undefined, fallback: string): Refusals {
  return { 409: body => sentence(body) ?? fallback }
}

/** For a press that is the Maker's alone, whose refusals also come as a 403. */
export function makersRefusals(sentence: (body: unknown) => Wording | undefined, fallback: string): Refusals {
  return { 403: sentence, ...conflict(sentence, fallback) }
}

/** A 400 that lists its problems as sentences. */
export function problemList(lead: string, fallback: string): Refusals {
  return {
    '400 invalid': body => {
      const { problems } = fieldsOf(body)
      if (!Array.isArray(problems)) return undefined
      const texts = problems.filter(problem => typeof problem === 'string')
      return texts.length > 0 ? sentences(lead, ...texts) : fallback
    },
  }
}
