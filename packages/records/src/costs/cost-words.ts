import { rounded } from '../core/rounding.ts'
import { oneOf } from '../core/shape.ts'
import { t } from '../core/words.ts'
import { COST_TOOL_NAMES, type CostTool, isPaidInDollars } from './cost-tools.ts'

const MEGABYTE = 1_000_000
const GIGABYTE = 1_000_000_000

/** Amounts are written alike in every language. */
const NUMBER = new Intl.NumberFormat('en-US', { maximumFractionDigits: 2 })
const CENTS = new Intl.NumberFormat('en-US', { minimumFractionDigits: 2, maximumFractionDigits: 2 })

/** How sure an amount is: a known price, an estimate, or the most it can be. */
const COST_KINDS = ['exact', 'about', 'up_to'] as const
export type CostKind = (typeof COST_KINDS)[number]
export const isCostKind = oneOf(COST_KINDS)

/** A total is only as sure as its least sure line. */
export function totalKind(kinds: readonly CostKind[]): CostKind {
  if (kinds.includes('up_to')) return 'up_to'
  return kinds.includes('about') ? 'about' : 'exact'
}

export function costNumber(amount: number): string {
  return NUMBER.format(rounded(amount))
}

export function costMoney(dollars: number): string {
  const amount = rounded(dollars)
  return `$${(Number.isInteger(amount) ? NUMBER : CENTS).format(amount)}`
}

/** An amount with its unit: "37.5 credits", "$4.83". */
export function costQuantity(tool: CostTool, amount: number): string {
  return isPaidInDollars(tool) ? costMoney(amount) : `${costNumber(amount)} ${creditsWord(amount)}`
}

/** The unit that follows an amount: singular when the amount is written "1". */
export function creditsWord(amount: number): string {
  return t(costNumber(amount) === '1' ? 'credit' : 'credits')
}

/** An amount without its unit, but for the sign of money. */
export function costFigure(tool: CostTool, amount: number): string {
  return isPaidInDollars(tool) ? costMoney(amount) : costNumber(amount)
}

/** "37.5 Higgsfield credits", "$4.83 at HeyGen". */
export function amountAtTool(tool: CostTool, amount: number): string {
  const values = { figure: costFigure(tool, amount), name: COST_TOOL_NAMES[tool], unit: creditsWord(amount) }
  return isPaidInDollars(tool) ? t('{figure} at {name}', values) : t('{figure} {name} {unit}', values)
}

export function costAmountText(tool: CostTool, amount: number, kind: CostKind): string {
  return sureness(kind, costQuantity(tool, amount))
}

/** An amount's words, with how sure it is. */
export function sureness(kind: CostKind, words: string): string {
  if (kind === 'up_to') return t('up to {words}', { words })
  return kind === 'about' ? t('about {words}', { words }) : words
}

export function costBalanceText(tool: CostTool, balance: number | null): string {
  return balance === null
    ? t('balance not shown by {tool}', { tool: COST_TOOL_NAMES[tool] })
    : t('balance {balance}', { balance: costFigure(tool, balance) })
}

export function connectFirstLabel(tool: CostTool): string {
  return t('Connect {tool} first', { tool: COST_TOOL_NAMES[tool] })
}

/** A download's size in decimal units, as shops and stores write it. */
export function downloadSizeText(bytes: number): string {
  return bytes >= GIGABYTE
    ? t('{gigabytes} GB', { gigabytes: (bytes / GIGABYTE).toFixed(1) })
    : t('{megabytes} MB', { megabytes: Math.max(1, Math.round(bytes / MEGABYTE)) })
}
