/*
 * Reads the online service's answer to a fix that was started on a Post, and words the refusals.
 * `readStartedFix` is bound to the id of the Post that was asked about, and each field it needs
 * brings its own problem text. It takes Version 1, unlike the reader of a started Redo, which
 * wants a later one. A refusal goes through `readFixRefused`, which also keeps the marks of a test
 * Post that `fixRefusalText` needs for its wording.
 */
import { isWholePositive } from '../../core/parsed.ts'
import { by, needs, type Read, resultReaderFor } from '../../core/shape.ts'
import { t } from '../../core/words.ts'
import { readNamedUser } from '../../people/named-user.ts'
import type { PipelineFormat } from '../../posts/pipeline-format.ts'
import { type Refusal, readTrialRefusal, type TrialMark } from '../../posts/post-refusal.ts'
import type { PostState } from '../../posts/post-states.ts'
import { answeredPost, answeredTime, remakeState } from './answered-post.ts'
import { SEND_BACK_REFUSALS } from './approval-rules.ts'
import { notSentBackText } from './sent-back-words.ts'

/**
 * The refusals shared with other ways of sending a Post back come first, then those that belong to
 * a fix.
 */
const FIX_REFUSALS = [...SEND_BACK_REFUSALS, 'no_fix', 'no_maker', 'not_maker'] as const
export type FixRefusal = (typeof FIX_REFUSALS)[number]

/**
 * Used for 'nothing_made' and also for 'not_waiting' when the state shows that the Post is not
 * made yet, so both read the same.
 */
const NOT_MADE = "This Post isn't made yet, so there is nothing to fix."

/** A Post that is sent back for the fix that Vellora has ready. */
export const readStartedFix = resultReaderFor(
  (postId: string) => ({
    id: answeredPost(postId),
    state: remakeState,
    version: needs(isWholePositive, () => t("The answer does not say which Version's fix it is.")),
    startedAt: answeredTime,
    startedBy: needs(by(readNamedUser), () => t('The answer does not say who started the fix.')),
  }),
  () => t("The online service's answer is not a fix."),
)
/** @kept The service's answer to a fix that began. */
export type StartedFix = Read<typeof readStartedFix>

export function readFixRefused(body: unknown): (Refusal<FixRefusal> & TrialMark) | null {
  return readTrialRefusal(body, FIX_REFUSALS)
}

export function fixRefusalText(
  refusal: FixRefusal,
  state: PostState | null,
  trial = false,
  format?: PipelineFormat,
): string {
  // There is no default, so a refusal added to the list without a case here leaves a path without
  // a string and fails type checking.
  switch (refusal) {
    // The state picks the sentence here. The three texts are the ones that differ for a fix;
    // `notSentBackText` supplies the others, such as the one for a Post that was sent back
    // already.
    case 'not_waiting':
      return notSentBackText(
        state,
        {
          approved: "This Post was approved, so it can't be sent back for a fix.",
          failed: 'This Post Failed, so its fix can no longer be made.',
          notMade: NOT_MADE,
        },
        trial,
        format,
      )
    case 'nothing_made':
      return t(NOT_MADE)
    case 'version_changed':
      return t('A newer Version of this Post was made while you were looking. Look at it before you fix it.')
    case 'no_fix':
      return t('This Post has no fix waiting any more. Look at it again.')
    case 'no_maker':
      // The way out differs: a test Post leads to turning on the Pipeline, any other Post can
      // still be posted.
      return trial
        ? t(
            "This Post's Maker is not on this Page any more, so nobody can fix it. You can still turn the Pipeline on from its Overview.",
          )
        : t(
            "This Post's Maker is not on this Page any more, so nobody can fix it. You can still post it anyway.",
          )
    case 'not_maker':
      return t("Only this Post's Maker can fix it, on their computer.")
  }
}
