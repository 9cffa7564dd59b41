import { fieldsOf } from '@vellora/records/core/parsed.ts'
import type { Wording } from '@vellora/records/core/sentence.ts'
import { onlineAnswered } from '../session/failure-sentences.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'
import type { OnlineAsk, OnlineAsker } from '../session/online-asker.ts'
import { PIPELINE_GONE } from '../session/online-calls.ts'
import type { OnlineAnswered } from '../session/online-service.ts'

export const MEMBERS_SEE = 'Only a Member of the Page can see its Pipelines'
export const EDITORS_CHANGE = 'Only an Editor of the Page can change its Pipelines'

/** An answer that the caller gets as a failure. */
export type PipelineRefusal = { readonly status: number; readonly error: string; readonly message: Wording }

export type PipelineCall = Pick<OnlineAsk, 'method' | 'path' | 'json' | 'what' | 'forbidden'> & {
  readonly refusals?: readonly PipelineRefusal[]
}

const NOT_FOUND: PipelineRefusal = {
  status: 404,
  error: 'not_found',
  message: PIPELINE_GONE,
}

/** Asks, and throws for a refusal. Any other answer comes back, whatever its status. */
export async function askPipeline(ask: OnlineAsker, call: PipelineCall): Promise<OnlineAnswered> {
  const { refusals = [], ...asked } = call
  const answer = await ask(asked)
  const refusal = [...refusals, NOT_FOUND].find(({ status, error }) => isRefused(answer, status, error))
  if (refusal) throw new LibraryCacheError(refusal.message, false)
  return answer
}

/** Asks, and throws for every answer whose status is not `success`. */
export async function askOrThrow(
  ask: OnlineAsker,
  call: PipelineCall,
  success = 200,
): Promise<OnlineAnswered> {
  const answer = await askPipeline(ask, call)
  requireStatus(answer, call, success)
  return answer
}

export function requireStatus({ status }: OnlineAnswered, { what }: PipelineCall, success = 200): void {
  if (status !== success) throw onlineAnswered(status, what)
}

export function isRefused(answer: OnlineAnswered, status: number, error: string): boolean {
  return answer.status === status && fieldsOf(answer.body).error === error
}

/** The problems of a body that the online service turned down; nothing when it lists none. */
export function problemsOf(answer: OnlineAnswered): readonly unknown[] | undefined {
  const { problems } = fieldsOf(answer.body)
  return isRefused(answer, 400, 'invalid') && Array.isArray(problems) ? problems : undefined
}
