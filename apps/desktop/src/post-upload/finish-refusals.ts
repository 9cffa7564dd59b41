import { fieldsOf, isOneOf, isText } from '@vellora/records/core/parsed.ts'
import {
  asSentence,
  type Sentence,
  sentence,
  sentenceBy,
  type Wording,
} from '@vellora/records/core/sentence.ts'
import { readSeenParts } from '@vellora/records/post-sheet/changes/seen-post.ts'
import {
  FINISH_REFUSALS,
  finishRefusalText,
  planChangedText,
} from '@vellora/records/post-sheet/upload-finish.ts'
import { isPostState } from '@vellora/records/posts/post-states.ts'
import { onlineAnswered } from '../session/failure-sentences.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'
import type { OnlineAnswered } from '../session/online-service.ts'

/** What a Post is made of. */
export type MadeOf = 'video' | 'pictures'

const LINK_REFUSALS = {
  video: {
    error: 'upload_in_progress',
    sentence:
      "Someone else began sending this Post's video and has not finished, so Vellora cannot send it for now.",
    tooLarge: 'The video or its cover is larger than the online service takes (a video may be 500 MB).',
  },
  pictures: {
    error: 'not_pictures',
    sentence: "This Pipeline does not make pictures, so Vellora cannot send the Post's pictures.",
    tooLarge: 'A picture is larger than the online service takes (20 MB).',
  },
}

/** What may be wrong with one of the files. */
const FILE_REFUSALS = new Map<unknown, { readonly form: string; readonly retryable: boolean }>([
  [
    'upload_incomplete',
    {
      form: 'The online service did not find the whole {file} in storage, so the Post is not waiting for approval yet.',
      retryable: true,
    },
  ],
  ['no_upload', { form: 'The online service has no upload begun for the {file}.', retryable: true }],
  [
    'size_mismatch',
    {
      form: 'The {file} the online service holds is not the size Vellora sent it as, so it was thrown away.',
      retryable: true,
    },
  ],
  [
    'not_a_jpeg',
    {
      form: 'The online service found that {file} is not a JPEG, so it did not keep it.',
      retryable: false,
    },
  ],
])

/** Why the online service gives no links to send a Post by. */
export function uploadRefusal(answer: OnlineAnswered, madeOf: MadeOf): LibraryCacheError {
  const { status, body } = answer
  const { error, text } = fieldsOf(body)
  const known = LINK_REFUSALS[madeOf]
  if (status === 409 && error === known.error) return final(known.sentence)
  if (madeOf === 'pictures' && status === 400 && error === 'invalid' && isText(text)) return final(text)
  if (status === 413) return final(known.tooLarge)
  return unexpected(
    answer,
    `find out where to send the Post's ${madeOf}`,
    `asked where to send the Post's ${madeOf}`,
  )
}

/** Why the online service does not take a Post that was sent. A code counts whatever its status. */
export function finishRefusal(answer: OnlineAnswered, madeOf: MadeOf): LibraryCacheError {
  const { status, body } = answer
  const { error, state, text, changed } = fieldsOf(body)
  if (error === 'edited') return final(sentenceBy(() => planChangedText(readSeenParts(changed))))
  if (isOneOf(FINISH_REFUSALS, error)) {
    return final(sentenceBy(() => finishRefusalText(error, isPostState(state) ? state : null, madeOf)))
  }
  const aboutFile = FILE_REFUSALS.get(error)
  if (aboutFile) {
    const { form, retryable } = aboutFile
    return new LibraryCacheError(sentence(form, { file: fileIn(body, madeOf) }), retryable)
  }
  if (error === 'picture_count' && isText(text)) return final(text)
  if (status === 404) return final('The Post is not there any more.')
  if (status === 400) {
    return final(
      madeOf === 'video'
        ? "The online service did not accept what Vellora told it about the Post's video."
        : "The online service did not accept what Vellora told it about the Post's pictures.",
    )
  }
  return unexpected(answer, `confirm the Post's ${madeOf}`, `asked it to confirm the Post's ${madeOf}`)
}

function final(wording: Wording): LibraryCacheError {
  return new LibraryCacheError(wording, false)
}

function fileIn(body: unknown, madeOf: MadeOf): Sentence {
  const { file, picture } = fieldsOf(body)
  if (file === 'cover') return asSentence('cover')
  if (file === 'picture' && typeof picture === 'number')
    return sentence('picture {number}', { number: picture })
  return asSentence(file === 'picture' || madeOf === 'pictures' ? 'picture' : 'video')
}

function unexpected({ status, body }: OnlineAnswered, what: string, asked: string): LibraryCacheError {
  const { error } = fieldsOf(body)
  const code = isText(error) ? ` (${error})` : ''
  return onlineAnswered(
    status,
    what,
    false,
    `the online service answered ${status}${code} when Vellora ${asked}`,
  )
}
