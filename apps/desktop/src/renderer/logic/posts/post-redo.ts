import { t } from '@vellora/records/core/words.ts'
import { comesBackLine, postHasSlot } from '@vellora/records/posts/post-slot.ts'
import type { PostSheet } from '@vellora/records/posts/sheet/post-sheet.ts'
import type { OutcomeWords } from './post-retries.ts'

type RemadePost = Pick<PostSheet, 'pipelineName' | 'slotAt' | 'format'>

export function redoSentWords(post: RemadePost, makerOked: boolean): OutcomeWords {
  return {
    title: t('Sent "{pipelineName}" back with your note.', { pipelineName: post.pipelineName }),
    text: remakeText(post, makerOked),
  }
}

export function startOverWords(post: RemadePost, makerOked: boolean): OutcomeWords {
  return {
    title: t('"{pipelineName}" is being made again from scratch.', { pipelineName: post.pipelineName }),
    text: remakeText(post, makerOked),
  }
}

/** After a fix was started, or the Maker said OK to a Redo. */
export function remakingWords({ pipelineName, slotAt, format }: RemadePost): OutcomeWords {
  return {
    title: t('Making "{pipelineName}" again.', { pipelineName }),
    text: comesBackLine(postHasSlot(slotAt), 'made', format),
  }
}

function remakeText({ slotAt, format }: RemadePost, makerOked: boolean): string {
  const comes = comesBackLine(postHasSlot(slotAt), 'made', format)
  return makerOked
    ? t('A new version is made on this computer. It may use your ElevenLabs credits. {comes}', { comes })
    : t("The Maker's computer makes a new version. {comes}", { comes })
}
