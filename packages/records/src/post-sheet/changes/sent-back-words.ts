import { t } from '../../core/words.ts'
import { type PipelineFormat, testPostName } from '../../posts/pipeline-format.ts'
import type { PostState } from '../../posts/post-states.ts'
import { isApprovedPostState } from './approval-rules.ts'

/** The texts that a fix and a Redo do not share, each for `t`. */
export type SentBackTexts = {
  readonly approved: string
  readonly failed: string
  readonly notMade: string
}

/** Why a Post cannot be sent back, by the state it is in. */
export function notSentBackText(
  state: PostState | null,
  texts: SentBackTexts,
  trial: boolean,
  format?: PipelineFormat,
): string {
  if (state === null || state === 'needs_approval') {
    return trial
      ? t('This Post changed while you looked at it. Look at it again.')
      : t('This Post is not waiting for approval.')
  }
  if (isApprovedPostState(state)) return t(texts.approved)
  switch (state) {
    case 'changes_requested':
      return trial
        ? t("This Post was already sent back. It comes back to the {testPostName} once it's remade.", {
            testPostName: testPostName(format),
          })
        : t("This Post was already sent back. It needs approval again once it's remade.")
    case 'expired':
      return t('This Post Expired: its time came before it was made or approved.')
    case 'failed':
      return t(texts.failed)
    default:
      return t(texts.notMade)
  }
}
