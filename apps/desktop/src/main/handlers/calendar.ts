import { checkPostMove } from '@vellora/records/calendar/calendar-drag.ts'
import { checkCalendarWindow } from '@vellora/records/core/calendar-days.ts'
import type { PageChange } from '@vellora/records/people/live-updates.ts'
import type { Remove } from '../../base/listeners.ts'
import type { CalendarSource } from '../../calendar/calendar-source.ts'
import { CALENDAR_CHANNELS } from '../../calendar/window-calls.ts'
import type { HomeKeeper } from '../../home/home-keeper.ts'
import { argumentBy, checked, postIdOf } from '../window-calls/arguments.ts'
import { handlersOf } from '../window-calls/handlers-of.ts'
import { passingOnTo } from '../window-calls/passing-on.ts'
import { answeringFrom } from '../window-calls/reading.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'

type PageChanges = Pick<HomeKeeper, 'onPageChanged'>

const RELAYED: readonly PageChange[] = ['posts', 'pipelines', 'channels', 'page', 'library']

export function serveCalendar(link: WindowLink, source: CalendarSource | undefined, home: PageChanges): void {
  link.handleWindowCalls(calendarHandlers(source))
  relayCalendarChanges(home, link.tellEveryWindow)
}

export function calendarHandlers(source: CalendarSource | undefined) {
  return handlersOf(CALENDAR_CHANNELS, {
    read: answeringFrom(source)('read the Calendar', (calendar, typedFrom, typedUntil) => {
      const { from, until } = checked(
        checkCalendarWindow(typedFrom, typedUntil),
        'That is not a window of the Calendar.',
      )
      return calendar.read(new Date(from).toISOString(), new Date(until).toISOString())
    }),
    // A wrong Page id is refused as a wrong Post, since the two name the Post together.
    ...passingOnTo(source)({
      move: ['move the Post', postIdOf, postIdOf, argumentBy(checkPostMove, String)],
    }),
  })
}

export function relayCalendarChanges(
  home: PageChanges,
  tellEveryWindow: WindowLink['tellEveryWindow'],
): Remove {
  return home.onPageChanged(changed => {
    if (RELAYED.includes(changed.change)) tellEveryWindow(CALENDAR_CHANNELS.changed, changed)
  })
}
