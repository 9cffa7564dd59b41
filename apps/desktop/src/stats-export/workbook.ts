import type { ReportTable, StatsReport } from '@vellora/records/stats/stats-report.ts'
import { CELL_STYLE, SPREADSHEET_NAMESPACE, STYLES_XML, XML_HEAD } from './cell-styles.ts'
import { cellXml, columnName, escapeXml, textCell, widthOf, xmlCharacters } from './cells.ts'
import { zip } from './zip.ts'

const PACKAGE = 'http://schemas.openxmlformats.org/package/2006'
const RELATIONSHIPS = 'http://schemas.openxmlformats.org/officeDocument/2006/relationships'
const NAMESPACES = `xmlns="${SPREADSHEET_NAMESPACE}" xmlns:r="${RELATIONSHIPS}"`
const SHEET_NAME_MAX = 31

export function statsWorkbook(report: StatsReport): Promise<Uint8Array> {
  return zip(workbookFiles(report))
}

export function workbookFiles({
  tables,
  title,
  language,
}: StatsReport): readonly (readonly [string, string])[] {
  const paths = tables.map((_, index) => sheetPath(index))
  const sheets = sheetNames(tables.map(table => table.sheet)).map(
    (name, index) => `<sheet name="${escapeXml(name)}" sheetId="${index + 1}" r:id="rId${index + 1}"/>`,
  )
  return [
    ['[Content_Types].xml', contentTypesXml(paths)],
    ['_rels/.rels', relationshipsXml([['officeDocument', 'xl/workbook.xml']])],
    ['xl/workbook.xml', `${XML_HEAD}<workbook ${NAMESPACES}><sheets>${sheets.join('')}</sheets></workbook>`],
    [
      'xl/_rels/workbook.xml.rels',
      relationshipsXml([...paths.map(path => ['worksheet', path] as const), ['styles', 'styles.xml']]),
    ],
    ['xl/styles.xml', STYLES_XML],
    ...tables.map(
      (table, index) =>
        [
          `xl/${sheetPath(index)}`,
          sheetXml(table, language === 'he', index === 0 ? title : undefined),
        ] as const,
    ),
  ]
}

export function sheetXml(table: ReportTable, rightToLeft: boolean, title?: string): string {
  const { lead, columns } = table
  const rows =
    title === undefined
      ? []
      : [`<row r="1" ht="24" customHeight="1">${textCell('A1', title, CELL_STYLE.title)}</row>`]
  for (const line of lead)
    rows.push(rowXml(rows.length + 1, [line], (at, text) => textCell(at, text, CELL_STYLE.quiet)))
  const header = rows.length === 0 ? 1 : rows.length + 2
  rows.push(rowXml(header, columns, (at, column) => textCell(at, column.label, CELL_STYLE.heading)))
  for (const [index, cells] of table.rows.entries()) {
    rows.push(
      rowXml(header + 1 + index, cells, (at, cell, place) =>
        cellXml(at, cell, columns[place]?.style ?? 'text'),
      ),
    )
  }
  return [
    `${XML_HEAD}<worksheet ${NAMESPACES}>`,
    `<sheetViews><sheetView workbookViewId="0"${rightToLeft ? ' rightToLeft="1"' : ''}>`,
    `<pane ySplit="${header}" topLeftCell="A${header + 1}" activePane="bottomLeft" state="frozen"/>`,
    '</sheetView></sheetViews><cols>',
    ...columns.map(
      (_, index) =>
        `<col min="${index + 1}" max="${index + 1}" width="${widthOf(table, index)}" customWidth="1"/>`,
    ),
    `</cols><sheetData>${rows.join('')}</sheetData></worksheet>`,
  ].join('')
}

/** Names that a spreadsheet program accepts, no two alike. */
export function sheetNames(wanted: readonly string[]): readonly string[] {
  const taken = new Set<string>()
  return wanted.map((text, index) => {
    const plain = bare(text.replace(/[[\]:*?/\\]/g, ' '))
    const base = bare(plain.slice(0, SHEET_NAME_MAX)) || `Sheet ${index + 1}`
    let name = base
    for (let counter = 2; taken.has(name.toLowerCase()); counter++) {
      name = xmlCharacters(`${base.slice(0, SHEET_NAME_MAX - ` ${counter}`.length)} ${counter}`)
    }
    taken.add(name.toLowerCase())
    return name
  })
}

function bare(name: string): string {
  return xmlCharacters(name).replace(/^['\s]+|['\s]+$/g, '')
}

function sheetPath(index: number): string {
  return `worksheets/sheet${index + 1}.xml`
}

function rowXml<Cell>(
  number: number,
  cells: readonly Cell[],
  write: (reference: string, cell: Cell, place: number) => string,
): string {
  return `<row r="${number}">${cells.map((cell, place) => write(columnName(place) + number, cell, place)).join('')}</row>`
}

function contentTypesXml(sheetPaths: readonly string[]): string {
  const override = (path: string, kind: string) =>
    `<Override PartName="/xl/${path}" ContentType="application/vnd.openxmlformats-officedocument.spreadsheetml.${kind}+xml"/>`
  return [
    `${XML_HEAD}<Types xmlns="${PACKAGE}/content-types">`,
    '<Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/>',
    '<Default Extension="xml" ContentType="application/xml"/>',
    override('workbook.xml', 'sheet.main'),
    override('styles.xml', 'styles'),
    ...sheetPaths.map(path => override(path, 'worksheet')),
    '</Types>',
  ].join('')
}

function relationshipsXml(targets: readonly (readonly [type: string, target: string])[]): string {
  const lines = targets.map(
    ([type, target], index) =>
      `<Relationship Id="rId${index + 1}" Type="${RELATIONSHIPS}/${type}" Target="${target}"/>`,
  )
  return `${XML_HEAD}<Relationships xmlns="${PACKAGE}/relationships">${lines.join('')}</Relationships>`
}
