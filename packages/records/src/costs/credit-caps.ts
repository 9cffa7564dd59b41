import { fieldsOf, isNotNegative, isNumber, isRecord, type ReadResult, unreadable } from '../core/parsed.ts'
import { rounded } from '../core/rounding.ts'
import { type Read, readerOf } from '../core/shape.ts'
import { t } from '../core/words.ts'
import {
  CAP_TOOLS,
  type CapTool,
  COST_TOOL_NAMES,
  type CreditCaps,
  DEFAULT_CREDIT_CAPS,
  isCapTool,
} from './cost-tools.ts'
import { isCostKind, totalKind } from './cost-words.ts'
import type { PaidStep } from './paid-steps.ts'
import { type SpentByTool, spentOn } from './spent-by-tool.ts'

/** The most that a Credit cap can be set to. */
export const CREDIT_CAP_MAX = 1000

/** A tool on which a Post needs more than its Credit cap. */
export const readOverCap = readerOf({
  tool: isCapTool,
  need: isNotNegative,
  kind: isCostKind,
  cap: isNotNegative,
})
export type OverCap = Read<typeof readOverCap>

export function creditCapName(tool: CapTool): string {
  return t('{tool} credit cap', { tool: COST_TOOL_NAMES[tool] })
}

/** The caps in a body that holds them, or that holds the one cap there was before. */
export function readCreditCaps(body: unknown): ReadResult<CreditCaps> {
  const { creditCaps, creditCap } = fieldsOf(body)
  const caps = creditCaps === undefined && creditCap !== undefined ? { higgsfield: creditCap } : creditCaps
  if (!isRecord(caps)) return unreadable(t('The settings have no Credit caps this app can show.'))
  const { higgsfield, heygen = DEFAULT_CREDIT_CAPS.heygen } = caps
  if (isCreditCap(higgsfield) && isCreditCap(heygen)) return { ok: true, value: { higgsfield, heygen } }
  const wrong = CAP_TOOLS.filter(tool => !isCreditCap({ higgsfield, heygen }[tool]))
  return {
    ok: false,
    problems: wrong.map(tool =>
      t('The settings have a {creditCapName} this app cannot show.', { creditCapName: creditCapName(tool) }),
    ),
  }
}

/**
 * The tools on which making a Post costs more than its Credit cap; fixes have an allowance of their own. `spent` is what
 * the Post has cost already.
 */
export function toolsOverCap(
  paid: readonly Pick<PaidStep, 'tool' | 'amount' | 'kind' | 'fixes'>[],
  caps: CreditCaps,
  spent: SpentByTool = {},
): readonly OverCap[] {
  return CAP_TOOLS.flatMap(tool => {
    const lines = paid.filter(line => line.tool === tool && !line.fixes)
    const need = rounded(lines.reduce((sum, { amount }) => sum + amount, spentOn(spent, tool)))
    const kind = totalKind(lines.map(line => line.kind))
    return lines.length > 0 && need > caps[tool] ? [{ tool, need, kind, cap: caps[tool] }] : []
  })
}

export function isCreditCap(value: unknown): value is number {
  return isNumber(value) && value >= 0 && value <= CREDIT_CAP_MAX && Number.isInteger(value * 2)
}
