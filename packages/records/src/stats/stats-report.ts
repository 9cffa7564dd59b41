import { fieldsOf, isNotNegative, isNumber, isOneOf, isString } from '../core/parsed.ts'
import type { Language } from '../core/words.ts'
import { isTextColour } from '../text-style/text-look.ts'
import { CHANGE_DIRECTIONS } from './stats-headline.ts'

export const REPORT_FORMATS = ['pdf', 'xlsx'] as const
export const REPORT_STYLES = ['text', 'count', 'rate', 'seconds', 'date'] as const

export const MOST_TEXT = 2000
export const MOST_LABEL = 200
export const MOST_LONG_LABEL = 400
export const MOST_BARS = 24
export const MOST_LEGEND_KEYS = 12
export const MOST_TABLES = 8
export const MOST_COLUMNS = 16
export const MOST_ROWS = 5000

export type ReportFormat = (typeof REPORT_FORMATS)[number]
export type ReportStyle = (typeof REPORT_STYLES)[number]

export type ReportFigure = {
  readonly label: string
  readonly value: string
  readonly change: string | null
  readonly direction: (typeof CHANGE_DIRECTIONS)[number] | null
  readonly note: string
}
export type ReportKey = { readonly label: string; readonly color: string }
export type ReportBar = ReportKey & { readonly value: number; readonly text: string }
export type ReportChart = {
  readonly title: string
  readonly wide: boolean
  readonly bars: readonly ReportBar[]
  readonly legend: readonly ReportKey[]
}
export type ReportColumn = { readonly label: string; readonly style: ReportStyle; readonly inPdf?: false }
/** The PDF shows `text`; the workbook holds `number` when there is one. */
export type ReportCell = { readonly text: string; readonly number?: number; readonly style?: ReportStyle }
export type ReportTable = {
  readonly title: string
  readonly sheet: string
  readonly lead: readonly string[]
  readonly inPdf: boolean
  readonly columns: readonly ReportColumn[]
  readonly rows: readonly (readonly ReportCell[])[]
}

/** A Page's Stats, worded by the window, ready to be written as a PDF or a workbook. */
export type StatsReport = {
  readonly language: Language
  readonly fileName: string
  readonly title: string
  readonly subtitle: string
  readonly made: string
  readonly figures: readonly ReportFigure[]
  readonly charts: readonly ReportChart[]
  readonly tables: readonly ReportTable[]
  readonly note: string
}

/** One wrong value anywhere refuses the whole report. */
export function readStatsReport(value: unknown): StatsReport | undefined {
  const { language, fileName, title, subtitle, made, note, ...lists } = fieldsOf(value)
  const figures = listOf(lists.figures, 8, readFigure)
  const charts = listOf(lists.charts, 6, readChart)
  const tables = listOf(lists.tables, MOST_TABLES, readTable)
  if (!figures || !charts || !tables?.length || !isOneOf(['en', 'he'], language)) return undefined
  if (!fits(fileName) || !fits(title) || !fits(made)) return undefined
  if (!fits(subtitle, MOST_LONG_LABEL) || !fits(note, MOST_TEXT)) return undefined
  return { language, fileName, title, subtitle, made, figures, charts, tables, note }
}

function readFigure(figure: unknown): ReportFigure | undefined {
  const { label, value, change, direction, note } = fieldsOf(figure)
  if (!fits(label) || !fits(value) || !fits(note, MOST_TEXT)) return undefined
  if (change !== null && !fits(change)) return undefined
  return direction === null || isOneOf(CHANGE_DIRECTIONS, direction)
    ? { label, value, change, direction, note }
    : undefined
}

function readChart(chart: unknown): ReportChart | undefined {
  const { title, wide, ...lists } = fieldsOf(chart)
  const bars = listOf(lists.bars, MOST_BARS, readBar)
  const legend = listOf(lists.legend, MOST_LEGEND_KEYS, key => readKey(key, MOST_LABEL))
  return bars && legend && fits(title) && typeof wide === 'boolean'
    ? { title, wide, bars, legend }
    : undefined
}

function readBar(bar: unknown): ReportBar | undefined {
  const { value, text } = fieldsOf(bar)
  const key = readKey(bar, MOST_LONG_LABEL)
  return key && isNotNegative(value) && fits(text, 100) ? { ...key, value, text } : undefined
}

function readKey(key: unknown, most: number): ReportKey | undefined {
  const { label, color } = fieldsOf(key)
  return fits(label, most) && isTextColour(color) ? { label, color } : undefined
}

function readTable(table: unknown): ReportTable | undefined {
  const { title, sheet, inPdf, ...lists } = fieldsOf(table)
  const lead = listOf(lists.lead, 10, line => (fits(line, MOST_TEXT) ? line : undefined))
  const columns = listOf(lists.columns, MOST_COLUMNS, readColumn)
  const rows = listOf(lists.rows, MOST_ROWS, row => listOf(row, MOST_COLUMNS, readCell))
  if (!lead || !columns?.length || !rows?.every(row => row.length === columns.length)) return undefined
  return fits(title) && fits(sheet) && typeof inPdf === 'boolean'
    ? { title, sheet, lead, inPdf, columns, rows }
    : undefined
}

function readColumn(column: unknown): ReportColumn | undefined {
  const { label, style, inPdf = true } = fieldsOf(column)
  if (!fits(label) || !isOneOf(REPORT_STYLES, style) || typeof inPdf !== 'boolean') return undefined
  return inPdf ? { label, style } : { label, style, inPdf }
}

function readCell(cell: unknown): ReportCell | undefined {
  const { text, number, style } = fieldsOf(cell)
  if (!fits(text, MOST_TEXT) || (number !== undefined && !isNumber(number))) return undefined
  return style === undefined || isOneOf(REPORT_STYLES, style) ? { text, number, style } : undefined
}

function fits(value: unknown, most = MOST_LABEL): value is string {
  return isString(value) && value.length <= most
}

function listOf<Item>(
  value: unknown,
  most: number,
  read: (item: unknown) => Item | undefined,
): readonly Item[] | undefined {
  if (!Array.isArray(value) || value.length > most) return undefined
  const items = Array.from(value, item => read(item))
  return items.every(item => item !== undefined) ? items : undefined
}
