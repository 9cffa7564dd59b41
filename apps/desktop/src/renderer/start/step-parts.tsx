import { t } from '@vellora/records/core/words.ts'
import type { ReactNode } from 'react'
import { Button, type ButtonProps } from '../kit/controls/Button.tsx'
import { Toast } from '../kit/layers/Toast.tsx'
import { type Call, useCall } from '../shared/use-call.ts'
import './wizard.css'

/** A bridge call of a wizard's step. */
export function useStepCall(): Call {
  return useCall(value => t('Vellora could not ask: {problem}', { problem: value }))
}

type StepProblemProps = {
  readonly title: string
  readonly problem: string | undefined
  readonly onRetry?: () => void
}

export function StepProblem({ title, problem, onRetry }: StepProblemProps) {
  const retry = onRetry && { label: t('Try again'), onPress: onRetry }
  return problem && <Toast tone="error" title={title} text={problem} action={retry} />
}

type StepButtonsProps = {
  readonly onBack?: () => void
  readonly busy?: boolean
  readonly children: ReactNode
}

/** A step's last row: Back at the start, the children at the end. */
export function StepButtons({ onBack, busy, children }: StepButtonsProps) {
  return (
    <div className="step-buttons">
      {onBack && (
        <Button className="step-back" variant="ghost" disabled={busy} onClick={onBack}>
          {t('Back')}
        </Button>
      )}
      {children}
    </div>
  )
}

export function ContinueButton({ children = t('Continue'), ...button }: ButtonProps) {
  return (
    <Button variant="primary" iconRight="arrowRight" {...button}>
      {children}
    </Button>
  )
}

export function SkipButton(button: ButtonProps) {
  return (
    <Button variant="ghost" {...button}>
      {t('Skip for now')}
    </Button>
  )
}
