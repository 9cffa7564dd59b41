/**
 * Builds the workbook's style sheet as one constant string. Cells name a style by its number in
 * CELL_STYLE, and that number is a position in the cellXfs list, so the two must be changed
 * together. Small helpers write the repeated parts of the fonts, borders and formats.
 */
export const XML_HEAD = '<?xml version="1.0" encoding="UTF-8" standalone="yes"?>\n'
export const SPREADSHEET_NAMESPACE = 'http://schemas.openxmlformats.org/spreadsheetml/2006/main'

/** Each kind's place among the `cellXfs` below. */
export const CELL_STYLE = {
  text: 0,
  heading: 1,
  count: 2,
  rate: 3,
  seconds: 4,
  date: 5,
  title: 6,
  quiet: 7,
} as const

const font = (look: string) => `<font>${look}<name val="Calibri"/><family val="2"/></font>`
const border = (bottom: string) => `<border><left/><right/><top/>${bottom}<diagonal/></border>`
const numberFormat = (id: number) =>
  `<xf numFmtId="${id}" fontId="0" fillId="0" borderId="0" xfId="0" applyNumberFormat="1"/>`
const fontFormat = (id: number) =>
  `<xf numFmtId="0" fontId="${id}" fillId="0" borderId="0" xfId="0" applyFont="1"/>`

/**
 * The cellXfs entries follow CELL_STYLE: plain, heading, number formats 3, 164, 165 and 166 for
 * styles 2 to 5, then fonts 2 and 3 for styles 6 and 7. A rate of 0.052 has style 3 and so shows
 * as 5.2%. Spreadsheet programs reserve the first two fills, so the heading's fill is number 2.
 * The counts are written by hand and must match their lists.
 */
export const STYLES_XML = [
  `${XML_HEAD}<styleSheet xmlns="${SPREADSHEET_NAMESPACE}">`,
  '<numFmts count="3"><numFmt numFmtId="164" formatCode="0.0%"/><numFmt numFmtId="165" formatCode="0.0"/>',
  '<numFmt numFmtId="166" formatCode="yyyy-mm-dd hh:mm"/></numFmts>',
  '<fonts count="4">',
  ...[
    '<sz val="11"/>',
    '<b/><sz val="11"/>',
    '<b/><sz val="16"/>',
    '<sz val="11"/><color rgb="FF6B6B76"/>',
  ].map(font),
  '</fonts>',
  '<fills count="3"><fill><patternFill patternType="none"/></fill><fill><patternFill patternType="gray125"/></fill>',
  '<fill><patternFill patternType="solid"><fgColor rgb="FFF3F1EE"/><bgColor indexed="64"/></patternFill></fill></fills>',
  '<borders count="2">',
  ...['<bottom/>', '<bottom style="thin"><color rgb="FFD9D6D0"/></bottom>'].map(border),
  '</borders>',
  '<cellStyleXfs count="1"><xf numFmtId="0" fontId="0" fillId="0" borderId="0"/></cellStyleXfs>',
  '<cellXfs count="8"><xf numFmtId="0" fontId="0" fillId="0" borderId="0" xfId="0"/>',
  '<xf numFmtId="0" fontId="1" fillId="2" borderId="1" xfId="0" applyFont="1" applyFill="1" applyBorder="1"/>',
  ...[3, 164, 165, 166].map(numberFormat),
  ...[2, 3].map(fontFormat),
  '</cellXfs>',
  '<cellStyles count="1"><cellStyle name="Normal" xfId="0" builtinId="0"/></cellStyles></styleSheet>',
].join('')
