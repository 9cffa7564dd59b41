/*
 * Reads whether a Post was let go and words the reasons why it was not. `readLetGone` handles the
 * answer that it went through, and `readLetGoRefused` finds the code and state that
 * `letGoRefusalText` needs. Stopping an extra cost uses `readLetGone` too, so a change to what it
 * accepts reaches that path as well.
 */
import { fieldsOf, type ReadResult, unreadable } from '../../core/parsed.ts'
import { t } from '../../core/words.ts'
import { type Refusal, readRefusal } from '../../posts/post-refusal.ts'
import { BEING_MADE_STATES, type PostState } from '../../posts/post-states.ts'

/** The Posts of a Member that go back to Unclaimed when the Member goes. */
export const POSTS_LET_GO_ON_REMOVAL = BEING_MADE_STATES

const LET_GO_REFUSALS = ['not_maker', 'not_by_hand'] as const
export type LetGoRefusal = (typeof LET_GO_REFUSALS)[number]

export function letGoRefusalText(refusal: LetGoRefusal, state: PostState | null): string {
  if (refusal === 'not_maker') {
    return t("Only this Post's Maker can let it go: it is their Post, and they are the one making it.")
  }
  // Only 'not_by_hand' is left here. 'unclaimed' means that the Post was let go before; a null
  // state gets the general text.
  return state === 'unclaimed'
    ? t('This Post was let go already. Look at it again.')
    : t('This Post is not being made by hand any more, so there is nothing to let go. Look at it again.')
}

export function readLetGoRefused(body: unknown): Refusal<LetGoRefusal> | null {
  return readRefusal(body, LET_GO_REFUSALS)
}

export function readLetGone(
  body: unknown,
  postId: string,
): ReadResult<{ readonly id: string; readonly state: 'unclaimed' }> {
  const { id, state } = fieldsOf(body)
  // Another Post's id, or a state other than 'unclaimed', is not taken as a success.
  return id === postId && state === 'unclaimed'
    ? { ok: true, value: { id: postId, state } }
    : unreadable(t('The online service did not say the Post was let go.'))
}
