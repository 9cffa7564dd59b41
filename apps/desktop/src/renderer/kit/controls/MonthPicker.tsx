/*
 * Draws one month as a grid of days with buttons to step between months. It keeps no day of its
 * own: keys and step buttons report a new `active` day through `onActive`, the parent passes it
 * back, and the layout effect then moves the focus if it should follow. Clicks, Enter and Space go
 * through one check against `earliest` before a day is picked. One cell at a time, the active one,
 * can be reached with Tab.
 */
import { dayWords } from '@vellora/records/core/calendar-days.ts'
import { t } from '@vellora/records/core/words.ts'
import { type KeyboardEvent, useLayoutEffect, useRef } from 'react'
import { classNames } from '../class-names.ts'
import { Icon } from '../display/Icon.tsx'
import { isRightToLeft } from '../focus/presses.ts'
import {
  dayAfterKey,
  hasMonthBefore,
  longDayText,
  monthAway,
  monthTitle,
  weekdayNames,
  weeksOfMonth,
} from './month-days.ts'

type MonthPickerProps = {
  readonly titleId: string
  /** The day that holds the keyboard focus in the grid; its month is the one shown. */
  readonly active: string
  /**
   * Moves the active day without choosing it.
   */
  readonly onActive: (day: string) => void
  readonly chosen: string | undefined
  readonly today: string
  readonly earliest: string | undefined
  readonly onPick: (day: string) => void
}

export function MonthPicker({
  titleId,
  active,
  onActive,
  chosen,
  today,
  earliest,
  onPick,
}: MonthPickerProps) {
  const grid = useRef<HTMLTableElement>(null)
  // Set by a key that moves the day and read after the render. A step button leaves it false, so
  // the focus stays on that button for the next press.
  const focusFollows = useRef(false)
  const canStepBack = hasMonthBefore(active, earliest)

  // A step button that has just been disabled drops the focus, and keys with it.
  useLayoutEffect(() => {
    // With no element focused at all, the focus counts as lost too.
    const isLost = !canStepBack && (document.activeElement?.matches('body, :disabled') ?? true)
    // This has to wait for the render: a day in another month has no cell before it.
    if (focusFollows.current || isLost) dayElement(grid.current, active)?.focus()
    focusFollows.current = false
  }, [active, canStepBack])

  function pick(day: string) {
    // A refused cell is marked with `aria-disabled`, which does not stop clicks, so the check
    // belongs here.
    if (!isRefused(day)) onPick(day)
  }

  function isRefused(day: string): boolean {
    // Days compare as text, which works because year, month and day stand in that order at a fixed
    // width: '2024-05-09' < '2024-05-10'. The earliest day itself is allowed, and without one
    // nothing is refused.
    return earliest !== undefined && day < earliest
  }

  function onKeyDown(event: KeyboardEvent) {
    if (event.key === 'Enter' || event.key === ' ') {
      pick(active)
    } else {
      const next = dayAfterKey(event.key, active, earliest, isRightToLeft())
      // Keys without a move, such as Tab and Escape, bubble on to whatever holds the grid.
      if (next === undefined) return
      // When the day stays the same, the effect may not run to clear the flag, and a later step
      // button would then lose the focus to the grid.
      focusFollows.current = next !== active
      onActive(next)
    }
    // Reached for handled keys, even if the day was refused or did not move, so Space and the
    // arrows do not scroll the page.
    event.preventDefault()
    event.stopPropagation()
  }

  return (
    <>
      <div className="vl-date-head">
        <button
          type="button"
          className="vl-date-step"
          aria-label={t('Previous month')}
          disabled={!canStepBack}
          onClick={() => onActive(monthAway(active, -1, earliest))}
        >
          <Icon name="chevronLeft" size={18} />
        </button>
        <span id={titleId} className="vl-date-month" aria-live="polite">
          {monthTitle(active)}
        </span>
        <button
          type="button"
          className="vl-date-step"
          aria-label={t('Next month')}
          onClick={() => onActive(monthAway(active, 1, earliest))}
        >
          <Icon name="chevronRight" size={18} />
        </button>
      </div>
      {/* biome-ignore lint/a11y/noNoninteractiveElementToInteractiveRole: a table is what a grid of days is */}
      <table ref={grid} className="vl-date-grid" role="grid" aria-labelledby={titleId} onKeyDown={onKeyDown}>
        <thead>
          <tr>
            {weekdayNames().map(({ weekday, weekdayLong }) => (
              <th key={weekdayLong} scope="col" abbr={weekdayLong}>
                {weekday}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {weeksOfMonth(active).map(week => (
            <tr key={week.find(Boolean)}>
              {week.map((day, place) =>
                day === undefined ? (
                  <td key={place} />
                ) : (
                  // biome-ignore lint/a11y/useKeyWithClickEvents: the grid hears the keys
                  <td
                    key={day}
                    // biome-ignore lint/a11y/noNoninteractiveElementToInteractiveRole: a cell of that grid
                    role="gridcell"
                    data-day={day}
                    tabIndex={day === active ? 0 : -1}
                    aria-label={longDayText(day)}
                    aria-selected={day === chosen}
                    aria-current={day === today ? 'date' : undefined}
                    aria-disabled={isRefused(day) || undefined}
                    className={classNames(
                      'vl-date-day',
                      day === today && 'is-today',
                      day === chosen && 'is-chosen',
                      isRefused(day) && 'is-refused',
                    )}
                    onClick={() => pick(day)}
                  >
                    {dayWords(day).date}
                  </td>
                ),
              )}
            </tr>
          ))}
        </tbody>
      </table>
    </>
  )
}

function dayElement(grid: HTMLElement | null, day: string): HTMLElement | null | undefined {
  // Gives nothing when the grid is not mounted or the day is not in the month drawn.
  return grid?.querySelector<HTMLElement>(`[data-day="${day}"]`)
}
