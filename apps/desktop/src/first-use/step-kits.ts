import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { downloadSizeText } from '@vellora/records/costs/cost-words.ts'
import { PermanentStepFailure } from '../base/permanent-step-failure.ts'
import { STOPPED } from '../programs/program-failures.ts'
import { showStepStatus } from '../programs/step-status.ts'
import { FirstUseDownloadError } from './download-failures.ts'
import { type EnsureKitsOptions, ensureKits } from './ensure-kits.ts'
import { type FirstUseKit, kitFolder } from './kit-records.ts'

export type FirstUseSettings = Partial<
  Pick<EnsureKitsOptions, 'root' | 'fetch' | 'log' | 'stallMs' | 'bytesFree' | 'pollMs'>
> & {
  /** Holds folders, named by kit id, that are used in place of those kits. */
  readonly standIns?: string | undefined
}

const PERCENT_STEP = 10

let ofThisProcess: FirstUseSettings = {}

/** Says where this process keeps its kits and how it fetches them. A step's own settings come before these. */
export function useFirstUse(settings: FirstUseSettings): void {
  ofThisProcess = settings
}

export function firstUseRoot({ root }: FirstUseSettings = {}): string | undefined {
  return root ?? ofThisProcess.root
}

export function firstUseLog({ log }: FirstUseSettings = {}): (line: string) => void {
  return log ?? ofThisProcess.log ?? (() => {})
}

/** Only a run from source can be given stand-ins for kits. */
export function kitStandIns(isPackaged: boolean, environment = process.env): string | undefined {
  return (!isPackaged && environment.VELLORA_KIT_STAND_INS) || undefined
}

export function standInFolder(kit: FirstUseKit, settings: FirstUseSettings = {}): string | undefined {
  const standIns = settings.standIns ?? ofThisProcess.standIns
  const folder = standIns && join(standIns, kit.id)
  return folder && existsSync(folder) ? folder : undefined
}

/** Makes the kits of a step ready and gives their folders. `what` names them in sentences: "the voice". */
export async function getReady(
  what: string,
  kits: readonly FirstUseKit[],
  signal: AbortSignal,
  settings: FirstUseSettings = {},
): Promise<readonly string[]> {
  const root = firstUseRoot(settings)
  if (!root) {
    throw new PermanentStepFailure(
      'Vellora has nowhere to keep the files this step needs to get, so it cannot make this step. Installing Vellora again usually fixes it.',
    )
  }
  const log = firstUseLog(settings)
  const status = statusLine(what)
  try {
    await ensureKits(
      kits.filter(kit => !standInFolder(kit, settings)),
      {
        root,
        what,
        signal,
        log,
        fetch: settings.fetch ?? ofThisProcess.fetch,
        stallMs: settings.stallMs ?? ofThisProcess.stallMs,
        bytesFree: settings.bytesFree ?? ofThisProcess.bytesFree,
        pollMs: settings.pollMs ?? ofThisProcess.pollMs,
        onProgress: ({ totalBytes, percent }) => status.show(totalBytes, percent),
      },
    )
  } catch (error) {
    if (!(error instanceof FirstUseDownloadError)) throw error
    const { message } = error.cause instanceof Error ? error.cause : error
    log(`Getting ${what} ready failed (${error.kind}): ${message}`)
    throw stepFailure(error)
  } finally {
    status.end()
  }
  return kits.map(kit => standInFolder(kit, settings) ?? kitFolder(root, kit))
}

/** A plain error has the step tried again, and the download goes on from what it has. */
function stepFailure(error: FirstUseDownloadError): Error {
  if (error.kind === 'stopped') return new Error(STOPPED, { cause: error })
  const { message } = error
  return error.permanent
    ? new PermanentStepFailure(message, { cause: error })
    : new Error(message, { cause: error })
}

/** Shows how far a download is, in steps that a person can follow. */
function statusLine(what: string) {
  let shown: number | undefined
  return {
    show(totalBytes: number, percent = 0) {
      const isNews =
        shown === undefined || percent >= shown + PERCENT_STEP || (percent === 100 && shown < 100)
      if (!isNews) return
      shown = percent
      const size = totalBytes > 0 ? ` (${downloadSizeText(totalBytes)})` : ''
      showStepStatus(`Getting ${what} ready${size}${percent > 0 ? `: ${percent}%` : ''}`)
    },
    end() {
      if (shown !== undefined) showStepStatus(null)
    },
  }
}
