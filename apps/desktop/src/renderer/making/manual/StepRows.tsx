import { t } from '@vellora/records/core/words.ts'
import { useId } from 'react'
import { classNames } from '../../kit/class-names.ts'
import { Icon } from '../../kit/Icon.tsx'
import { useWaitingPress } from './WaitingButton.tsx'

type DoneRowProps = {
  readonly name: string
  readonly summary: string
  readonly step: string
  readonly part?: string
  readonly arrived?: boolean
  /** Without it the step is locked by a paid step after it. */
  readonly onReopen?: () => void
}

export function DoneStepRow({ name, summary, step, part, arrived, onReopen }: DoneRowProps) {
  const id = useId()
  const press = useWaitingPress(() => onReopen?.())
  const row = {
    className: classNames('mk-done-row', arrived && 'vl-arrive', !onReopen && 'mk-done-static'),
    'data-step': step,
    'data-part': part,
  }
  const words = (
    <>
      <Icon className="mk-done-mark" name="checkCircle" />
      <RowWords name={name} summary={summary} summaryId={id} />
    </>
  )
  if (!onReopen) {
    return (
      <div {...row}>
        {words}
        <span className="mk-done-act mk-locked">{t('A paid step after it was made from it')}</span>
      </div>
    )
  }
  return (
    <button type="button" {...row} {...press} aria-labelledby={`${id}-name`} aria-describedby={id}>
      <span id={`${id}-name`} hidden>
        {t('Reopen {name}', { name })}
      </span>
      {words}
      <span className="mk-done-act">{t('Reopen')}</span>
    </button>
  )
}

type BackRowProps = {
  readonly name: string
  readonly state: string
  readonly step: string
  readonly onBack: () => void
}

/** Stands for the step at the front while an earlier one is viewed. */
export function BackToItRow({ name, state, step, onBack }: BackRowProps) {
  const id = useId()
  return (
    <button
      type="button"
      className="mk-done-row mk-current-row"
      data-current={step}
      aria-labelledby={`${id}-name`}
      aria-describedby={id}
      {...useWaitingPress(onBack)}
    >
      <span id={`${id}-name`} hidden>
        {t('Back to {name}', { name })}
      </span>
      <Icon className="mk-current-mark" name="clock" />
      <RowWords name={name} summary={state} summaryId={id} />
      <span className="mk-done-act">{t('Back to it')}</span>
    </button>
  )
}

function RowWords({ name, summary, summaryId }: Readonly<Record<'name' | 'summary' | 'summaryId', string>>) {
  return (
    <>
      <b className="mk-done-name">{name}</b>
      <span id={summaryId} className="mk-done-summary vl-truncate" dir="auto">
        {summary}
      </span>
    </>
  )
}
