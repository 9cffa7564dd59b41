import type { Calendar, CalendarPage, CalendarPipeline } from '@vellora/records/calendar/calendar.ts'
import { PLATFORMS, type Platform } from '@vellora/records/channels/channel.ts'

export type CalendarFilterOptions = {
  readonly platforms: readonly Platform[]
  readonly noChannel: boolean
  readonly pipelines: readonly CalendarPipeline[]
  readonly pages: readonly CalendarPage[]
}

/** What the Calendar of one Page, or of every Page, can be narrowed to. */
export function calendarFilterOptions(data: Calendar, pageId: string | undefined): CalendarFilterOptions {
  const pipelines = data.pipelines.filter(pipeline => !pageId || pipeline.pageId === pageId)
  const used = new Set(pipelines.flatMap(({ channels }) => channels.map(({ platform }) => platform)))
  return {
    platforms: PLATFORMS.filter(platform => used.has(platform)),
    noChannel: pipelines.some(({ channels }) => channels.length === 0),
    pipelines,
    pages: data.pages.filter(({ id }) => !pageId || id === pageId),
  }
}
