/*
 * Draws the row of choices above the stats and reports each change upwards. It holds no choice
 * itself: the controls show what `choices` says and a press only calls a handler, so nothing moves
 * until the parent passes new choices. The same `choices` go whole to the export menu. A Pipeline
 * can be cleared here, through the chip, but not chosen.
 */
import { FEED_TABS, type FeedTab } from '@vellora/records/calendar/feed-tabs.ts'
import { type Platform, platformName } from '@vellora/records/channels/channel.ts'
import { t } from '@vellora/records/core/words.ts'
import { STATS_PERIODS, type StatsPeriod, type StatsPlatform } from '@vellora/records/stats/stats-headline.ts'
import { Button } from '../kit/controls/Button.tsx'
import { Segmented } from '../kit/controls/Segmented.tsx'
import { Icon } from '../kit/display/Icon.tsx'
import { Toolbar } from '../kit/display/PageHeader.tsx'
import { PlatformMark } from '../kit/display/PlatformMark.tsx'
import { useNow } from '../kit/state/use-now.ts'
import { feedTabName, lastDaysWords, storyPlatformsOf } from '../logic/stats-table.ts'
import { updatedAgoWords } from '../logic/stats-words.ts'
import { StatsExportMenu } from './StatsExportMenu.tsx'
import type { StatsChoices } from './stats-read.ts'

type StatsToolbarProps = {
  readonly choices: StatsChoices
  readonly platforms: readonly Platform[]
  readonly updatedAt: string | null
  readonly onDays: (days: StatsPeriod) => void
  readonly onTab: (tab: FeedTab) => void
  readonly onPlatform: (platform: StatsPlatform) => void
  readonly onClearPipeline: () => void
}

export function StatsToolbar({
  choices,
  platforms,
  updatedAt,
  onDays,
  onTab,
  onPlatform,
  onClearPipeline,
}: StatsToolbarProps) {
  const { days, tab, platform, pipeline } = choices
  // The age in the words is reckoned from the moment that `useNow` gives. Empty words leave out
  // the whole line, clock icon included.
  const updated = updatedAgoWords(updatedAt, useNow())
  // The list depends on the tab as well as on the given platforms. The switch is drawn only for
  // two or more: with one platform, it and "All platforms" would be the same choice. Two platforms
  // make three options, with `all` first.
  const offered = storyPlatformsOf(platforms, tab).map(id => ({
    id,
    label: platformName(id),
    title: platformName(id),
    mark: (
      <span className="st-mark" aria-hidden>
        <PlatformMark platform={id} size="sm" />
      </span>
    ),
  }))
  const end = (
    <>
      {updated && (
        <span className="st-upd vl-small vl-muted">
          <Icon name="clock" size={14} />
          {updated}
        </span>
      )}
      <StatsExportMenu {...choices} />
    </>
  )
  return (
    <Toolbar className="st-tools" end={end}>
      <Segmented
        label={t('Period')}
        options={STATS_PERIODS.map(id => ({ id, label: lastDaysWords(id) }))}
        value={days}
        onChange={onDays}
      />
      <Segmented
        label={t('Show')}
        options={FEED_TABS.map(id => ({ id, label: feedTabName(id) }))}
        value={tab}
        onChange={onTab}
      />
      {offered.length > 1 && (
        <Segmented<StatsPlatform>
          label={t('Platform')}
          options={[{ id: 'all', label: t('All platforms') }, ...offered]}
          value={platform}
          onChange={onPlatform}
        />
      )}
      {pipeline && <PipelineFilterChip name={pipeline.name} onClear={onClearPipeline} />}
    </Toolbar>
  )
}

export function PipelineFilterChip({
  name,
  onClear,
}: {
  readonly name: string
  readonly onClear: () => void
}) {
  // The visible text is just the name, so the label for screen readers has to say what a press
  // does. `bdi` keeps a name written in the other direction from disturbing the text around it.
  return (
    <Button
      className="st-chip"
      size="sm"
      icon="pipeline"
      iconRight="x"
      title={t('Show all Pipelines')}
      aria-label={t('Showing only {name}. Show all Pipelines', { name })}
      onClick={onClear}
    >
      <bdi className="vl-truncate">{name}</bdi>
    </Button>
  )
}
