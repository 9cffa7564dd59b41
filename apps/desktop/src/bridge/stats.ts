import type { FeedTab } from '@vellora/records/calendar/feed-tabs.ts'
import type { StatsPeriod, StatsPlatform } from '@vellora/records/stats/stats-headline.ts'
import type { BridgeHost } from '../runtime/runtime.ts'
import { STATS_CHANNELS } from '../stats/window-calls.ts'
import { family } from './frame.ts'

export function statsApi(host: BridgeHost) {
  const stats = family(host, STATS_CHANNELS)
  return {
    ...stats,
    pipelines: (pageId: string, days: StatsPeriod, platform: StatsPlatform, tab: FeedTab) =>
      stats.pipelines(pageId, days, platform, null, tab),
  }
}
