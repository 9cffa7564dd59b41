import { randomUUID } from 'node:crypto'
import { rounded } from '@vellora/records/core/rounding.ts'
import type { CostTool } from '@vellora/records/costs/cost-tools.ts'

/** Something that was sold. It costs what it says, whether or not the buyer ever heard of it. */
export type Sale = {
  readonly id: string
  readonly tool: CostTool
  readonly prompt: string
  /** Dollars, at HeyGen. */
  readonly credits: number
  readonly at: number
  /** A job that did not complete gave its credits back. */
  readonly outcome: 'completed' | 'failed' | 'nsfw'
  /** For a plate: its model, and whether the hero's picture came with it. */
  readonly model?: string
  readonly hasReference?: boolean
}

export type Books = ReturnType<typeof createBooks>

/** A refusal in the tool's own words. */
export class Refusal extends Error {}

const OPENING_BALANCES: Readonly<Record<CostTool, number>> = {
  higgsfield: 500,
  elevenlabs: 100_000,
  heygen: 25,
}

/** `workMs`: how long a job takes. */
export function createBooks(workMs: number) {
  const balances = { ...OPENING_BALANCES }
  const sales: Sale[] = []
  const spoiled: Pick<Sale, 'tool' | 'outcome'>[] = []

  return {
    balances,
    sales,
    spoiled,
    canPay: (tool: CostTool, credits: number) => credits <= balances[tool],
    sell(order: Omit<Sale, 'id' | 'at' | 'outcome'>): Sale {
      const { outcome = 'completed' } = takeFirst(spoiled, ({ tool }) => tool === order.tool) ?? {}
      const sale = { ...order, id: randomUUID(), at: Date.now(), outcome }
      sales.push(sale)
      if (outcome === 'completed') balances[sale.tool] = rounded(balances[sale.tool] - sale.credits)
      return sale
    },
    find: (id: unknown) => sales.find(sale => sale.id === id),
    hasEnded: (sale: Sale) => Date.now() >= sale.at + workMs,
  }
}

export function takeFirst<Item>(items: Item[], fits: (item: Item) => boolean): Item | undefined {
  const place = items.findIndex(fits)
  return place < 0 ? undefined : items.splice(place, 1)[0]
}
