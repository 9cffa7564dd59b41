/*
 * Makes the calls that read and change what a Post is made of: its cover, pictures and music, and
 * the Posts made from its video's other parts. `postContents` merges four groups of methods built
 * on the same `online`. Each call pairs a reader for the answer with words for its refusals, and
 * the helpers at the end turn an error body into a sentence. When the answer to a change cannot be
 * read, the change may still have been made, so the message sends the person back to the Post.
 */
import { fieldsOf, isText, valueRead } from '@vellora/records/core/parsed.ts'
import { sentenceBy } from '@vellora/records/core/sentence.ts'
import { readSnapAnswer, type SnapRequest } from '@vellora/records/footage/talking/talking-snap.ts'
import { readPictureList } from '@vellora/records/making/picture-list.ts'
import type { MusicEdit, PicturesChange } from '@vellora/records/post-sheet/changes/post-changes.ts'
import { readRedoRefused, redoRefusalText } from '@vellora/records/post-sheet/changes/redo-answers.ts'
import {
  checkCoverPicture,
  coverChangeRefusalText,
  coverPictureProblemText,
  readCoverChangeRefused,
  readCoverPictureProblem,
} from '@vellora/records/posts/cover/cover-change.ts'
import { readChangedCover } from '@vellora/records/posts/cover/post-cover.ts'
import { readMusicAnswer } from '@vellora/records/posts/picture-post.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'
import { type OnlineCall, type OnlineCalls, POST_GONE, refusalSentence } from '../session/online-calls.ts'
import { unreadableAs } from '../session/unreadable-answer.ts'
import { answerNamed, answerWith, conflict, MEMBERS_ONLY, type OfVersion, postPath } from './post-answers.ts'

const EDITORS_CHANGE_PICTURES = "Only an Editor or a Manager of the Page can change a Post's pictures"

/**
 * Keyed by `unknown`, so that an `error` can be looked up just as it came, without a check that it
 * is text. A code that is not listed gives undefined.
 */
const PICTURES_REFUSED = new Map<unknown, string>([
  ['cannot_change', 'This Post is not waiting for approval any more, so its pictures cannot be changed.'],
  ['wrong_version', 'A newer Version of the Post has its own pictures. Look at the Post again.'],
  ['not_pictures', 'This Post has no pictures to change.'],
  ['storage_failed', 'The online service could not keep that picture. Try adding it again.'],
  ['too_large', 'That picture is too large.'],
])

/**
 * Reads the refusal from the body, then words it by its state, trial and format. `editMusic` turns
 * to it when the body has no text of its own.
 */
export const redoRefused = refusalSentence(readRedoRefused, ({ refusal, state, trial, format }) =>
  redoRefusalText(refusal, state, trial, format),
)

/** What a Version is made of, and what a Member may still change of it. */
export function postContents(online: OnlineCalls) {
  // The groups are spread into one object, so a method name must not occur in two of them: the
  // later one would silently replace the earlier.
  return {
    ...coverChanges(online),
    ...pictureChanges(online),
    ...musicChanges(online),
    ...snapping(online),
  }
}

function coverChanges({ read }: OnlineCalls) {
  // Both ways to change a cover go through here. `sent` is spread after `method` and `path`, so an
  // upload can turn the POST into a PUT. `what`, `forbidden` and `refusals` come after it and stay
  // the same for both.
  const change = (version: OfVersion, sent: Partial<OnlineCall>) =>
    read(
      {
        method: 'POST',
        path: versionPath(version, 'cover'),
        ...sent,
        what: "change the Post's cover",
        forbidden: "Only an Editor or a Manager of the Page can change a Post's cover",
        refusals: {
          400: coverProblem,
          413: coverProblem,
          ...conflict(
            refusalSentence(readCoverChangeRefused, ({ refusal, state }) =>
              coverChangeRefusalText(refusal, state),
            ),
            "The online service did not change the Post's cover, and Vellora does not know why. Look at the Post again.",
          ),
        },
      },
      readChangedCover,
      answerNamed('an answer to the change', 'Look at the Post again: the cover may be changed.'),
    )
  return {
    chooseCover: (pageId: string, postId: string, version: number, frame: number) =>
      change([pageId, postId, version], { json: { frame } }),
    // Checks the bytes before anything is sent. `checkCoverPicture` may pass a picture that is not
    // a JPEG, and `putJpeg` labels whatever it gets as `image/jpeg`, so the second check keeps
    // other types from going out under the wrong name. Being async, it turns both throws into
    // rejections, as a failed call would be.
    async uploadCover(pageId: string, postId: string, version: number, bytes: Uint8Array) {
      const type = checkCoverPicture(bytes)
      if (!type.ok) {
        throw new LibraryCacheError(
          sentenceBy(() => coverPictureProblemText(type.rule)),
          false,
        )
      }
      if (type.value !== 'image/jpeg') {
        throw new LibraryCacheError(
          'Vellora sends a cover as a JPEG. Save that picture as a JPEG and pick it again.',
          false,
        )
      }
      return change([pageId, postId, version], putJpeg(bytes))
    },
  }
}

