/*
 * Reads and words the online service's answers in a Redo, where a Post is sent back with a note
 * and its Maker may have to OK the new Version. Sending back is answered by `readStartedRedo` or
 * `readRedoRefused`, and the OK by `readOkedRedo` or `readRedoMakerRefused`. The two steps have
 * separate refusal lists and texts, because a code such as 'version_changed' asks for something
 * else in each. The success readers are bound to the id of the Post that was asked about and give
 * a problem text for a field that does not fit.
 */
import { entryAccess } from '../../actions/action-list.ts'
import { isBoolean, isText, isWholePositive } from '../../core/parsed.ts'
import { by, needs, orNull, type Read, resultReaderFor } from '../../core/shape.ts'
import { t } from '../../core/words.ts'
import { REDO_NOTE_MAX_LENGTH } from '../../making/redo/redo-note.ts'
import { readNamedUser } from '../../people/named-user.ts'
import type { PipelineFormat } from '../../posts/pipeline-format.ts'
import { type Refusal, readTrialRefusal, type TrialMark } from '../../posts/post-refusal.ts'
import type { PostState } from '../../posts/post-states.ts'
import { answeredPost, answeredTime, remakeState } from './answered-post.ts'
import { SEND_BACK_REFUSALS } from './approval-rules.ts'
import { notSentBackText } from './sent-back-words.ts'

export const REDO_POST_ACCESS = entryAccess('redo_post')

/**
 * The refusals that any sending back can meet, plus a missing Maker. 'not_maker' is not among
 * them, but it is in the list for the OK.
 */
const REDO_REFUSALS = [...SEND_BACK_REFUSALS, 'no_maker'] as const
export type RedoRefusal = (typeof REDO_REFUSALS)[number]

const REDO_MAKER_REFUSALS = [
  'not_remaking',
  'version_changed',
  'no_redo',
  'no_maker',
  'not_maker',
  'not_waiting_for_ok',
] as const
export type RedoMakerRefusal = (typeof REDO_MAKER_REFUSALS)[number]

/**
 * Shared by 'nothing_made' and by 'not_waiting' on a Post that is not made yet.
 */
const NOT_MADE = "This Post isn't made yet, so there is nothing to redo."

/** Why the Maker's OK to a Redo is not taken; `not_remaking` depends on where the Post is now. */
const REDO_MAKER_TEXTS: Readonly<Record<Exclude<RedoMakerRefusal, 'not_remaking'>, string>> = {
  version_changed:
    'A newer Version of this Post was made while you were looking. Look at it before you OK it.',
  no_redo: 'Nobody asks for this Post to be made again any more. Look at it again.',
  no_maker: "This Post's Maker is not on this Page any more, so nobody can OK it.",
  not_maker: "Only this Post's Maker can OK it: it is made on their computer, with their credits.",
  not_waiting_for_ok: 'This Post waits for no OK any more. Look at it again.',
}

/**
 * Kept in one place because the answer to a started Redo and the answer to its OK both need it,
 * with the same problem text.
 */
const redoId = needs(isText, () => t('The answer has no id for the Redo.'))

/** A Post that is sent back with a note. */
export const readStartedRedo = resultReaderFor(
  (postId: string) => ({
    id: answeredPost(postId),
    state: remakeState,
    /** The Version that is being made. */
    version: needs(isLaterVersion, () => t('The answer does not say which Version is being made.')),
    redoId,
    note: needs(isText, () => t('The answer does not have the note.')),
    startedAt: answeredTime,
    startedBy: needs(by(readNamedUser), () => t('The answer does not say who sent the Post back.')),
    /** Whether the Maker has said OK. */
    ok: needs(isBoolean, () => t('The answer does not say whether the Maker has said OK.')),
    maker: needs(orNull(by(readNamedUser)), () => t('The answer does not say who makes the new Version.')),
  }),
  () => t("The online service's answer is not a Redo."),
)
export type StartedRedo = Read<typeof readStartedRedo>

