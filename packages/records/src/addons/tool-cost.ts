/** What a step's tool costs the Member: nothing, a share of a plan they have, or money for each use. */
export const TOOL_COSTS = ['free', 'on_plan', 'paid'] as const
export type ToolCost = (typeof TOOL_COSTS)[number]
