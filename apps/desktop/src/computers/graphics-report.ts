import { readFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, win32 } from 'node:path'
import {
  type GraphicsCard,
  graphicsCardOf,
  readGraphicsAdapters,
} from '@vellora/records/accounts/graphics-card.ts'
import { howLong } from '../base/how-long.ts'
import { lastWords, type ProgramRun, runProgram } from '../programs/run-program.ts'
import { describeFailure } from '../session/describe-failure.ts'

/** `why` is a sentence for the log. */
export type CardReading = { readonly card: GraphicsCard } | { readonly why: string }

export type GraphicsReportDeps = {
  readonly platform?: NodeJS.Platform
  readonly systemRoot?: string
  readonly run?: typeof runProgram
  readonly timeoutMs?: number
}

const READ_TIMEOUT_MS = 30_000

const GRAPHICS_REPORT_SCRIPT = readFileSync(join(import.meta.dirname, 'graphics-report.ps1'), 'utf8')

/** Asks PowerShell for this Computer's graphics card. */
export async function readGraphicsCard({
  platform = process.platform,
  systemRoot = process.env.SystemRoot,
  run = runProgram,
  timeoutMs = READ_TIMEOUT_MS,
}: GraphicsReportDeps = {}): Promise<CardReading> {
  if (platform !== 'win32')
    return { why: 'Vellora does not read the graphics card on this kind of computer yet.' }
  if (!systemRoot) {
    return {
      why: 'The system did not say where PowerShell is, so Vellora could not start it to read the graphics card.',
    }
  }
  const powerShell = win32.join(systemRoot, 'System32', 'WindowsPowerShell', 'v1.0', 'powershell.exe')
  const script = Buffer.from(GRAPHICS_REPORT_SCRIPT, 'utf16le').toString('base64')
  const args = ['-NoLogo', '-NoProfile', '-NonInteractive', '-EncodedCommand', script]
  return run(powerShell, args, { cwd: tmpdir(), signal: new AbortController().signal, timeoutMs }).then(
    report => cardIn(report, timeoutMs),
    error => ({
      why: `Vellora could not start PowerShell to read the graphics card: ${describeFailure(error)}`,
    }),
  )
}

function cardIn({ stopped, code, stdout, stderr }: ProgramRun, timeoutMs: number): CardReading {
  if (stopped) {
    return {
      why: `PowerShell had not answered after ${howLong(timeoutMs)}, so Vellora stopped asking about the graphics card.`,
    }
  }
  if (code !== 0) {
    const why = `PowerShell could not list the graphics cards (it ended with code ${code}). ${lastWords(stderr)}`
    return { why: why.trimEnd() }
  }
  const adapters = readGraphicsAdapters(stdout.toString().trim())
  if (!adapters) return { why: "PowerShell's list of the graphics cards could not be read." }
  const card = graphicsCardOf(adapters)
  if (card) return { card }
  return {
    why: "PowerShell listed no graphics card, not even a basic one, so Vellora does not know this Computer's.",
  }
}
