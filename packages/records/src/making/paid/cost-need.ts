import type { CostTool } from '../../costs/cost-tools.ts'

/** What a paid step asks the Maker's OK for. Amounts are in the tool's unit. */
export type CostNeed = {
  readonly tool: CostTool
  /** The step's name. */
  readonly step: string
  /** What would be bought: "3 more plates". */
  readonly what: string
  readonly why: string
  /** The amount to approve on top of the approved total. */
  readonly extra: number
  readonly spent: number
  readonly approved: number
  readonly newTotal: number
}
