import {
  type ManualMakingPost,
  manualMakingRefusalText,
  readManualMakingPost,
  readManualMakingRefusal,
} from '@vellora/records/making/manual/manual-making-post.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'
import type { SourceDependencies } from '../session/online-asker.ts'
import { onlineCalls, PIPELINE_GONE, POST_GONE, refusalSentence } from '../session/online-calls.ts'
import { mayReadLater } from '../session/unreadable-answer.ts'
import { MAKES_ITS_POSTS } from '../session/version-path.ts'

export type ManualMakingSource = { readonly read: (postId: string) => Promise<ManualMakingPost> }

const NOT_A_COMPUTER =
  "This sign-in is not a computer's, so Vellora cannot make the Post by hand. Sign in again."

const refusalOf = refusalSentence(readManualMakingRefusal, manualMakingRefusalText)

export function onlineManualMaking(deps: SourceDependencies): ManualMakingSource {
  const online = onlineCalls(deps)
  return {
    read: postId =>
      online.read(
        {
          method: 'GET',
          path: `/computer/manual-making/${encodeURIComponent(postId)}`,
          what: 'open the Post to make it by hand',
          forbidden: MAKES_ITS_POSTS,
          refusals: {
            403: refusalOf,
            '409 not_making': body =>
              readManualMakingRefusal(body) === 'failed'
                ? new LibraryCacheError(manualMakingRefusalText('failed'), false, { tryAgainHelps: true })
                : undefined,
            '404 pipeline_gone': PIPELINE_GONE,
            404: POST_GONE,
            409: body => refusalOf(body) ?? NOT_A_COMPUTER,
          },
        },
        readManualMakingPost,
        mayReadLater('a Post to make by hand'),
      ),
  }
}
