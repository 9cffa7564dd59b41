import { oneLine } from '../core/line-fitting.ts'

/** The longest text of pinned packages that an Add-on may carry. */
const PIP_REQUIREMENTS_MAX = 400_000

/** All that ends a line for pip, so that none of its lines hides in what is one line here. */
const LINE_END = /\r\n|[\n\r\v\f\u001C-\u001E\u0085\u2028\u2029]/

const COMMENT = /(?:^|\s)#/

/** A package at one version, with the fingerprints of its wheel. No option may hide in its marker. */
const PINNED =
  /^[A-Za-z0-9](?:[A-Za-z0-9._-]*[A-Za-z0-9])?(?:\[[A-Za-z0-9,._-]+\])?==\d[A-Za-z0-9.!+_-]*(?: ?; ?(?:(?! -)[^;#])+)?(?: --hash=sha256:[0-9a-f]{64})+$/

/** The lines as pip reads them: without comments, and with the lines that a backslash carries on joined. */
export function requirementLines(text: string): readonly string[] {
  const lines: string[] = []
  let continued = ''
  for (const physical of text.split(LINE_END)) {
    const line = withoutComment(physical).trimEnd()
    if (line.endsWith('\\')) {
      continued += `${line.slice(0, -1)} `
      continue
    }
    lines.push(oneLine(continued + line))
    continued = ''
  }
  lines.push(oneLine(continued))
  return lines.filter(line => line !== '')
}

/** What keeps pip from checking every package that a text names; empty when all of them are pinned. */
export function pipRequirementProblems(text: string): readonly string[] {
  if (text.length > PIP_REQUIREMENTS_MAX) {
    return ['The Python packages are listed in more text than an entry may carry.']
  }
  const lines = requirementLines(text)
  if (lines.length === 0) return ['The Python packages list has no package in it.']
  return lines.flatMap(line => {
    if (line.startsWith('-')) {
      return `The Python packages list has an option line (${upTo(/ /, line)}), which an entry may not carry.`
    }
    if (PINNED.test(line)) return []
    return `The package ${upTo(/[ =;[]/, line)} is not pinned to one version and to the SHA-256 of its wheel.`
  })
}

/** How many packages a text names; none when pip could not check them all. */
export function pipPackageCount(text: string): number {
  return pipRequirementProblems(text).length === 0 ? requirementLines(text).length : 0
}

function withoutComment(line: string): string {
  const start = line.search(COMMENT)
  return start < 0 ? line : line.slice(0, start)
}

function upTo(end: RegExp, line: string): string {
  const place = line.search(end)
  return place < 0 ? line : line.slice(0, place)
}