function pictureChanges({ read }: OnlineCalls) {
  // Serves reading, editing and adding alike. A call may bring its own `method`, else it is a
  // POST; `path` and `refusals` come after the spread and are shared. Each answer is read as the
  // picture list, so a change needs no second read to show its result.
  const ask = (version: OfVersion, call: Omit<OnlineCall, 'path' | 'method'> & { method?: string }) =>
    read(
      {
        method: 'POST',
        ...call,
        path: versionPath(version, 'pictures'),
        refusals: {
          400: picturesRefused,
          404: 'The pictures are not there any more. Look at the Post again.',
          409: picturesRefused,
          413: picturesRefused,
        },
      },
      readPictureList,
      answerWith({ sent: 'an answer', closing: 'Look at the Post again.' }),
    )
  return {
    readPictures: (...version: OfVersion) =>
      ask(version, { method: 'GET', what: "read the Post's pictures", forbidden: MEMBERS_ONLY }),
    editPictures: (pageId: string, postId: string, version: number, { was, now }: PicturesChange) =>
      ask([pageId, postId, version], {
        json: { was, now },
        what: "change the Post's pictures",
        forbidden: EDITORS_CHANGE_PICTURES,
      }),
    addPicture: (pageId: string, postId: string, version: number, bytes: Uint8Array) =>
      ask([pageId, postId, version], {
        ...putJpeg(bytes),
        what: 'add a picture to the Post',
        forbidden: EDITORS_CHANGE_PICTURES,
      }),
  }
}

function musicChanges({ parse }: OnlineCalls) {
  return {
    // A 404 is worded here as a Post that has no music to change, while `editMusic` words it as a
    // Post that is gone.
    readMusic: (pageId: string, postId: string) =>
      parse(
        {
          method: 'GET',
          path: postPath(pageId, postId, '/music'),
          what: "read the Post's music",
          forbidden: MEMBERS_ONLY,
          refusals: { 404: 'This Post has no music to change: only a Post of pictures has.' },
        },
        readMusicAnswer,
        unreadableAs(
          "The online service sent an answer about the Post's music that this version of Vellora cannot read. Look at the Post again.",
          false,
        ),
      ),
    // Counts as the start of a making just when the action is `change`; another edit sends
    // `startsMaking: false`.
    editMusic: (pageId: string, postId: string, edit: MusicEdit) =>
      parse(
        {
          method: 'POST',
          path: postPath(pageId, postId, '/music'),
          json: edit,
          startsMaking: edit.action === 'change',
          what: "change the Post's music",
          forbidden: 'Only someone who may approve a Post can change its music',
          refusals: {
            // Has words for `not_a_track` alone. Another problem gives undefined.
            400: body =>
              fieldsOf(body).problem === 'not_a_track'
                ? "That track is not in the Pipeline's Music Folder any more. Look at the Post again."
                : undefined,
            404: POST_GONE,
            ...conflict(
              body => ownText(body) ?? redoRefused(body),
              "The online service did not change the Post's music, and Vellora does not know why. Look at the Post again.",
            ),
          },
        },
        readMusicAnswer,
        unreadableAs(
          "The online service sent an answer about the Post's music that this version of Vellora cannot read. Look at the Post again: the change may be made.",
          false,
        ),
      ),
  }
}

function snapping({ parse }: OnlineCalls) {
  // Both 200 and 201 count as success. A conflict is told in the service's own text, with the
  // sentence about a changed Post to fall back on.
  return {
    snap: (
      pageId: string,
      pipelineId: string,
      postId: string,
      version: number,
      parts: SnapRequest['parts'],
    ) =>
      parse(
        {
          method: 'POST',
          path: `/pages/${pageId}/pipelines/${pipelineId}/posts/snap`,
          json: { postId, version, parts },
          startsMaking: true,
          what: "make Posts of the video's other parts",
          forbidden: "Only an Editor or a Manager of the Page can make Posts of a video's other parts",
          success: [200, 201],
          refusals: {
            '403 making_off': ownText,
            404: POST_GONE,
            ...conflict(
              ownText,
              'The Post changed while its other parts were being made into Posts. Look at the Post again.',
            ),
          },
        },
        body => valueRead(readSnapAnswer(body)),
        unreadableAs(
          'The online service sent an answer about the new Posts that this version of Vellora cannot read. Look at the Post again: they may be made.',
          false,
        ),
      ),
  }
}

/**
 * For version 3 and the tail `cover`, `postPath` gets `/versions/3/cover`.
 */
function versionPath([pageId, postId, version]: OfVersion, tail: string): string {
  return postPath(pageId, postId, `/versions/${version}/${tail}`)
}

/**
 * Copies the bytes, so a caller that reuses its array afterwards does not change what is being
 * sent. The type is stated and not found out, so the bytes passed in must be a JPEG. Spread over a
 * call's defaults, the `method` makes it a PUT.
 */
function putJpeg(bytes: Uint8Array) {
  return { method: 'PUT', file: { bytes: Uint8Array.from(bytes), type: 'image/jpeg' } } as const
}

/**
 * Looks for a problem with the picture first, as that says more than the error code. A bare
 * `invalid` is then put down to the frame, which is what `chooseCover` sends. Anything else gives
 * undefined.
 */
function coverProblem(body: unknown): string | undefined {
  const problem = readCoverPictureProblem(body)
  if (problem) return coverPictureProblemText(problem)
  return fieldsOf(body).error === 'invalid'
    ? "That frame is not one of this Post's. Look at the Post again."
    : undefined
}

/**
 * Goes from the most exact words to the least: the service's text, the sentence for its `error`,
 * then a general one. `{ error: 'too_large' }` without text gives "That picture is too large." It
 * always returns a sentence, so no 400, 409 or 413 about pictures goes unexplained.
 */
function picturesRefused(body: unknown): string {
  return (
    ownText(body) ??
    PICTURES_REFUSED.get(fieldsOf(body).error) ??
    "The online service did not change the Post's pictures, and Vellora does not know why. Look at the Post again."
  )
}

/**
 * Gives undefined when `isText` turns the field down, so that a caller can go on to its next words
 * with `??`.
 */
function ownText(body: unknown): string | undefined {
  const { text } = fieldsOf(body)
  return isText(text) ? text : undefined
}
