/*
 * Offers a button that copies an answer as text, read from its markdown and joined block by block,
 * and reports how it went.
 */
import { chatBlocksText, readChatMarkdown } from '@vellora/records/agent/chat/chat-blocks.ts'
import { t } from '@vellora/records/core/words.ts'
import { Button } from '../kit/controls/Button.tsx'
import { copyText } from '../kit/copy-text.ts'

export function CopyAnswerButton({
  text,
  report,
}: {
  readonly text: string
  readonly report: (words: string) => void
}) {
  const label = t('Copy this answer')
  // Both handlers sit in one then, so the failure words are reported for a failed copy but not for
  // an error inside the success report.
  const copy = () =>
    copyText(chatBlocksText(readChatMarkdown(text)).join('\n\n')).then(
      () => report(t('Copied')),
      () => report(t('Vellora could not copy the answer.')),
    )
  return (
    <Button
      className="msg-copy"
      variant="ghost"
      size="sm"
      icon="copy"
      aria-label={label}
      title={label}
      onClick={copy}
    >
      {t('Copy')}
    </Button>
  )
}
