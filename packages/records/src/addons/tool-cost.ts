import type { AddonEntry } from './addon-entry.ts'

/** What a step's tool costs the Member: nothing, a share of a plan they have, or money for each use. */
export const TOOL_COSTS = ['free', 'on_plan', 'paid'] as const
export type ToolCost = (typeof TOOL_COSTS)[number]

const COST_OF_KIND = {
  free: 'free',
  sign_in: 'on_plan',
  paid_per_use: 'paid',
} as const satisfies Readonly<Record<AddonEntry['cost']['kind'], ToolCost>>

export function costOf({ cost }: Pick<AddonEntry, 'cost'>): ToolCost {
  return COST_OF_KIND[cost.kind]
}
