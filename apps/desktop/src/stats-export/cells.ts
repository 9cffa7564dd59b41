import { clamp } from '@vellora/records/core/clamp.ts'
import { escapeHtml } from '@vellora/records/core/escape-html.ts'
import type { ReportCell, ReportStyle, ReportTable } from '@vellora/records/stats/stats-report.ts'
import { CELL_STYLE } from './cell-styles.ts'

/** Without the characters that XML 1.0 does not allow. */
export function xmlCharacters(text: string): string {
  return text.replace(/[^\t\n\r\u0020-\uD7FF\uE000-\uFFFD\u{10000}-\u{10FFFF}]/gu, '')
}

export function escapeXml(text: string): string {
  return escapeHtml(xmlCharacters(text))
}

/** 0 is "A", 26 is "AA". */
export function columnName(index: number): string {
  return (index < 26 ? '' : columnName(Math.floor(index / 26) - 1)) + String.fromCharCode(65 + (index % 26))
}

/** An inline string is never read as a formula, whatever it begins with. */
export function textCell(reference: string, text: string, style: number): string {
  const styled = style === CELL_STYLE.text ? '' : ` s="${style}"`
  return `<c r="${reference}" t="inlineStr"${styled}><is><t xml:space="preserve">${escapeXml(text)}</t></is></c>`
}

export function cellXml(reference: string, cell: ReportCell, columnStyle: ReportStyle): string {
  const style = cell.style ?? columnStyle
  if (cell.number === undefined || style === 'text') return textCell(reference, cell.text, CELL_STYLE.text)
  return `<c r="${reference}" s="${CELL_STYLE[style]}"><v>${cell.number}</v></c>`
}

/** A spreadsheet shows "####" in place of a number or a date that is wider than its column. */
export function widthOf({ columns, rows }: ReportTable, index: number): number {
  const column = columns[index]
  const numberWidth = column?.style === 'date' ? '2026-12-31 23:59'.length : 12
  const measure = (cell: ReportCell | undefined) =>
    cell?.number !== undefined && column?.style !== 'text' ? numberWidth : (cell?.text.length ?? 0)
  const widest = rows.reduce((most, row) => Math.max(most, measure(row[index])), column?.label.length ?? 0)
  return clamp(widest + 2, 10, 60)
}
