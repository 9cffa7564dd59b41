import { fieldsOf, isAbsent } from '../../core/parsed.ts'
import type { Wording } from '../../core/sentence.ts'
import type { RecordedPhase, ShownChange } from './agent-change-frame.ts'

/** How a change card is put back: one step for each of the card's that stands, in the order they were done. */
export type ChangePutBack<Step = unknown> = {
  readonly action: string
  readonly pageId: string
  readonly steps: readonly Step[]
}

/** How a change that was made stands. */
export type ChangeStanding = {
  /** The Page's name when the card was asked. */
  readonly pageName: string
  readonly phase: RecordedPhase
  /** How many steps were done at first. */
  readonly moved: number
  /** How the steps that still stand are put back; null when they can't be. */
  readonly putBack: ChangePutBack | null
  /** Where it first stopped, and why. */
  readonly stopped?: { readonly reason: Wording; readonly at?: string }
}

/** Reads a card's stored put-back, which has no more steps than were done. One wrong step spoils it. */
export function readPutBack<Step>(
  value: unknown,
  card: ShownChange,
  stepsDone: number,
  readStep: (step: unknown, place: number) => Step | undefined,
): ChangePutBack<Step> | undefined {
  const { action, pageId, steps } = fieldsOf(value)
  if (action !== card.action || pageId !== card.pageId) return undefined
  if (!Array.isArray(steps) || steps.length > stepsDone) return undefined
  const read = Array.from(steps, readStep).filter(step => step !== undefined)
  return read.length === steps.length ? { action, pageId, steps: read } : undefined
}

/** The same for a card that nothing puts back: null, unless there is one all the same. */
export function readNoPutBack(value: unknown): null | undefined {
  return isAbsent(value) ? null : undefined
}
