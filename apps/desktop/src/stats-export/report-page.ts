/*
 * Turns a report into one self-contained HTML page, with style and fonts inside it. The header,
 * figures, charts and tables come from small functions that return strings, and the texts they
 * place go through escapeHtml, directly or by way of isolated. Figures, charts and a table's rows
 * may be empty, and then their wrapping element is left out.
 */
import { escapeHtml } from '@vellora/records/core/escape-html.ts'
import { boundPrefixes } from '@vellora/records/core/has-hebrew.ts'
import { spokenIn, t } from '@vellora/records/core/words.ts'
import type {
  ReportChart,
  ReportColumn,
  ReportFigure,
  ReportTable,
  StatsReport,
} from '@vellora/records/stats/stats-report.ts'
import { FIGURE_ACCENTS, REPORT_PAGE_STYLE } from './report-style.ts'

/** WOFF2 files in Base64. */
export type ReportFonts = { readonly latin?: string; readonly hebrew?: string }

/**
 * Both ranges belong to the one family "Report", so the browser picks the font by character. Where
 * they overlap, as at U+200C, the face declared later, the Hebrew one, is tried first.
 */
const LATIN =
  'U+0000-00FF,U+0131,U+0152-0153,U+02BB-02BC,U+02C6,U+02DA,U+02DC,U+2000-206F,U+20AC,U+2122,U+2190-2199,U+2212'
const HEBREW = 'U+0590-05FF,U+200C-2010,U+20AA,U+25CC,U+FB1D-FB4F'
export function statsReportHtml(report: StatsReport, fonts: ReportFonts): string {
  const { language, figures, charts, tables } = report
  const missing = spokenIn(language, () => t('n/a'))
  // The policy blocks what it does not name; font-src data: is what lets the embedded fonts load.
  const html = [
    `<!doctype html><html lang="${language}" dir="${language === 'he' ? 'rtl' : 'ltr'}"><head><meta charset="utf-8">`,
    `<meta http-equiv="Content-Security-Policy" content="default-src 'none'; style-src 'unsafe-inline'; font-src data:">`,
    `<title>${escapeHtml(report.fileName)}</title>`,
    `<style>${fontFace(fonts.latin, LATIN)}${fontFace(fonts.hebrew, HEBREW)}${REPORT_PAGE_STYLE}</style></head><body>`,
    `<header><div><h1>${isolated(report.title)}</h1><div class="sub">${escapeHtml(report.subtitle)}</div></div>`,
    `<div><div class="brand">Vellora</div><div class="made">${escapeHtml(report.made)}</div></div></header>`,
    group(
      'kpis',
      figures.map((figure, place) => figureHtml(figure, place, missing)),
    ),
    group('charts', charts.map(chartHtml)),
    ...tables.filter(table => table.inPdf).map(tableHtml),
    `<footer>${escapeHtml(report.note)}</footer></body></html>`,
  ].join('')
  return boundPrefixes(html)
}

function figureHtml(
  { label, value, change, direction, note }: ReportFigure,
  place: number,
  missing: string,
): string {
  // The value 'n/a' is a fixed marker, replaced by the word in the report's language. Accents
  // repeat after four, so a fifth figure has the first colour again.
  return [
    `<div class="kpi" style="--accent:${FIGURE_ACCENTS[place % FIGURE_ACCENTS.length]}"><b>${escapeHtml(label)}</b>`,
    value === 'n/a'
      ? `<strong class="na">${escapeHtml(missing)}</strong>`
      : `<strong>${isolated(value)}</strong>`,
    `<span>${change === null ? '' : `<em class="${direction ?? 'flat'}">${isolated(change)}</em> `}${escapeHtml(note)}</span></div>`,
  ].join('')
}

function chartHtml({ title, wide, bars, legend }: ReportChart): string {
  const largest = Math.max(0, ...bars.map(bar => bar.value))
  const rows = bars.map(({ label, value, text, color }) => {
    // The share of the largest bar in percent, to one decimal: 1 beside 3 gives 33.3. If the
    // largest is 0, the width is 0 instead of the NaN of 0 / 0.
    const width = largest === 0 ? 0 : Math.round((value / largest) * 1000) / 10
    const track = `<span class="t"><i style="width:${width}%;background:${color}"></i></span>`
    return `<div class="bar"><span class="l">${isolated(label)}</span>${track}<span class="v">${isolated(text)}</span></div>`
  })
  const keys = legend.map(
    ({ label, color }) => `<span><i style="background:${color}"></i>${isolated(label)}</span>`,
  )
  return `<section class="chart${wide ? ' wide' : ''}"><h2>${escapeHtml(title)}</h2>${rows.join('')}${group('key', keys)}</section>`
}

function tableHtml({ title, lead, columns, rows }: ReportTable): string {
  // entries() keeps a column's index in the data, while place counts the shown columns. If the
  // second of three columns is hidden, the third has place 1 but still reads cells[2]. A column
  // without inPdf is shown.
  const shown = [...columns.entries()].filter(([, column]) => column.inPdf !== false)
  const line = (tag: string, content: (column: ReportColumn, index: number) => string) =>
    `<tr>${shown.map(([index, column], place) => `<${tag} class="${columnClass(column, place)}">${content(column, index)}</${tag}>`).join('')}</tr>`
  const head = line('th', column => escapeHtml(column.label))
  const body = rows.map(cells => line('td', (_, index) => isolated(cells[index]?.text ?? '')))
  const table =
    rows.length === 0 ? '' : `<table><thead>${head}</thead><tbody>${body.join('')}</tbody></table>`
  return `<section><h2>${escapeHtml(title)}</h2>${lead.map(text => `<p class="empty">${escapeHtml(text)}</p>`).join('')}${table}</section>`
}

/**
 * Since place counts shown columns, hiding the leading one lets a text column behind it become
 * 'first'.
 */
function columnClass({ style }: ReportColumn, place: number): string {
  if (style === 'text') return place === 0 ? 'first' : ''
  return style === 'date' ? 'd' : 'n'
}

/**
 * Without font data no rule is written, since an empty one would name a font that cannot load.
 */
function fontFace(base64: string | undefined, range: string): string {
  if (!base64) return ''
  return `@font-face{font-family:"Report";font-weight:200 800;src:url(data:font/woff2;base64,${base64}) format("woff2");unicode-range:${range}}`
}

function group(className: string, pieces: readonly string[]): string {
  return pieces.length === 0 ? '' : `<div class="${className}">${pieces.join('')}</div>`
}

/**
 * The bdi element keeps a text's direction from reordering its neighbours, as when an English
 * title stands in a right-to-left page.
 */
function isolated(text: string): string {
  return `<bdi>${escapeHtml(text)}</bdi>`
}
