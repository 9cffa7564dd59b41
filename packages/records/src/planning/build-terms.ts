import { cardRunsEntry, type GraphicsCard } from '../accounts/graphics-card.ts'
import { toolsPaidSteps } from '../addons/routing/recipe-tools.ts'
import type { StepTool } from '../addons/routing/step-tools.ts'
import type { Blueprint } from '../blueprint/blueprint.ts'
import { parseBlueprint } from '../blueprint/parse-blueprint.ts'
import { fieldsOf, isNotNegative, isOneOf, isTime, valueRead } from '../core/parsed.ts'
import { rounded } from '../core/rounding.ts'
import { by, type Read, readerOf, wholeList } from '../core/shape.ts'
import { sumOf } from '../core/sums.ts'
import { COST_TOOLS, isCostTool } from '../costs/cost-tools.ts'
import { paidStepsOf } from '../costs/paid-steps.ts'
import type { ExampleId } from '../recipes/examples.ts'
import { hasDropped } from './compose/drawn-parts.ts'
import { type FitStart, isFitStart } from './fit/fit-test.ts'

export const BUILD_TRIES_MAX = 3
/** The most AI steps of one Build, with those that read a video the Member likes. */
export const BUILD_AI_STEPS_MAX = 8
/** The video memory of a graphics card that makes a Build faster. */
export const BUILD_GRAPHICS_CARD_GB = 8
/** How many Posts use as much of the Member's AI plan as a Build. */
export const BUILD_PLAN_POSTS = 2

/** The kinds of Computer that a Build's length is told for. */
export const BUILD_COMPUTERS = ['graphics_card', 'no_graphics_card'] as const
export type BuildComputer = (typeof BUILD_COMPUTERS)[number]

export const BUILD_ESTIMATE_MINUTES: Readonly<Record<BuildComputer, BuildTerms['minutes']>> = {
  graphics_card: { from: 7, to: 11 },
  no_graphics_card: { from: 15, to: 24 },
}
/** The working minutes after which a Build is stopped. */
export const BUILD_STOP_MINUTES: Readonly<Record<BuildComputer, number>> = {
  graphics_card: 20,
  no_graphics_card: 30,
}

/** For `t`: the answer to a Member who accepts a card that needs songs, with none there. */
export const NO_MUSIC_LINE =
  "There's no music in your Library to put under this Post. Add a few songs there, in a Folder named Music, then accept this Pipeline."

/** What a Build uses of a tool, in that tool's unit. */
const readPriceLine = readerOf({ tool: isCostTool, amount: isNotNegative })
export type PriceLine = Read<typeof readPriceLine>

/** What a Member is told that a Build takes. */
export type BuildTerms = {
  readonly computer: BuildComputer
  readonly minutes: { readonly from: number; readonly to: number }
  readonly tries: number
  readonly planPosts: number
  readonly price: readonly PriceLine[]
}

/** The price that the Member agreed to, and when. */
export const readBuildCostOk = readerOf({ price: by(readPrice), at: isTime })
export type BuildCostOk = Read<typeof readBuildCostOk>

/** What a price needs to know of a proposal card. */
export type PricedCard = {
  readonly example: ExampleId
  readonly tools?: readonly StepTool[]
  /** The Pipeline whose Recipe it copies. */
  readonly recipeFrom?: object
  readonly start?: FitStart
  readonly blueprint?: Blueprint
}

export function buildComputerOf(card: GraphicsCard | null): BuildComputer {
  const runs = cardRunsEntry(card, { need: 'card', vramGb: BUILD_GRAPHICS_CARD_GB })
  return runs ? 'graphics_card' : 'no_graphics_card'
}

/** What a Build takes. Only a Recipe that starts from its Example can be priced before it is made. */
export function buildTerms(
  { copied, ...card }: Pick<PricedCard, 'example' | 'tools' | 'start' | 'blueprint'> & { copied: boolean },
  computer: BuildComputer,
): BuildTerms {
  return termsOn(computer, copied || card.start === 'built_fresh' ? [] : priceOf(card))
}

export function cardBuildTerms(card: PricedCard, computer: BuildComputer): BuildTerms {
  const { example, tools, recipeFrom, start, blueprint } = card
  const copied = recipeFrom !== undefined
  return buildTerms({ example, tools, copied, start: blueprint && start, blueprint }, computer)
}

export function buildCostOkOf({ price }: Pick<BuildTerms, 'price'>, now: number): BuildCostOk {
  return { price: price.map(line => ({ ...line })), at: new Date(now).toISOString() }
}

/** The terms that were kept, with the estimates of today. */
export function readBuildTerms(value: unknown): BuildTerms | undefined {
  const { computer, price } = fieldsOf(value)
  const lines = readPrice(price)
  return isOneOf(BUILD_COMPUTERS, computer) && lines ? termsOn(computer, lines) : undefined
}

export function readCardStart(value: unknown): FitStart | undefined {
  return isFitStart(value) ? value : undefined
}

export function readCardBlueprint(value: unknown): Blueprint | undefined {
  return valueRead(parseBlueprint(value))
}

function termsOn(computer: BuildComputer, price: readonly PriceLine[]): BuildTerms {
  return {
    computer,
    minutes: BUILD_ESTIMATE_MINUTES[computer],
    tries: BUILD_TRIES_MAX,
    planPosts: BUILD_PLAN_POSTS,
    price,
  }
}

function priceOf(card: PricedCard): readonly PriceLine[] {
  const steps = toolsPaidSteps(card.example, card.tools ?? [])
  const paid = paidStepsOf(steps.filter(({ id }) => !hasDropped(card, id)))
  return COST_TOOLS.flatMap(tool => {
    const amounts = paid.filter(step => step.tool === tool).map(({ amount }) => amount)
    return amounts.length === 0 ? [] : [{ tool, amount: rounded(sumOf(amounts)) }]
  })
}

/** At most one line a tool; anything else would be a price that nobody agreed to. */
function readPrice(value: unknown): readonly PriceLine[] | undefined {
  const lines = wholeList(value, readPriceLine)
  return lines && new Set(lines.map(({ tool }) => tool)).size === lines.length ? lines : undefined
}
