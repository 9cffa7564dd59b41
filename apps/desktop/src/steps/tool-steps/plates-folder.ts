import { join } from 'node:path'
import { type PaintersByShot, paintersByShot } from '@vellora/records/checks/fixes/plate-repaint.ts'
import type { ReadResult } from '@vellora/records/core/parsed.ts'
import {
  PLATE_PAINTERS_FILE,
  type PlatePainters,
  platePaintersFile,
  readPlatePainters,
} from '@vellora/records/steps/tools/plate-painters.ts'
import { readIfThere } from '../../files/read-if-there.ts'
import { writeWhole } from '../../files/write-atomically.ts'

export const GROK_REPORT_FILE = 'grok-report.md'

/** In characters. */
const GROK_REPORT_MOST = 20_000

/** What Grok said of the plates that it painted; `undefined` when it left no report. */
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

/** `undefined` when the folder has no such file: its plates did not come from a Grok step. */
export async function readPainters(platesFolder: string): Promise<ReadResult<PlatePainters> | undefined> {
  const file = await readIfThere(join(platesFolder, PLATE_PAINTERS_FILE))
  return file && readPlatePainters(file.toString('utf8'))
}

export function writePainters(platesFolder: string, painters: PlatePainters): Promise<void> {
  return writeWhole(join(platesFolder, PLATE_PAINTERS_FILE), platePaintersFile(painters))
}

/** Empty when the file cannot be read. */
export async function readPaintersByShot(platesFolder: string): Promise<PaintersByShot | undefined> {
  const read = await readPainters(platesFolder)
  return read && (read.ok ? paintersByShot(read.value) : new Map())
}
