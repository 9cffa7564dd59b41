import { oneOf } from '../core/shape.ts'

/** The outside tools that a Post's steps may pay, in the order of every total. */
export const COST_TOOLS = ['higgsfield', 'elevenlabs', 'heygen'] as const
export type CostTool = (typeof COST_TOOLS)[number]
export const isCostTool = oneOf(COST_TOOLS)

export const COST_TOOL_NAMES: Readonly<Record<CostTool, string>> = {
  higgsfield: 'Higgsfield',
  elevenlabs: 'ElevenLabs',
  heygen: 'HeyGen',
}

/** What each tool counts in. */
export const COST_TOOL_UNITS = {
  higgsfield: 'credits',
  elevenlabs: 'credits',
  heygen: 'dollars',
} as const satisfies Readonly<Record<CostTool, string>>

export function isPaidInDollars(tool: CostTool): boolean {
  return COST_TOOL_UNITS[tool] === 'dollars'
}

/** The cost tools that the Member signs in to; HeyGen takes a key. */
export const SIGNED_IN_COST_TOOLS = ['higgsfield', 'elevenlabs'] as const satisfies readonly CostTool[]

/** The tools whose spending on one Post has a Credit cap. */
export const CAP_TOOLS = ['higgsfield', 'heygen'] as const satisfies readonly CostTool[]
export type CapTool = (typeof CAP_TOOLS)[number]
export const isCapTool = oneOf(CAP_TOOLS)

/** The most that one Post may cost on each tool, in the tool's unit. */
export type CreditCaps = Readonly<Record<CapTool, number>>

export const DEFAULT_CREDIT_CAP = 80
export const DEFAULT_HEYGEN_CAP = 10
export const DEFAULT_CREDIT_CAPS: CreditCaps = { higgsfield: DEFAULT_CREDIT_CAP, heygen: DEFAULT_HEYGEN_CAP }
export const NO_CREDIT_CAPS: CreditCaps = { higgsfield: Infinity, heygen: Infinity }
