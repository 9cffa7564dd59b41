import { createWarnings, type WarningLog } from '../base/warnings.ts'
import type { JsonFile } from '../files/json-file.ts'
import { createReadLoop, type ReadLoopDeps } from '../keepers/read-loop.ts'
import { describeFailure } from '../session/describe-failure.ts'
import { checkOnce, type HandoffCheck } from './handoff-check.ts'
import { createHandoffMemory } from './handoff-memory.ts'
import { handoffNotes } from './handoff-notes.ts'
import type { HandoffSource } from './handoff-source.ts'

const HANDOFF_CHECK_EVERY_MS = 15 * 60_000
const HANDOFF_PER_CHECK = 10
const SETTLED_MS = 60_000

export type HandoffKeeperDeps = Pick<ReadLoopDeps, 'session'> &
  Pick<HandoffCheck, 'setting' | 'userData'> & {
    readonly source: Omit<HandoffSource, 'clipPipelines'>
    readonly store: JsonFile
    readonly logger?: WarningLog
    readonly everyMs?: number
    readonly perCheck?: number
    readonly settledMs?: number
  }

export type HandoffKeeper = {
  /** Ends a check under way at its next Clip, and resolves when a new one has run. */
  readonly checkNow: () => Promise<void>
  readonly stop: () => void
}

/** Takes the Clips of the signed-in person's Handoff folder in. It only ever reads that folder. */
export function createHandoffKeeper(deps: HandoffKeeperDeps): HandoffKeeper {
  const { session, source, userData, everyMs = HANDOFF_CHECK_EVERY_MS } = deps
  const { perCheck = HANDOFF_PER_CHECK, settledMs = SETTLED_MS } = deps
  const warnings = createWarnings(deps.logger)
  const memory = createHandoffMemory(deps.store, warnings.warn)
  const notes = handoffNotes(source, memory, warnings.warnIfChanged)
  const check = { setting: deps.setting, source, memory, notes, warnings, userData, perCheck, settledMs }
  let isAskedAgain = false

  const loop = createReadLoop({
    session,
    retryAfterMs: everyMs,
    async read(isStale) {
      isAskedAgain = false
      let isChanging = false
      await checkOnce({
        ...check,
        isStale,
        shouldYield: () => isAskedAgain || isStale(),
        onChanging: () => {
          isChanging = true
        },
      })
      return isChanging ? settledMs : everyMs
    },
    // A check deals with every other failure itself.
    failed: error =>
      warnings.warnIfChanged(`The Clips from Snipwell setting could not be read: ${describeFailure(error)}`),
  })

  return {
    checkNow() {
      isAskedAgain = true
      return loop.refresh()
    },
    stop: loop.stop,
  }
}
