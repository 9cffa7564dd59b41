import type { CalendarPage } from '@vellora/records/calendar/calendar.ts'
import { PageTile } from '../shared/pictures/PageTile.tsx'

export function PageMark({ page }: { readonly page: CalendarPage | undefined }) {
  return page && <PageTile className="cal-page-mark" name={page.name} colour={page.colour} page={page} />
}
