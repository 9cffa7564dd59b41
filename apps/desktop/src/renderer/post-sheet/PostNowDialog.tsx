import { t } from '@vellora/records/core/words.ts'
import { postNowQuestion } from '@vellora/records/post-sheet/changes/post-now.ts'
import type { PostChannel } from '@vellora/records/posts/post-channels.ts'
import { ChannelRowWords } from '../shared/ChannelRowWords.tsx'
import { ConfirmDialog } from './ConfirmDialog.tsx'

type PostNowProps = {
  readonly approving: boolean
  readonly pipelineName: string
  readonly channels: readonly PostChannel[]
  readonly stories: readonly PostChannel[] | undefined
  /** What becomes of its Slot. */
  readonly slotLine: string | null
  readonly onConfirm: () => void
  readonly onClose: () => void
}

export function PostNowDialog({ slotLine, onConfirm, onClose, ...post }: PostNowProps) {
  const { title, intro, goesTo, confirm, leave } = postNowQuestion(post)
  return (
    <ConfirmDialog
      ask={{ title, text: intro, cancel: leave, confirm }}
      variant="primary"
      onConfirm={onConfirm}
      onClose={onClose}
    >
      <ul className="ps-stack ps-list" aria-label={t('Channels it goes to')}>
        {goesTo.map(row => (
          <li key={row}>
            <ChannelRowWords row={row} />
          </li>
        ))}
      </ul>
      {slotLine && <p className="vl-muted">{slotLine}</p>}
    </ConfirmDialog>
  )
}
