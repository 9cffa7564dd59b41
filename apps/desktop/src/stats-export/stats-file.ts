/*
 * Turns a report into the bytes of the file to save. A workbook is built directly, while for a PDF
 * the fonts are loaded, the HTML page is written and the passed-in print function makes the bytes.
 */
import { readdir, readFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { ReportFormat, StatsReport } from '@vellora/records/stats/stats-report.ts'
import { type ReportFonts, statsReportHtml } from './report-page.ts'
import { statsWorkbook } from './workbook.ts'

export const EXPORT_ENDINGS = { pdf: '.pdf', xlsx: '.xlsx' } as const
export const EXPORT_FILTERS = {
  pdf: [{ name: 'PDF', extensions: ['pdf'] }],
  xlsx: [{ name: 'Excel', extensions: ['xlsx'] }],
} as const

export type PdfDeps = {
  readonly fonts: () => Promise<ReportFonts>
  readonly printPdf: (html: string) => Promise<Uint8Array>
}

export async function statsBytesOf(
  report: StatsReport,
  format: ReportFormat,
  deps: PdfDeps,
): Promise<Uint8Array> {
  // The fonts are loaded on the PDF path only; a workbook does not touch deps.
  return format === 'xlsx'
    ? statsWorkbook(report)
    : deps.printPdf(statsReportHtml(report, await deps.fonts()))
}

/** The window's own fonts, from its built assets. Without them the page uses the system's. */
export async function reportFonts(assetsFolder: string): Promise<ReportFonts> {
  // A folder that cannot be read counts as empty, so both fonts are undefined and the export goes
  // on.
  const names = await readdir(assetsFolder).catch(() => [])
  const read = (start: string) => {
    // Just the start and the ending are matched, so the part between them may change from build to
    // build.
    const name = names.find(each => each.startsWith(start) && each.endsWith('.woff2'))
    return name && readFile(join(assetsFolder, name), 'base64').catch(() => undefined)
  }
  return {
    latin: await read('bricolage-grotesque-latin-opsz-normal-'),
    hebrew: await read('rubik-hebrew-wght-normal-'),
  }
}
