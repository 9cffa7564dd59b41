import { weekdaysDrawn } from '@vellora/records/core/calendar-days.ts'
import { t } from '@vellora/records/core/words.ts'
import {
  BEST_TIMES_LEVELS,
  type BestTimesCell,
  type BestTimesMap,
} from '@vellora/records/stats/best-times-map.ts'
import { formatHeadlineValue } from '@vellora/records/stats/stats-headline.ts'
import { guideTarget } from '../guides/guide-targets.ts'
import { classNames } from '../kit/class-names.ts'
import { SectionHead } from '../kit/display/PageHeader.tsx'
import {
  bestTimeCellWords,
  bestTimesLead,
  hourWords,
  postCountWords,
  weekdayWords,
} from '../logic/stats-words.ts'
import { StatsFailed, StatsSkeleton } from './StatsSkeleton.tsx'
import { type StatsChoices, useStatsRead } from './stats-read.ts'

const LEVEL_CLASSES = Array.from({ length: BEST_TIMES_LEVELS }, (_, level) => `st-hm-l${level}`)

export function BestTimes({ page, days, platform, pipeline }: StatsChoices) {
  const { last, failure, busy, still } = useStatsRead(
    'stats.best',
    () => window.vellora.stats.bestTimes(page.id, days, platform, pipeline?.id ?? null),
    [page.id, days, platform, pipeline?.id],
    pipeline?.name,
  )
  if (failure) {
    return (
      <section aria-label={t('Best times')}>
        <SectionHead title={t('Best times')} />
        <StatsFailed title={t('Best times did not open')} failure={failure} />
      </section>
    )
  }
  if (!last) return <StatsSkeleton part="best" words={t('Opening Best times…')} />
  return <BestTimesMapView map={last.value.map} pipelineName={last.pipelineName} busy={busy} still={still} />
}

type MapProps = {
  readonly map: BestTimesMap
  readonly pipelineName: string | null
  readonly busy: boolean
  readonly still: boolean
}

export function BestTimesMapView({ map, pipelineName, busy, still }: MapProps) {
  const cells = map.rows.flat()
  const ranked = cells
    .filter(cell => cell.rank !== null)
    .sort((one, other) => Number(one.rank) - Number(other.rank))
  const title = (
    <span {...guideTarget('stats.best')}>
      {t('Best times')}
      {pipelineName && map.pipeline && (
        <>
          {' '}
          <bdi className="st-best-pipe vl-muted">{pipelineName}</bdi>
        </>
      )}
    </span>
  )
  return (
    <section
      className="st-best"
      aria-label={t('Best times')}
      aria-busy={busy}
      data-days={map.days}
      data-platform={map.platform}
      data-pipeline={map.pipeline ?? 'all'}
    >
      <SectionHead title={title} lead={<span className="st-best-note">{bestTimesLead(map)}</span>} />
      <div className="st-best-card vl-card">
        <div>
          <table className={classNames('st-hm vl-small', !still && 'st-arrives')}>
            <thead>
              <tr>
                <th scope="col">
                  <span className="vl-unseen">{t('Day')}</span>
                </th>
                {map.rows[0]?.map(({ hour }) => (
                  <th
                    key={hour}
                    scope="col"
                    className={classNames('st-hm-hl', hour % 3 !== 0 && 'st-hm-hl-minor')}
                  >
                    <span aria-hidden>{hour}</span>
                    <span className="vl-unseen">{hourWords(hour)}</span>
                  </th>
                ))}
              </tr>
            </thead>
            <tbody>
              {weekdaysDrawn().map(weekday => (
                <tr key={weekday}>
                  <th scope="row">{weekdayWords(weekday)}</th>
                  {map.rows[weekday]?.map(cell => (
                    <BestTimesCellView key={cell.hour} cell={cell} />
                  ))}
                </tr>
              ))}
            </tbody>
          </table>
          <p className="st-hm-legend vl-small vl-muted">
            <span>
              {t('Lower')}
              {LEVEL_CLASSES.map(level => (
                <i key={level} className={level} />
              ))}
              {t('Higher Engagement rate')}
            </span>
            <span>
              <i className="st-hm-slot" />
              {t('Your Slots')}
            </span>
            {cells.some(cell => cell.posts > 0 && cell.rate === null) && (
              <span>
                <i className="st-hm-na" />
                {t('n/a: no Engagement rate yet')}
              </span>
            )}
          </p>
        </div>
        <div className="st-best-top">
          <h3>
            <b>{t('Best hours')}</b> <span className="vl-muted">{t('by Engagement rate')}</span>
          </h3>
          {ranked.length === 0 ? (
            <p className="vl-muted">{t('The best hours are numbered once a Post has an Engagement rate.')}</p>
          ) : (
            <ol>
              {ranked.map(cell => (
                <BestHourItem key={cell.rank} cell={cell} />
              ))}
            </ol>
          )}
        </div>
      </div>
    </section>
  )
}

export function BestTimesCellView({ cell }: { readonly cell: BestTimesCell }) {
  const { posts, level, rank, slots } = cell
  const words = bestTimeCellWords(cell)
  const unrated = posts > 0 ? 'st-hm-na' : 'st-hm-empty'
  return (
    <td
      className={classNames(
        'st-hm-cell',
        level === null ? unrated : LEVEL_CLASSES[level],
        slots.length > 0 && 'st-hm-slot',
        rank !== null && 'st-hm-top',
      )}
      title={words}
      data-posts={posts}
    >
      {rank !== null && <span aria-hidden>{rank}</span>}
      {(posts > 0 || slots.length > 0) && <span className="vl-unseen">{words}</span>}
    </td>
  )
}

export function BestHourItem({
  cell: { rank, weekday, hour, posts, slots, rate },
}: {
  readonly cell: BestTimesCell
}) {
  return (
    <li className="st-best-item">
      <span className="st-best-rank vl-small" aria-hidden>
        {rank}
      </span>
      <b>
        <span className="vl-unseen">{t('Best hour {rank}', { rank: Number(rank) })}: </span>
        {weekdayWords(weekday)} {hourWords(hour)}
      </b>
      <span className="st-best-more vl-small vl-muted">
        {postCountWords(posts)}
        {slots.length > 0 && t(' · Your Slot: {slots}', { slots: slots.join(', ') })}
      </span>
      <b className="vl-tabular">
        {formatHeadlineValue('rate', Number(rate))}
        <span className="vl-unseen"> {t('Engagement rate')}</span>
      </b>
    </li>
  )
}
