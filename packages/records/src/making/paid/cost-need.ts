import type { CostTool } from '../../costs/cost-tools.ts'

/** Says in a `why` that something which counts as paid has to be bought again. */
export const FAILED_BEFORE = 'An earlier order failed, and its price still counts.'
/** Ends the `why` of a Post that is being made again. */
export const MADE_AGAIN = 'It is being made again, and what it spent before still counts.'

/** What a paid step asks the Maker's OK for. Amounts are in the tool's unit. */
export type CostNeed = {
  readonly tool: CostTool
  /** The step's name. */
  readonly step: string
  /** What would be bought: "3 more plates". */
  readonly what: string
  /** An English sentence: `costWaitWhy` says it in the language in force. */
  readonly why: string
  /** The amount to approve on top of the approved total. */
  readonly extra: number
  readonly spent: number
  readonly approved: number
  readonly newTotal: number
}
