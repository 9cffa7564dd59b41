import { t } from '@vellora/records/core/words.ts'
import { stepName } from '@vellora/records/recipes/step-name.ts'
import type { ReactNode } from 'react'
import { guideTarget } from '../../guides/guide-targets.ts'
import { classNames } from '../../kit/class-names.ts'
import { Icon } from '../../kit/display/Icon.tsx'
import { useManualScreen } from './manual-screen-state.ts'
import { checksFailed, finishStep } from './manual-words.ts'
import { useWaitingPress } from './WaitingButton.tsx'

export function RecipeStepper() {
  const { session, viewing, view } = useManualScreen()
  const { steps, frontier } = session.view
  const items = [...steps, { ...finishStep, reopenable: false }]
  return (
    <ol className="mkb-stepper" aria-label={t('Recipe steps')} {...guideTarget('manual-making.steps')}>
      {items.map((step, place) => {
        const name = stepName(step.name)
        const isDone = place < frontier || session.finished !== null
        const isCurrent = place === frontier && !isDone
        const hasFailed = isDone && checksFailed(session, step)
        const className = classNames(
          'mk-step',
          isDone && (hasFailed ? 'mk-failed' : 'mk-done'),
          isCurrent && 'mk-cur',
        )
        const words = (
          <>
            {isDone && (
              <Icon
                name={hasFailed ? 'alert' : 'check'}
                size={14}
                label={hasFailed ? t('Failed') : t('Done')}
              />
            )}
            {name}
          </>
        )
        const press =
          step.reopenable && !session.finished
            ? { label: t('Open {name} again', { name }), onPress: () => view(step.id) }
            : isCurrent && viewing && { label: t('Back to {name}', { name }), onPress: () => view(undefined) }
        return (
          <li key={place === steps.length ? '' : step.id} aria-current={isCurrent ? 'step' : undefined}>
            {place > 0 && <span className="mk-step-gap" />}
            {press ? (
              <StepButton className={className} {...press}>
                {words}
              </StepButton>
            ) : (
              <span className={className}>{words}</span>
            )}
          </li>
        )
      })}
    </ol>
  )
}

type StepButtonProps = {
  readonly className: string
  readonly label: string
  readonly onPress: () => void
  readonly children: ReactNode
}

function StepButton({ className, label, onPress, children }: StepButtonProps) {
  return (
    <button
      type="button"
      className={`${className} mk-step-open`}
      aria-label={label}
      {...useWaitingPress(onPress)}
    >
      {children}
    </button>
  )
}
