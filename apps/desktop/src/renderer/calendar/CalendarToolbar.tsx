import { CALENDAR_STATE_FILTERS, type CalendarFilters } from '@vellora/records/calendar/calendar.ts'
import { type Platform, platformName } from '@vellora/records/channels/channel.ts'
import { t } from '@vellora/records/core/words.ts'
import { guideTarget } from '../guides/guide-targets.ts'
import { Button } from '../kit/controls/Button.tsx'
import { Segmented } from '../kit/controls/Segmented.tsx'
import { Toolbar } from '../kit/display/PageHeader.tsx'
import { PlatformMark } from '../kit/display/PlatformMark.tsx'
import { type CalendarGrouping, type CalendarView, NO_CHANNEL_COLUMN } from '../logic/calendar.ts'
import { calendarRangeTitle } from '../logic/dates.ts'
import { postStateTone } from '../logic/posts/post-kinds.ts'
import { CalendarFilterMenu, type FilterOption } from './CalendarFilterMenu.tsx'
import type { CalendarFilterOptions } from './filter-options.ts'
import { PageMark } from './PageMark.tsx'

type FiltersProps = {
  readonly filters: CalendarFilters
  readonly options: CalendarFilterOptions
  readonly onFilters: (filters: CalendarFilters) => void
}

type ToolbarProps = FiltersProps & {
  readonly view: CalendarView
  readonly anchor: string
  readonly grouping: CalendarGrouping
  readonly groupings: readonly CalendarGrouping[]
  readonly onToday: () => void
  readonly onStep: (step: -1 | 1) => void
  readonly onView: (view: CalendarView) => void
  readonly onGrouping: (grouping: CalendarGrouping) => void
}

type ChannelChoice = Platform | typeof NO_CHANNEL_COLUMN

export function CalendarToolbar({
  view,
  anchor,
  grouping,
  groupings,
  onToday,
  onStep,
  onView,
  onGrouping,
  ...menus
}: ToolbarProps) {
  const views = [
    { id: 'week', label: t('Week'), previous: t('Previous week'), next: t('Next week') },
    { id: 'month', label: t('Month'), previous: t('Previous month'), next: t('Next month') },
    { id: 'day', label: t('Day'), previous: t('Previous day'), next: t('Next day') },
  ] as const
  const steps = views.find(({ id }) => id === view)
  const groupingNames = { page: t('By Page'), platform: t('By platform') }
  return (
    <Toolbar
      end={
        <>
          {view === 'day' && groupings.length > 1 && (
            <Segmented
              label={t('Group Day by')}
              options={groupings.map(id => ({ id, label: groupingNames[id] }))}
              value={grouping}
              onChange={onGrouping}
            />
          )}
          <Segmented
            {...guideTarget('calendar.views')}
            label={t('View')}
            options={views}
            value={view}
            onChange={onView}
          />
          <FilterMenus {...menus} />
        </>
      }
    >
      <Button size="sm" onClick={onToday}>
        {t('Today')}
      </Button>
      <span className="cal-steps">
        <Button
          size="sm"
          variant="ghost"
          icon="chevronLeft"
          aria-label={steps?.previous}
          onClick={() => onStep(-1)}
        />
        <Button
          size="sm"
          variant="ghost"
          icon="chevronRight"
          aria-label={steps?.next}
          onClick={() => onStep(1)}
        />
      </span>
      <h2 className="vl-title-3" aria-live="polite">
        {calendarRangeTitle(view, anchor)}
      </h2>
    </Toolbar>
  )
}

function FilterMenus({ filters, options, onFilters }: FiltersProps) {
  const channels = options.platforms.map(
    (value): FilterOption<ChannelChoice> => ({
      value,
      name: platformName(value),
      mark: <PlatformMark platform={value} size="sm" decorative />,
    }),
  )
  return (
    <>
      <CalendarFilterMenu<ChannelChoice>
        label={t('Channels')}
        options={
          options.noChannel ? [...channels, { value: NO_CHANNEL_COLUMN, name: t('No Channel') }] : channels
        }
        chosen={filters.noChannel ? [...filters.platforms, NO_CHANNEL_COLUMN] : filters.platforms}
        onChange={chosen =>
          onFilters({
            ...filters,
            platforms: chosen.filter(value => value !== NO_CHANNEL_COLUMN),
            noChannel: chosen.includes(NO_CHANNEL_COLUMN),
          })
        }
      />
      <CalendarFilterMenu
        label={t('Pipelines')}
        options={options.pipelines.map(({ id, name, pageId }) => ({
          value: id,
          name,
          mark: <PageMark page={options.pages.find(page => page.id === pageId)} />,
        }))}
        chosen={filters.pipelines}
        onChange={pipelines => onFilters({ ...filters, pipelines })}
      />
      <CalendarFilterMenu
        label={t('States')}
        options={CALENDAR_STATE_FILTERS.map(filter => ({
          value: filter.id,
          name: t(filter.label),
          tone: postStateTone(filter.states[0]),
        }))}
        chosen={filters.states}
        onChange={states => onFilters({ ...filters, states })}
      />
    </>
  )
}
