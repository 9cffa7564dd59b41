import { fieldsOf, isOneOf } from '../core/parsed.ts'
import { isPipelineFormat, type PipelineFormat } from './pipeline-format.ts'
import { isPostState, type PostState } from './post-states.ts'

/** Why the online service refused something of a Post, and where the Post stands now. */
export type Refusal<Code extends string> = { readonly refusal: Code; readonly state: PostState | null }

/** Says of a refusal that it is about a Pipeline's test Post. */
export type TrialMark = { readonly trial?: true; readonly format?: PipelineFormat }

/** The refusal in an answer, when its code is one of those that the action knows. */
export function readRefusal<Code extends string>(
  body: unknown,
  codes: readonly Code[],
): Refusal<Code> | null {
  const { error, state } = fieldsOf(body)
  return isOneOf(codes, error) ? { refusal: error, state: isPostState(state) ? state : null } : null
}

/** Like `readRefusal`, for an action whose Post may be a test Post. */
export function readTrialRefusal<Code extends string>(
  body: unknown,
  codes: readonly Code[],
): (Refusal<Code> & TrialMark) | null {
  const refused = readRefusal(body, codes)
  return refused && { ...refused, ...readTrialMark(body) }
}

export function readTrialMark(body: unknown): TrialMark {
  const { trial, format } = fieldsOf(body)
  return trial === true ? { trial, ...(isPipelineFormat(format) && { format }) } : {}
}
