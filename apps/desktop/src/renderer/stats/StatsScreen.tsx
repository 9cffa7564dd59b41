/*
 * Holds the choices of the Stats screen (period, tab, platform and Pipeline) and hands them to the
 * parts that use them. The headline is read here, while the Pipeline cards and the Post table each
 * do their own reading, so one can fail while the others stay. The toolbar and the cards change
 * the choices through the setters they are given.
 */
import { DEFAULT_FEED_TAB } from '@vellora/records/calendar/feed-tabs.ts'
import { t } from '@vellora/records/core/words.ts'
import type { StatsPlatform } from '@vellora/records/stats/stats-headline.ts'
import { type ReactNode, useDeferredValue, useState } from 'react'
import { PageHeader } from '../kit/display/PageHeader.tsx'
import { prefersReducedMotion } from '../kit/motion/use-reduced-motion.ts'
import { DEFAULT_STATS_PERIOD_DAYS, shownPlatformOf } from '../logic/stats-table.ts'
import { PLATFORM_NUMBERS_NOTE } from '../logic/stats-words.ts'
import { useChosenPage, useFrame, useScreenTarget } from '../shared/frame/frame-context.ts'
import { useRepressEntry } from '../shared/frame/section-repress.ts'
import { BestTimes } from './BestTimes.tsx'
import { ByPipeline } from './ByPipeline.tsx'
import { HeadlineNumbers } from './HeadlineNumbers.tsx'
import { PostTable } from './PostTable.tsx'
import { StatsFailed, StatsSkeleton } from './StatsSkeleton.tsx'
import { StatsToolbar } from './StatsToolbar.tsx'
import { type ChosenPipeline, type StatsChoices, useStatsRead } from './stats-read.ts'
import './StatsScreen.css'

const COUNT_UP_MS = 700
const GLIDE_MS = 350

export function StatsScreen() {
  const page = useChosenPage()
  const { target } = useFrame()
  // The target counts here only for the first render; later ones arrive through `useScreenTarget`
  // below.
  const [days, setDays] = useState(target?.period ?? DEFAULT_STATS_PERIOD_DAYS)
  const [tab, setTab] = useState(DEFAULT_FEED_TAB)
  const [platformChoice, setPlatform] = useState<StatsPlatform>('all')
  const [pipeline, setPipeline] = useState<ChosenPipeline | null>(null)
  // Asked once, so a change of the motion setting reaches the counting numbers only when the
  // screen is opened again.
  const [moves] = useState(() => !prefersReducedMotion())
  // The platform picked and the platform shown are kept apart: the tab may call for another one,
  // and the pick is still there when the tab changes back.
  const platform = shownPlatformOf(platformChoice, tab)
  const choices = { page, days, tab, platform, pipeline }
  const clearPipeline = () => setPipeline(null)

  // A target without a period changes nothing. One with a period also resets the tab, platform and
  // Pipeline, so that an earlier choice does not narrow what it leads to.
  useScreenTarget(({ period }) => {
    if (!period) return
    setDays(period)
    setTab(DEFAULT_FEED_TAB)
    setPlatform('all')
    clearPipeline()
  })
  // There is something to close only while a Pipeline is chosen.
  useRepressEntry(pipeline ? { close: clearPipeline } : undefined)

  const { last, failure, busy, still } = useStatsRead(
    'stats.headline',
    () => window.vellora.stats.headline(page.id, days, platform, pipeline?.id ?? null, tab),
    [page.id, days, platform, tab, pipeline?.id],
  )

  // The toolbar needs the platforms and the update time from the first answer, so it waits for
  // that. A later failure replaces only the numbers and leaves the toolbar, so other choices can
  // still be made.
  return (
    <div className="st-screen">
      <PageHeader title={t('Stats')} tight />
      {!last && failure && (
        <StatsFailed
          className="st-failed st-failed-in"
          title={t('The headline numbers did not open')}
          failure={failure}
        />
      )}
      {!last && !failure && <StatsSkeleton part="headline" words={t('Opening Stats…')} />}
      {last && (
        <>
          <StatsToolbar
            choices={choices}
            platforms={last.value.platforms}
            updatedAt={last.value.headline.updatedAt}
            onDays={setDays}
            onTab={setTab}
            onPlatform={setPlatform}
            onClearPipeline={clearPipeline}
          />
          {failure ? (
            <StatsFailed title={t('The headline numbers did not update')} failure={failure} />
          ) : (
            <HeadlineNumbers
              headline={last.value.headline}
              firstMs={moves && !still ? COUNT_UP_MS : 0}
              glideMs={moves ? GLIDE_MS : 0}
              busy={busy}
            />
          )}
        </>
      )}
      <StatsBody choices={choices} onPick={setPipeline} />
      <p className="st-source vl-small vl-muted vl-measure">{t(PLATFORM_NUMBERS_NOTE)}</p>
    </div>
  )
}

export function StatsBody({
  choices,
  onPick,
}: {
  readonly choices: StatsChoices
  readonly onPick: (pipeline: ChosenPipeline | null) => void
}) {
  return (
    <div className="st-body">
      <ByPipeline choices={choices} onPick={onPick} />
      <PostTable {...choices} />
      <Later>{choices.tab !== 'stories' && <BestTimes {...choices} />}</Later>
    </div>
  )
}

/** For what lies below the window's edge: what is in sight is painted first. */
function Later({ children }: { readonly children: ReactNode }) {
  // Gives false on the first render and true in a deferred one right after it, so the children do
  // not hold up the first painting.
  return useDeferredValue(true, false) && children
}
