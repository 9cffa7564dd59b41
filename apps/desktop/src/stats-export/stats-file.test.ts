/*
 * Tests the export's text builders (sheet XML, sheet names, column widths and the HTML page) and
 * the reader that refuses malformed reports. One small table and report serve as the base, and
 * tests spread changes over copies instead of altering them.
 */
import { type ReportTable, readStatsReport, type StatsReport } from '@vellora/records/stats/stats-report.ts'
import { expect, test } from 'vitest'
import { escapeXml, widthOf } from './cells.ts'
import { statsReportHtml } from './report-page.ts'
import { sheetNames, sheetXml } from './workbook.ts'

const table: ReportTable = {
  title: 'Posts',
  sheet: 'Posts',
  lead: ['Last 7 days'],
  inPdf: true,
  columns: [
    { label: 'Post', style: 'text' },
    { label: 'Rate', style: 'rate', inPdf: false },
  ],
  rows: [
    [
      { text: '=1+1 <b>', number: 2 },
      { text: '5.2%', number: 0.052 },
    ],
  ],
}
const report: StatsReport = {
  language: 'en',
  fileName: 'Stats',
  title: 'Page',
  subtitle: '',
  made: '',
  figures: [],
  charts: [],
  tables: [table],
  note: '',
}
const withBar = (value: number, color: string) => ({
  charts: [{ title: '', wide: false, legend: [], bars: [{ label: '', text: '', value, color }] }],
})

test('a sheet keeps numbers as numbers and a caption that looks like a formula as text', () => {
  const xml = sheetXml(table, false, 'Page')
  // The title takes row 1, the lead row 2, row 3 stays empty and the header is row 4, so data
  // begins in row 5. This cell has a number too, but its text column makes it an inline string.
  expect(xml).toContain('<c r="A5" t="inlineStr"><is><t xml:space="preserve">=1+1 &lt;b&gt;</t>')
  expect(xml).toContain('<c r="B5" s="3"><v>0.052</v></c>')
  expect(xml).toContain('ySplit="4" topLeftCell="A5"')
  expect(escapeXml('\f\ud800😀&amp;')).toBe('😀&amp;amp;')
})

// Names are compared without regard to case, after characters that XML forbids are dropped. The
// limit of 31 characters includes the counter, so the second long name keeps 29 letters before "
// 2".
test.each([
  [
    ['Posts', 'posts', 'Po\fsts'],
    ['Posts', 'posts 2', 'Posts 3'],
  ],
  [
    ['[?]', "''"],
    ['Sheet 1', 'Sheet 2'],
  ],
  [[`${'a'.repeat(30)}'s`], ['a'.repeat(30)]],
  [
    ['a'.repeat(31), 'a'.repeat(40)],
    ['a'.repeat(31), `${'a'.repeat(29)} 2`],
  ],
])('the sheets %j are named %j', (wanted, names) => {
  expect(sheetNames(wanted)).toEqual(names)
})

test('a column is wide enough for its dates, which would show as "####"', () => {
  const columns = [{ label: 'Published', style: 'date' }] as const
  // By label and text alone the width would be 9 + 2 = 11. A number in a date column is measured
  // as 16 characters, which gives 18.
  const width = widthOf({ ...table, columns, rows: [[{ text: '1 Dec', number: 46357.5 }]] }, 0)
  expect(width).toBeGreaterThan('2026-12-01 12:00'.length)
})

test('the page escapes its texts and leaves out the columns that are not for it', () => {
  const html = statsReportHtml(report, {})
  expect(html).toContain('=1+1 &lt;b&gt;')
  expect(html).not.toContain('5.2%')
})

test.each([
  ['no tables', { tables: [] }],
  ['a short row', { tables: [{ ...table, rows: [[{ text: '' }]] }] }],
  ['a colour that is none', withBar(1, 'red"><i')],
  ['a negative bar', withBar(-1, '#aabbcc')],
  ['another language', { language: 'fr' }],
])('a report with %s is refused', (_, change) => {
  // The unchanged report is accepted, so the refusal below comes from the change.
  expect(readStatsReport(report)).toEqual(report)
  expect(readStatsReport({ ...report, ...change })).toBeUndefined()
})
