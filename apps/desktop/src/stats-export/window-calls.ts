import type { ReportFormat, StatsReport } from '@vellora/records/stats/stats-report.ts'
import { call, tryCall } from '@vellora/records/window/window-call.ts'

/** The window's calls that save Stats as a file. */
export const STATS_EXPORT_CHANNELS = {
  /** Answers null when the save dialog was closed. */
  save: tryCall<
    [report: StatsReport, format: ReportFormat],
    { readonly file: string; readonly folder: string } | null
  >('stats-export:save'),
  show: call<[], void>('stats-export:show'),
}
