/*
 * Gathers into one object the calls by which the desktop app reads a Post and acts on it through
 * the online service. One caller, made from the dependencies, serves the reading, the review, the
 * moves and the contents; covers and lessons are built from the dependencies themselves. A review
 * call hands that caller a request with its refusal wording, a reader that checks the body, and
 * the wording for an answer. The review calls keep no state: the version, and for approvals and
 * captions the stamp, come in with each call.
 */
import {
  approveRefusalText,
  readApprovedPost,
  readApproveRefused,
} from '@vellora/records/post-sheet/changes/approval-rules.ts'
import {
  captionSaveRefusalText,
  readCaptionSaveRefused,
  readSavedCaptions,
} from '@vellora/records/post-sheet/changes/caption-save.ts'
import { readClipApproveRefusal } from '@vellora/records/post-sheet/changes/clip-slot.ts'
import {
  fixRefusalText,
  readFixRefused,
  readStartedFix,
} from '@vellora/records/post-sheet/changes/fix-answers.ts'
import {
  readOkedRedo,
  readRedoMakerRefused,
  readStartedRedo,
  redoMakerRefusalText,
} from '@vellora/records/post-sheet/changes/redo-answers.ts'
import type { SeenPost } from '@vellora/records/post-sheet/changes/seen-post.ts'
import { readPostSheet } from '@vellora/records/post-sheet/post-sheet.ts'
import type { PlatformTexts } from '@vellora/records/posts/captions/platform-texts.ts'
import type { CaptionSave } from '@vellora/records/posts/captions/published-captions.ts'
import { onlineLessons } from '../pipelines/lessons-source.ts'
import type { SourceDependencies } from '../session/online-asker.ts'
import { type OnlineCalls, onlineCalls, refusalSentence } from '../session/online-calls.ts'
import { postContents, redoRefused } from './content-calls.ts'
import { onlineCovers } from './cover-source.ts'
import { postMoves } from './move-calls.ts'
import {
  ABOUT_POSTS,
  answerNamed,
  answerWith,
  conflict,
  MEMBERS_ONLY,
  makersRefusals,
  postPath,
  problemList,
} from './post-answers.ts'
import { worthKnowingKeeper } from './worth-knowing-keeper.ts'

/**
 * Shared by the fix and the Redo with a note, as the fallback beside their refusal readers. The OK
 * to a Redo sends nothing back, so it has its own sentence.
 */
const NOT_SENT_BACK =
  'The online service did not send the Post back, and Vellora does not know why. Look at the Post again.'
/**
 * An answer that can't be read doesn't prove that nothing happened: the remake may have begun. So
 * the sentence sends the person to look, not to press again.
 */
const MAY_BE_REMADE = 'Look at the Post again: it may be being remade.'

/**
 * Takes nothing from a single call, so it is built once. The approval turns to it only after the
 * Clip reader has found no text.
 */
const approveRefused = refusalSentence(readApproveRefused, ({ refusal, state, approvedBy, changed }) =>
  approveRefusalText(refusal, state, approvedBy, changed),
)

/** What a person changes in the press that approves. */
export type ApprovalChanges = {
  /**
   * Left out and empty mean the same: no captions field is sent.
   */
  readonly captions?: PlatformTexts
  /** A time for all Channels, in place of theirs. */
  readonly publishAt?: string
  /** The captions of a Clip may go out without its Credit. */
  readonly anyway?: boolean
}

/**
 * Derived from the function below, so a method added to any of its parts shows up here without a
 * second list to keep in step.
 */
export type PostSheetSource = ReturnType<typeof onlinePostSheet>

export function onlinePostSheet(deps: SourceDependencies) {
  const online = onlineCalls(deps, ABOUT_POSTS)
  // Both ids go into the path and again to the reader, which gets them to hold the body against.
  // It is a constant because it is returned as a method and also handed to the keeper of what is
  // worth knowing.
  const read = (pageId: string, postId: string) =>
    online.read(
      { method: 'GET', path: postPath(pageId, postId), what: 'read the Post', forbidden: MEMBERS_ONLY },
      body => readPostSheet(body, pageId, postId),
      answerWith({
        thing: 'the Post',
        sent: 'a Post',
        closing: 'Update Vellora; if it is up to date, the online service is at fault.',
      }),
    )
  // A later spread replaces an earlier method of the same name, so names must stay distinct across
  // these parts.
  return {
    read,
    ...postReview(online),
    ...postMoves(online),
    ...onlineCovers(deps),
    ...postContents(online),
    ...worthKnowingKeeper(read, onlineLessons(deps)),
  }
}

