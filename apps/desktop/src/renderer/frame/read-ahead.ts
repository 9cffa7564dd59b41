import { clockInZone } from '@vellora/records/core/calendar-days.ts'
import { calendarQuestion } from '../calendar/calendar-read.ts'
import { readAhead } from '../kit/state/reader.ts'
import { libraryBeginning, libraryLayoutSettings } from '../library/library-read.ts'
import { localTimeZone } from '../logic/dates.ts'

/** Asks for what the next screens show first, one answer after the other. */
export async function readScreensAhead(pageId: string | undefined): Promise<void> {
  const { day } = clockInZone(Date.now(), localTimeZone())
  await readAhead(calendarQuestion('week', day))
  await readAhead(calendarQuestion('month', day))
  await readAhead(libraryLayoutSettings())
  if (pageId) await readAhead(libraryBeginning(pageId))
}
