import type { GraphicsCard } from '@vellora/records/accounts/graphics-card.ts'
import { createWarnings, type WarningLog } from '../base/warnings.ts'
import { describeFailure } from '../session/describe-failure.ts'
import type { CardReading } from './graphics-report.ts'

export type GraphicsCardKeeperDeps = {
  readonly read: () => Promise<CardReading>
  readonly logger?: WarningLog
  readonly now?: () => number
  readonly keptMs?: number
  readonly retryAfterMs?: number
}

/** This Computer's graphics card. A reading that fails never drops the card read before. */
export type GraphicsCardKeeper = {
  /** Starts a reading without waiting for it. */
  readonly start: () => void
  /** Reads again first when that is due. Null when no reading has ever worked. */
  readonly card: () => Promise<GraphicsCard | null>
  /** Never reads. */
  readonly kept: () => GraphicsCard | undefined
}

const CARD_KEPT_MS = 24 * 60 * 60_000
const RETRY_AFTER_MS = 10 * 60_000

export function createGraphicsCardKeeper(deps: GraphicsCardKeeperDeps): GraphicsCardKeeper {
  const { now = Date.now, keptMs = CARD_KEPT_MS, retryAfterMs = RETRY_AFTER_MS } = deps
  const warnings = createWarnings(deps.logger)
  let card: GraphicsCard | undefined
  let reading: Promise<void> | undefined
  let dueAt = Number.NEGATIVE_INFINITY

  function read(): Promise<void> {
    reading ??= deps
      .read()
      .catch(error => ({ why: `The graphics card could not be read: ${describeFailure(error)}` }))
      .then(keep)
    return reading
  }

  function keep(found: CardReading) {
    reading = undefined
    if ('card' in found) {
      card = found.card
      dueAt = now() + keptMs
      warnings.forget()
    } else {
      dueAt = now() + retryAfterMs
      warnings.warnIfChanged(found.why)
    }
  }

  return {
    start: () => void read(),
    async card() {
      if (reading || now() >= dueAt) await read()
      return card ?? null
    },
    kept: () => card,
  }
}