/** What a person does with a Version that waits for approval. */
function postReview({ read }: OnlineCalls) {
  // This read is the online caller's general one, not the Post reader of the same name above; here
  // it carries POST requests.
  return {
    // Optional fields are left out of the JSON, because spreading false or undefined adds no key.
    // With version 3, no captions, no time and anyway false, the body is version 3, seen and late.
    // The time is compared with undefined, so an empty string would still be sent, while anyway
    // goes only when true. On a conflict the Clip reader is asked first, and the general wording
    // is used only if it gives no text.
    approve: (
      pageId: string,
      postId: string,
      { version, stamp, late }: SeenPost,
      { captions = {}, publishAt, anyway }: ApprovalChanges = {},
    ) =>
      read(
        {
          method: 'POST',
          path: postPath(pageId, postId, '/approve'),
          json: {
            version,
            ...(Object.keys(captions).length > 0 && { captions }),
            ...(publishAt !== undefined && { publishAt }),
            ...(anyway && { anyway }),
            seen: stamp,
            late,
          },
          expires: true,
          what: 'approve the Post',
          forbidden: 'Only an Editor or a Manager of the Page can approve its Posts',
          refusals: {
            ...problemList(
              'The Post was not approved.',
              'The online service did not take the captions, and the Post was not approved.',
            ),
            ...conflict(
              body => readClipApproveRefusal(body)?.text ?? approveRefused(body),
              'The online service did not approve the Post, and Vellora does not know why. Look at the Post again.',
            ),
          },
        },
        body => readApprovedPost(body, postId),
        answerWith({
          thing: 'an approval',
          sent: 'an answer to the approval',
          closing: 'Look at the Post again: it may be approved.',
        }),
      ),
    // Captions are required here and go out as given, even when empty, unlike in an approval. A
    // conflict comes in two shapes: one brings its own text, which is shown as it stands, and the
    // other has its sentence made from the refusal and the state.
    saveCaptions: (pageId: string, postId: string, { version, stamp }: SeenPost, captions: CaptionSave) =>
      read(
        {
          method: 'POST',
          path: postPath(pageId, postId, '/captions'),
          json: { version, captions, seen: stamp },
          what: "save the Post's captions",
          forbidden: "Only an Editor or a Manager of the Page can change its Posts' captions",
          refusals: {
            ...problemList(
              'The caption was not saved.',
              'The online service did not take the caption, and it was not saved.',
            ),
            ...conflict(
              refusalSentence(readCaptionSaveRefused, refused =>
                'text' in refused ? refused.text : captionSaveRefusalText(refused.refusal, refused.state),
              ),
              'The online service did not save the caption, and Vellora does not know why. Look at the Post again.',
            ),
          },
        },
        body => readSavedCaptions(body, postId),
        answerWith({
          sent: 'an answer to the caption save',
          closing: 'Look at the Post again: it may be saved.',
        }),
      ),
    // Names the Post by version alone, without the stamp. Like both Redo calls it sets
    // startsMaking, which approving and saving captions do not.
    fix: (pageId: string, postId: string, version: number) =>
      read(
        {
          method: 'POST',
          path: postPath(pageId, postId, '/fix'),
          json: { version },
          startsMaking: true,
          what: 'send the Post back for its fix',
          forbidden: 'Only an Editor or a Manager of the Page can send its Posts back for a fix',
          refusals: makersRefusals(
            refusalSentence(readFixRefused, ({ refusal, state, trial, format }) =>
              fixRefusalText(refusal, state, trial, format),
            ),
            NOT_SENT_BACK,
          ),
        },
        body => readStartedFix(body, postId),
        answerNamed('an answer to the fix', MAY_BE_REMADE),
      ),
    // The note is sent unchanged, with no trimming or check for emptiness here. Its refusals go
    // straight through the conflict wording, with the reader shared with the content calls, not
    // through the makers' refusals that the fix and the OK use.
    redo: (pageId: string, postId: string, version: number, note: string) =>
      read(
        {
          method: 'POST',
          path: postPath(pageId, postId, '/redo'),
          json: { version, note },
          startsMaking: true,
          what: 'send the Post back with your note',
          forbidden: 'Only an Editor or a Manager of the Page can send its Posts back with a note',
          refusals: conflict(redoRefused, NOT_SENT_BACK),
        },
        body => readStartedRedo(body, postId),
        answerNamed('an answer to the Redo', MAY_BE_REMADE),
      ),
    // Answers a Redo on its own path and carries no note, only the version. Its refusal sentence
    // is made from the refusal, state and trial; the fix also passes a format.
    redoOk: (pageId: string, postId: string, version: number) =>
      read(
        {
          method: 'POST',
          path: postPath(pageId, postId, '/redo/ok'),
          json: { version },
          startsMaking: true,
          what: 'say OK to the Redo',
          forbidden: 'Only an Editor or a Manager of the Page can say OK to a Redo',
          refusals: makersRefusals(
            refusalSentence(readRedoMakerRefused, ({ refusal, state, trial }) =>
              redoMakerRefusalText(refusal, state, trial),
            ),
            'The online service did not take your OK, and Vellora does not know why. Look at the Post again.',
          ),
        },
        body => readOkedRedo(body, postId),
        answerNamed('an answer to your OK', 'Look at the Post again: it may be being made.'),
      ),
  }
}
