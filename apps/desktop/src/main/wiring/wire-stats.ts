import { onlineStats } from '../../stats/stats-source.ts'
import { serveStats } from '../handlers/stats.ts'
import { serveStatsExport } from '../handlers/stats-export.ts'
import type { WiringContext } from './context.ts'

export function wireStats({ link, fromOnline, runtime }: WiringContext): void {
  serveStats(link, fromOnline(onlineStats))
  serveStatsExport(link, runtime)
}
