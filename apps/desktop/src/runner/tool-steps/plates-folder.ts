import { join } from 'node:path'
import { readIfThere } from '../../files/read-if-there.ts'

export const GROK_REPORT_FILE = 'grok-report.md'

/** In characters. */
const GROK_REPORT_MOST = 20_000

/** What Grok said of the plates that it painted; nothing when it left no report. */
export async function readGrokReport(platesFolder: string): Promise<string | undefined> {
  const report = await readIfThere(join(platesFolder, GROK_REPORT_FILE))
  return report === undefined ? undefined : grokReportText(report.toString('utf8')) || undefined
}

export function grokReportText(report: string): string {
  const text = report.replace(/\r\n?/g, '\n').trimEnd()
  const characters = [...text]
  if (characters.length <= GROK_REPORT_MOST) return text
  const start = characters.slice(0, GROK_REPORT_MOST).join('').trimEnd()
  return `${start}\n\n(This is the first part of Grok's report. The rest is in the plates repository.)`
}
