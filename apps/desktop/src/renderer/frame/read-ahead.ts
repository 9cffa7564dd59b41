import { clockInZone } from '@vellora/records/core/calendar-days.ts'
import { calendarQuestion } from '../calendar/calendar-read.ts'
import { readAhead } from '../kit/state/reader.ts'
import { libraryBeginning, libraryLayoutSettings } from '../library/library-read.ts'
import { localTimeZone } from '../logic/dates.ts'

export async function readCalendarAhead(): Promise<void> {
  const { day } = clockInZone(Date.now(), localTimeZone())
  await readAhead(calendarQuestion('week', day))
  await readAhead(calendarQuestion('month', day))
}

export async function readLibraryAhead(pageId: string): Promise<void> {
  await Promise.all([readAhead(libraryBeginning(pageId)), readAhead(libraryLayoutSettings())])
}
