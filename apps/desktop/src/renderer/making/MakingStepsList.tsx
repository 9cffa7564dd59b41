import { t } from '@vellora/records/core/words.ts'
import { useLayoutEffect, useRef, useState } from 'react'
import { classNames } from '../kit/class-names.ts'
import { Icon } from '../kit/display/Icon.tsx'
import { ProgressBar, Spinner } from '../kit/display/Progress.tsx'
import type { Tone } from '../kit/display/tone.ts'
import type { StepList, StepRow } from '../logic/posts/making-progress.ts'
import './MakingStepsList.css'

type ListProps = { readonly list: StepList }

const SCROLL_MARGIN_PX = 8

const ROW_STATES: Readonly<Record<StepRow['state'], { tone: Tone; words: () => string; sign?: string }>> = {
  done: { tone: 'published', words: () => t('Step done:') },
  live: { tone: 'creating', words: () => t('Step under way:') },
  waiting: { tone: 'waiting', words: () => t('Step paused:'), sign: '||' },
  cost: { tone: 'cost', words: () => t('Step waiting for a cost OK:'), sign: '¢' },
  failed: { tone: 'failed', words: () => t('Step stopped:'), sign: '!' },
  next: { tone: 'neutral', words: () => t('Step to come:') },
}

/** The steps of a Post that is made, folded into one line. */
export function MadeStepsFold({ list }: ListProps) {
  return (
    <details className="making-steps">
      <summary>
        <MakingStepsHead list={list} />
        <Icon name="chevronDown" />
      </summary>
      <MakingStepsRows list={list} />
    </details>
  )
}

/** The rows in a box that keeps the current one in view. */
export function MakingStepsCard({ list }: ListProps) {
  const box = useRef<HTMLElement>(null)
  useLayoutEffect(() => {
    const card = box.current
    const row = card?.querySelector<HTMLElement>('[aria-current]') ?? card?.querySelectorAll('li')[list.at]
    if (!card || !row) return
    const top = row.offsetTop - card.scrollTop
    if (top < 0 || top + row.offsetHeight > card.clientHeight)
      card.scrollTop = row.offsetTop - SCROLL_MARGIN_PX
  }, [list.at, list.tone])
  return (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard has to scroll it
    <section ref={box} className="making-steps-card vl-fades-down" aria-label={t('Making')} tabIndex={0}>
      <MakingStepsRows list={list} />
    </section>
  )
}

export function MakingStepsHead({ list }: ListProps) {
  return (
    <span className="making-steps-head">
      <b className="vl-title-3">{list.big}</b> <span className="vl-small vl-muted">{list.small}</span>
    </span>
  )
}

export function MakingStepsRows({ list }: ListProps) {
  return (
    <ol className="making-steps-rows">
      {list.rows.map(row => (
        <MakingStepRowView key={row.id} row={row} />
      ))}
    </ol>
  )
}

export function MakingStepRowView({ row }: { readonly row: StepRow }) {
  const { state, name, time, bar, detail } = row
  const [firstState] = useState(state)
  const { tone, words } = ROW_STATES[state]
  return (
    <li
      className="making-step"
      data-state={state}
      aria-current={state === 'done' || state === 'next' ? undefined : 'step'}
    >
      <MakingStepIcon row={row} pops={state === 'done' && firstState !== 'done'} />
      <span className="making-step-name vl-truncate" title={name}>
        <span className="vl-unseen">{words()} </span>
        {name}
      </span>
      <span className="vl-small vl-muted vl-tabular">{time}</span>
      {bar && (
        <ProgressBar
          className={classNames('making-step-bar', bar.breathes && 'is-guess')}
          tone={tone}
          percent={Math.round((bar.fill ?? 1) * 1000) / 10}
        />
      )}
      {bar && detail && <bdi className="making-step-detail vl-small vl-muted">{detail}</bdi>}
    </li>
  )
}

export function MakingStepIcon({ row, pops }: { readonly row: StepRow; readonly pops?: boolean }) {
  const { tone, sign } = ROW_STATES[row.state]
  const drawn = { done: <Icon name="check" size={12} strokeWidth={3} />, live: <Spinner /> }
  return (
    <span
      className={classNames('making-step-icon', pops && 'is-popping')}
      data-tone={tone}
      aria-hidden="true"
    >
      {row.state === 'done' || row.state === 'live' ? drawn[row.state] : (sign ?? row.number)}
    </span>
  )
}
