import { fieldsOf } from '../../core/parsed.ts'
import type { ShownChange } from './agent-change-frame.ts'

/** How a change card is put back: one step for each of the card's that stands, in the order they were done. */
export type ChangePutBack<Step = unknown> = {
  readonly action: string
  readonly pageId: string
  readonly steps: readonly Step[]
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
