import { t } from '@vellora/records/core/words.ts'
import { useId } from 'react'
import { classNames } from '../../kit/class-names.ts'
import { Icon } from '../../kit/display/Icon.tsx'
import { useWaitingPress } from './WaitingButton.tsx'

type DoneRowProps = {
  readonly name: string
  readonly summary: string
  readonly step: string
  readonly part?: string
  /** Its Checks did not pass. */
  readonly failed?: boolean
  readonly arrived?: boolean
  readonly onReopen?: () => void
  /** Why it can't be reopened: a paid step after it was made from it. */
  readonly isLocked?: boolean
}

export function DoneStepRow({
  name,
  summary,
  step,
  part,
  failed,
  arrived,
  onReopen,
  isLocked,
}: DoneRowProps) {
  const id = useId()
  return (
    <div
      className={classNames('mk-done-row', arrived && 'vl-arrive', !onReopen && 'mk-done-static')}
      data-step={step}
      data-part={part}
    >
      <Icon className={failed ? 'mk-failed' : 'mk-done-mark'} name={failed ? 'alert' : 'checkCircle'} />
      <RowWords name={name} summary={summary} summaryId={id} />
      {onReopen ? (
        <RowButton
          word={t('Reopen')}
          label={t('Reopen {name}', { name })}
          summaryId={id}
          onPress={onReopen}
        />
      ) : (
        isLocked && (
          <span className="mk-done-act mk-locked">{t('A paid step after it was made from it')}</span>
        )
      )}
    </div>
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
    <div className="mk-done-row mk-current-row" data-current={step}>
      <Icon className="mk-current-mark" name="clock" />
      <RowWords name={name} summary={state} summaryId={id} />
      <RowButton
        word={t('Back to it')}
        label={t('Back to {name}', { name })}
        summaryId={id}
        onPress={onBack}
      />
    </div>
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

type RowButtonProps = Readonly<Record<'word' | 'label' | 'summaryId', string>> & {
  readonly onPress: () => void
}

/** The style sheet draws its word and stretches it over the whole row. */
function RowButton({ word, label, summaryId, onPress }: RowButtonProps) {
  return (
    <button
      type="button"
      className="mk-done-act"
      data-word={word}
      aria-label={label}
      aria-describedby={summaryId}
      {...useWaitingPress(onPress)}
    />
  )
}
