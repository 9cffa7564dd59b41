/*
 * Draws the headline cards of the Stats screen and supplies the change text and the "n/a" mark
 * that other Stats parts reuse. HeadlineNumbers decides how long a count may take,
 * HeadlineCardView chooses between a number and "n/a", and CountedValue formats whatever number
 * useCountUp gives it at that moment.
 */
import { t } from '@vellora/records/core/words.ts'
import {
  formatHeadlineValue,
  type HeadlineCard,
  type HeadlineChange,
  type HeadlineFormat,
  type StatsView,
} from '@vellora/records/stats/stats-headline.ts'
import { useEffect, useRef } from 'react'
import { guideTarget } from '../guides/guide-targets.ts'
import { changeWords, statsSentenceWords, translateSentence } from '../logic/service-sentences.ts'
import { useCountUp } from './use-count-up.ts'

type Durations = { readonly firstMs: number; readonly glideMs: number }

export function HeadlineNumbers({
  headline,
  firstMs,
  glideMs,
  busy,
}: Durations & { readonly headline: StatsView['headline']; readonly busy: boolean }) {
  // A ref, because noting the first drawing must not cause another one. The first render finds
  // false and hands out `firstMs`; later renders find true and hand out `glideMs` in its place.
  const wasDrawn = useRef(false)
  useEffect(() => {
    wasDrawn.current = true
  }, [])
  const { days, platform, tab, pipeline, cards } = headline
  return (
    <section
      className="st-kpis vl-card"
      aria-label={t('Headline numbers')}
      aria-busy={busy}
      {...guideTarget('stats.headline')}
      data-days={days}
      data-platform={platform}
      data-tab={tab}
      data-pipeline={pipeline ?? 'all'}
    >
      {cards.map(card => (
        <HeadlineCardView
          key={card.key}
          card={card}
          days={days}
          firstMs={wasDrawn.current ? glideMs : firstMs}
          glideMs={glideMs}
        />
      ))}
    </section>
  )
}

/**
 * Only null counts as missing: a value of 0 is a result and is shown as a number. The label names
 * the group, so its copy in sight is aria-hidden and not read twice.
 */
export function HeadlineCardView({
  card,
  days,
  ...durations
}: Durations & { readonly card: HeadlineCard; readonly days: number }) {
  const label = t(card.label, { sense: 'stats' })
  return (
    <div className="st-kpi" {...{ role: 'group', 'aria-label': label }} data-key={card.key}>
      <span className="st-kpi-l vl-label" aria-hidden>
        {label}
      </span>
      {card.value === null ? (
        <span className="st-kpi-v st-kpi-na vl-stat">
          <NotAvailable words={t('not available')} />
        </span>
      ) : (
        <CountedValue value={card.value} format={card.format} {...durations} />
      )}
      <span className="st-kpi-s vl-small vl-muted">
        {card.why !== null && <span>{translateSentence(card.why)}</span>}
        {card.change && <ChangeText change={card.change} days={days} />}
        {card.note !== '' && <span>{statsSentenceWords(card.note)}</span>}
      </span>
    </div>
  )
}

/**
 * A percentage is held left to right, so that its sign and digits keep their order inside
 * right-to-left text. Other changes take the direction of their own words.
 */
export function ChangeText({ change, days }: { readonly change: HeadlineChange; readonly days: number }) {
  return (
    <bdi
      dir={change.kind === 'percent' ? 'ltr' : undefined}
      className={`st-delta vl-small ${change.direction}`}
      title={t('Compared with the {days} days before', { days })}
    >
      {changeWords(change)}
    </bdi>
  )
}

/** "n/a" in sight, and `words` for screen readers. */
export function NotAvailable({ words, title }: { readonly words: string; readonly title?: string }) {
  return (
    <>
      <span className="vl-muted" title={title} aria-hidden>
        {t('n/a')}
      </span>
      <span className="vl-unseen">{words}</span>
    </>
  )
}

function CountedValue({
  value,
  format,
  firstMs,
  glideMs,
}: Durations & { readonly value: number; readonly format: HeadlineFormat }) {
  const shown = useCountUp(value, firstMs, glideMs)
  return (
    <span className="st-kpi-v vl-stat">
      <bdi>{formatHeadlineValue(format, shown)}</bdi>
    </span>
  )
}
