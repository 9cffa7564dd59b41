import { t } from '@vellora/records/core/words.ts'
import { Button } from '../kit/controls/Button.tsx'
import { Notice } from '../kit/display/Notice.tsx'
import { FailedBox } from '../kit/display/StateBoxes.tsx'
import type { ComputerSettingsView } from './use-computer-settings.ts'

/** Draws nothing without a message. */
export function Problem({
  message,
  onRetry,
}: {
  readonly message: string | undefined
  readonly onRetry?: () => void
}) {
  if (!message) return null
  return (
    <Notice
      tone="failed"
      action={
        onRetry && (
          <Button size="sm" onClick={onRetry}>
            {t('Try again')}
          </Button>
        )
      }
    >
      {message}
    </Notice>
  )
}

/** Why this Computer's settings could not be read, or the last change not saved. */
export function ComputerSettingsProblem({ view }: { readonly view: ComputerSettingsView }) {
  if (view.phase === 'loading') return null
  if (view.phase === 'ready') return <Problem message={view.problem} />
  return (
    <FailedBox
      title={t("This computer's settings did not open")}
      message={view.message}
      onRetry={view.retryable ? view.reload : undefined}
    />
  )
}
