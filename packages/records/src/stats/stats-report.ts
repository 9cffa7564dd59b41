/*
 * Checks a finished report before it is written to a file. Small readers for figures, charts,
 * columns and cells are joined into one for the whole report, and the sizes of texts and lists are
 * capped on the way. Rules that span several fields, such as rows as wide as their table, are
 * tested after the fields have been read.
 */
import { fieldsOf, isBoolean, isNotNegative, isNumber, isOneOf } from '../core/parsed.ts'
import {
  ifGiven,
  oneOf,
  onlyIf,
  orNull,
  type Read,
  readerOf,
  stringUpTo,
  wholeList,
  wholeListOf,
} from '../core/shape.ts'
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
/**
 * With 16 columns at most, this limits one table to 80,000 cells.
 */
export const MOST_ROWS = 5000

export type ReportFormat = (typeof REPORT_FORMATS)[number]
export type ReportStyle = (typeof REPORT_STYLES)[number]

const isLabel = stringUpTo(MOST_LABEL)
const isNote = stringUpTo(MOST_TEXT)
const readFigure = readerOf({
  label: isLabel,
  value: isLabel,
  change: orNull(isLabel),
  direction: orNull(oneOf(CHANGE_DIRECTIONS)),
  note: isNote,
})
export type ReportFigure = Read<typeof readFigure>

const readKey = readerOf({ label: isLabel, color: isTextColour })

const readBar = readerOf({
  label: stringUpTo(MOST_LONG_LABEL),
  color: isTextColour,
  value: isNotNegative,
  text: stringUpTo(100),
})
export type ReportBar = Read<typeof readBar>

const readChart = readerOf({
  title: isLabel,
  wide: isBoolean,
  bars: wholeListOf(readBar, MOST_BARS),
  legend: wholeListOf(readKey, MOST_LEGEND_KEYS),
})
export type ReportChart = Read<typeof readChart>

/**
 * `inPdf` is either false or left out; a column without it is in the PDF.
 */
export type ReportColumn = { readonly label: string; readonly style: ReportStyle; readonly inPdf?: false }
/** The PDF shows `text`; the workbook holds `number` when there is one. */
const readCell = readerOf({
  text: isNote,
  number: ifGiven(isNumber),
  style: ifGiven(oneOf(REPORT_STYLES)),
})
export type ReportCell = Read<typeof readCell>

const readTableFields = readerOf({
  title: isLabel,
  sheet: isLabel,
  lead: wholeListOf(onlyIf(isNote), 10),
  inPdf: isBoolean,
  columns: wholeListOf(readColumn, MOST_COLUMNS),
  rows: wholeListOf(cells => wholeList(cells, readCell, MOST_COLUMNS), MOST_ROWS),
})
export type ReportTable = Read<typeof readTableFields>

const readReport = readerOf({
  language: oneOf(['en', 'he']),
  fileName: isLabel,
  title: isLabel,
  subtitle: stringUpTo(MOST_LONG_LABEL),
  made: isLabel,
  figures: wholeListOf(readFigure, 8),
  charts: wholeListOf(readChart, 6),
  tables: wholeListOf(readTable, MOST_TABLES),
  note: isNote,
})
/** A Page's Stats, worded by the window, ready to be written as a PDF or a workbook. */
export type StatsReport = Read<typeof readReport>

/** One wrong value anywhere refuses the whole report. */
export function readStatsReport(value: unknown): StatsReport | undefined {
  const report = readReport(value)
  // A report must have at least one table; an empty list gives a length of 0 and is refused like
  // an unreadable value.
  return report?.tables.length ? report : undefined
}

function readTable(value: unknown): ReportTable | undefined {
  const table = readTableFields(value)
  // There must be a column, and each row must have as many cells as there are columns: with 3
  // columns, a row of 2 refuses the table. A table without rows passes.
  return table?.columns.length && table.rows.every(row => row.length === table.columns.length)
    ? table
    : undefined
}

function readColumn(column: unknown): ReportColumn | undefined {
  // A left-out `inPdf` counts as true, and the result then leaves it out as well, so both ways of
  // saying it come out the same.
  const { label, style, inPdf = true } = fieldsOf(column)
  if (!isLabel(label) || !isOneOf(REPORT_STYLES, style) || !isBoolean(inPdf)) return undefined
  return inPdf ? { label, style } : { label, style, inPdf }
}