/**
 * Takes any Version from 1 up, while `readStartedRedo` wants 2 or later.
 */
export const readOkedRedo = resultReaderFor(
  (postId: string) => ({
    id: answeredPost(postId),
    state: remakeState,
    version: needs(isWholePositive, () => t('The answer does not say which Version it is for.')),
    redoId,
    okAt: answeredTime,
  }),
  () => t("The online service's answer is not an OK."),
)
/** @kept The service's answer to the OK of a Redo. */
export type OkedRedo = Read<typeof readOkedRedo>

export function readRedoRefused(body: unknown): (Refusal<RedoRefusal> & TrialMark) | null {
  return readTrialRefusal(body, REDO_REFUSALS)
}

/**
 * Looks for the codes of the Maker's OK; 'no_redo', for one, is known here but not to
 * `readRedoRefused`.
 */
export function readRedoMakerRefused(body: unknown): (Refusal<RedoMakerRefusal> & TrialMark) | null {
  return readTrialRefusal(body, REDO_MAKER_REFUSALS)
}

export function redoRefusalText(
  refusal: RedoRefusal,
  state: PostState | null,
  trial = false,
  format?: PipelineFormat,
): string {
  // Has no default, so a code added to `REDO_REFUSALS` must get a case before this type checks.
  switch (refusal) {
    // This code says only that the Post is not waiting for approval, so the state picks the
    // reason. A null state gives "This Post is not waiting for approval."
    case 'not_waiting':
      return notSentBackText(
        state,
        {
          approved: "This Post was approved, so it can't be sent back with a note.",
          failed: 'This Post Failed, so there is nothing to redo.',
          notMade: NOT_MADE,
        },
        trial,
        format,
      )
    case 'nothing_made':
      return t(NOT_MADE)
    case 'version_changed':
      return t(
        'A newer Version of this Post was made while you were looking. Look at it, then send your note again.',
      )
    case 'no_maker':
      // A test Post has no posting to fall back on, so its reader is pointed to the Pipeline's
      // Overview.
      return trial
        ? t(
            "This Post's Maker is not on this Page any more, so nobody can make a new version of it. You can still turn the Pipeline on from its Overview.",
          )
        : t(
            "This Post's Maker is not on this Page any more, so nobody can make a new version of it. You can still post it anyway.",
          )
  }
}

export function redoMakerRefusalText(
  refusal: RedoMakerRefusal,
  state: PostState | null,
  trial = false,
): string {
  // Past this line the code is 'not_remaking', the one that `REDO_MAKER_TEXTS` leaves out.
  if (refusal !== 'not_remaking') return t(REDO_MAKER_TEXTS[refusal])
  // 'needs_approval' means that the new Version is finished and the OK came too late. In any other
  // state, or with null, the remake has simply ended.
  if (state !== 'needs_approval') {
    return t('This Post is not being remade any more, so there is nothing to OK. Look at it again.')
  }
  return trial
    ? t("This Post was remade already. Look at it on its Pipeline's Overview.")
    : t('This Post was remade already. It needs approval again.')
}

/** What a person reads about a note that cannot be sent. */
export function redoNoteText(problem: 'not_text' | 'empty' | 'too_long'): string {
  // The fixed locale writes the limit as 1,000 on every computer, to match the English text. The
  // other two problems, 'not_text' and 'empty', share one sentence.
  return problem === 'too_long'
    ? t('Keep the note to {most} characters.', { most: REDO_NOTE_MAX_LENGTH.toLocaleString('en-US') })
    : t('Say what should change.')
}

/**
 * A Redo replaces a Version that exists, so the one being made is at least the second: 1 is
 * refused and 2 passes.
 */
function isLaterVersion(value: unknown): value is number {
  // `isWholePositive` goes first, so the comparison runs on a number and not on an unknown value.
  return isWholePositive(value) && value > 1
}
