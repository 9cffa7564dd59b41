import { fieldsOf, type ReadResult, unreadable } from '../../core/parsed.ts'
import { t } from '../../core/words.ts'
import { type Refusal, readRefusal } from '../../posts/post-refusal.ts'
import type { PostState } from '../../posts/post-states.ts'

const REMAKE_REFUSALS = ['not_remaking', 'maker_online', 'not_here'] as const
type RemakeRefusal = (typeof REMAKE_REFUSALS)[number]

const REFUSAL_TEXTS: Readonly<Record<RemakeRefusal, string>> = {
  not_remaking: 'This Post is not being made again any more. Look at it again.',
  maker_online:
    'Another computer makes this Post again now, so there is nothing to take over. Look at it again to see whose.',
  not_here:
    'This computer cannot make this Post: making is off here for its Page, or its video is on the other computer.',
}

/** A remake that was taken over or stopped. */
export type MovedRemake = { readonly id: string; readonly state: 'changes_requested' | 'needs_approval' }

export function readRemakeRefused(body: unknown): Refusal<RemakeRefusal> | null {
  return readRefusal(body, REMAKE_REFUSALS)
}

export function remakeRefusalText(refusal: RemakeRefusal, state: PostState | null): string {
  return refusal === 'not_remaking' && state === 'needs_approval'
    ? t('This Post was remade already. It needs approval again.')
    : t(REFUSAL_TEXTS[refusal])
}

export function readMovedRemake<State extends MovedRemake['state']>(
  body: unknown,
  postId: string,
  expected: State,
): ReadResult<{ readonly id: string; readonly state: State }> {
  const { id, state } = fieldsOf(body)
  return id === postId && state === expected
    ? { ok: true, value: { id: postId, state: expected } }
    : unreadable(t('The online service answered with another Post than the one asked for.'))
}
