/*
 * Reads and words the online service's answers to publishing a Failed Post again.
 * `readRetriedPublish` takes the answer when the retry began, and `readRetryPublishRefused` takes
 * the refusal along with the Channels whose login is dead. `retryPublishRefusalText` needs that
 * list for 'login_dead' and the Post's state for 'not_failed'; the other refusals have fixed
 * sentences.
 */
import { postStateInSentence } from '../../calendar/calendar.ts'
import { type ChannelRef, publishNowRefusalText, readChannelRefs } from '../../channels/channel-login.ts'
import { fieldsOf, isTextList, type ReadResult, unreadable } from '../../core/parsed.ts'
import { t } from '../../core/words.ts'
import { type Refusal, readRefusal } from '../../posts/post-refusal.ts'
import { isPostState, type PostState } from '../../posts/post-states.ts'

const RETRY_PUBLISH_REFUSALS = [
  'not_failed',
  'making_failure',
  'nothing_failed',
  'channel_not_failed',
  'login_dead',
] as const
export type RetryPublishRefusal = (typeof RETRY_PUBLISH_REFUSALS)[number]

export type RetryPublishRefused = Refusal<RetryPublishRefusal> & {
  /** The Channels whose login has to be mended first. */
  readonly stillDead?: readonly ChannelRef[]
}

/** A Failed Post that is published again. */
export type RetriedPublish = {
  readonly id: string
  readonly state: PostState
  /** The ids of the Channels that are tried again. */
  readonly channels: readonly string[]
}

export function retryPublishRefusalText(
  refusal: RetryPublishRefusal,
  state: PostState | null,
  stillDead: readonly ChannelRef[] = [],
): string {
  // Has no default, so a new code in the list needs a case here before the function type checks.
  switch (refusal) {
    case 'making_failure':
      return t(
        'This Post stopped in making and never reached its Channels, so there is nothing to publish again. Retry step makes it again.',
      )
    case 'nothing_failed':
      return t(
        'No Channel failed on this Post, so there is nothing to publish again. Look at the Post again.',
      )
    case 'channel_not_failed':
      return t(
        'That Channel did not fail, or it went out since you looked, so it is not published again. Look at the Post again.',
      )
    case 'login_dead':
      // The sentence comes from the Channel login code, which gets the dead Channels to work with.
      // An answer without any passes an empty list.
      return publishNowRefusalText('login_dead', stillDead)
    case 'not_failed':
      return notFailedText(state)
  }
}

export function readRetryPublishRefused(body: unknown): RetryPublishRefused | null {
  const refused = readRefusal(body, RETRY_PUBLISH_REFUSALS)
  // A missing or unreadable list counts as empty, so it does not cost the refusal itself.
  const stillDead = readChannelRefs(fieldsOf(body).stillDead) ?? []
  // Null stays null when the body is no known refusal. `stillDead` is added only when it has
  // entries, so a reader of the result finds either a filled list or no field.
  return refused && { ...refused, ...(stillDead.length > 0 && { stillDead }) }
}

/**
 * The checks run in order and the first one that fails gives the message, so a wrong id is
 * reported before a bad state or list.
 */
export function readRetriedPublish(body: unknown, postId: string): ReadResult<RetriedPublish> {
  const { id, state, channels } = fieldsOf(body)
  if (id !== postId) {
    return unreadable(t('The online service did not answer about the Post that was retried.'))
  }
  // Any state that the app knows is accepted, not just one that fits a retry, and it is handed on
  // as it came.
  if (!isPostState(state)) {
    return unreadable(t('The online service said the Post is in a state this app does not know.'))
  }
  if (!isTextList(channels)) {
    return unreadable(t('The online service did not say which Channels are tried again.'))
  }
  return { ok: true, value: { id: postId, state, channels } }
}

function notFailedText(state: PostState | null): string {
  // Published means that the failed Channels went out in the meantime, which deserves more than
  // "not Failed any more".
  if (state === 'published') {
    return t('This Post went out on every Channel since you looked, so there is nothing to publish again.')
  }
  // These two get the sentence without a state: null has none to name, and 'unclaimed' is kept out
  // of the wording below.
  if (state === null || state === 'unclaimed') return t('This Post is not Failed any more. Look at it again.')
  return t('This Post is not Failed any more. Look at it again: it is {postStateInSentence}.', {
    postStateInSentence: postStateInSentence(state),
  })
}
