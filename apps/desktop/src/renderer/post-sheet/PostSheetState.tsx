import { t } from '@vellora/records/core/words.ts'
import { FailedBox, LoadingLine } from '../kit/display/StateBoxes.tsx'
import { useSkeleton } from '../kit/motion/use-skeleton.ts'
import type { ReadState } from '../kit/state/use-read.ts'

export function PostSheetState({
  reading,
}: {
  readonly reading: Exclude<ReadState<unknown>, { phase: 'ready' }>
}) {
  const shape = useSkeleton(reading.phase === 'loading')
  return reading.phase === 'loading' ? (
    <LoadingLine className={shape ? 'ps-state' : 'vl-unseen'}>{t('Opening the Post…')}</LoadingLine>
  ) : (
    <FailedBox
      className="ps-state"
      title={t("Vellora can't show this Post")}
      message={reading.message}
      onRetry={reading.retryable ? reading.reload : undefined}
    />
  )
}
