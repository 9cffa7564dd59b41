import { rounded } from '../../core/rounding.ts'
import { t } from '../../core/words.ts'
import { type AddonStep, isDownload } from '../addon-entry.ts'
import { type CardAction, cardAction, priceWord } from '../addons-page.ts'
import type { ToolCost } from '../tool-cost.ts'
import { type RouteReason, reasonFor } from './route-reason.ts'
import {
  CLEAR_MARGIN,
  choose,
  type ExpectedSpend,
  poolFor,
  type RouterCandidate,
  type RouterWorld,
  type SpentSoFar,
} from './router-candidates.ts'
import { type StepStandIn, standInFor } from './stand-in.ts'
import type { StepNeed } from './step-need.ts'

/** A tool as a route names it. */
export type RoutedTool = {
  readonly id: string
  /** The Add-on that it is; null for a way of Vellora's own. */
  readonly addonId: string | null
  readonly name: string
  readonly cost: ToolCost
  readonly price: string
  /** From 1 to 5. */
  readonly score: number
  readonly isStandIn: boolean
}

/** How a tool compares with another. */
export type ToolQuality = 'Better' | 'As good' | 'A bit rougher' | 'Rougher'

/** One of the next choices. */
export type ToolOption = {
  readonly tool: RoutedTool
  readonly quality: ToolQuality
  readonly ready: boolean
  /** What a Member does first, when it is not ready. */
  readonly action?: CardAction['action']
}

/** A clearly better tool that is not ready here. */
export type WouldDo = {
  readonly tool: RoutedTool
  readonly action: CardAction['action']
  readonly quality: ToolQuality
  /** Whether it spares the Member what the other tool costs. */
  readonly saves: boolean
  readonly line: string
}

/** A clearly better tool that is ready here. */
export type ReadyBetter = Pick<WouldDo, 'tool' | 'quality' | 'saves'> & {
  /** Whether it was installed; a Member signs in to the others. */
  readonly isInstalled: boolean
}

/** The tool that makes a step here, and why. */
export type StepRoute = {
  readonly step: AddonStep
  readonly need: StepNeed
  readonly tool: RoutedTool
  readonly why: RouteReason
  readonly reason: string
  readonly standIn: StepStandIn
  /** False only for a Stand-in that does not work in Hebrew, where the need is in Hebrew. */
  readonly meetsNeed: boolean
  readonly others: readonly ToolOption[]
  readonly wouldDo: WouldDo | null
  readonly spend: ExpectedSpend | null
}

/** What else could make a step that has its tool already. */
export type StepOptions = {
  /** The saved tool; null when it cannot do the step here. */
  readonly current: RoutedTool | null
  readonly others: readonly ToolOption[]
  readonly wouldDo: WouldDo | null
  readonly better: ReadyBetter | null
}

const OTHERS_MOST = 2

export function routeStep(need: StepNeed, world: RouterWorld, spent: SpentSoFar = {}): StepRoute {
  const { candidates, standIn, standInMeetsNeed } = poolFor(need, world, spent)
  const pick = choose(candidates.filter(isUsable)) ?? standIn
  const meetsNeed = pick !== standIn || standInMeetsNeed
  const dream = clearlyBetterThan(pick, candidates, meetsNeed)
  return {
    step: need.step,
    need,
    tool: toolOf(pick),
    ...reasonFor({ need, pick, meetsNeed, ready: candidates.filter(({ ready }) => ready) }),
    standIn: standInFor(need.step),
    meetsNeed,
    others: nextBest(candidates, pick.id, wholeScore(pick)),
    wouldDo: wouldDoOf(dream, pick),
    spend: pick.spend,
  }
}

/** Routes a Recipe's needs in their order, so that the earlier steps take the Credit caps first. */
export function routeRecipe(needs: readonly StepNeed[], world: RouterWorld): readonly StepRoute[] {
  const routes: StepRoute[] = []
  let spent: SpentSoFar = {}
  for (const need of needs) {
    const route = routeStep(need, world, spent)
    routes.push(route)
    if (!route.spend) continue
    const { tool, amount } = route.spend
    spent = { ...spent, [tool]: rounded((spent[tool] ?? 0) + amount) }
  }
  return routes
}

export function stepOptions(
  need: StepNeed,
  toolId: string,
  world: RouterWorld,
  spent: SpentSoFar = {},
): StepOptions {
  const { candidates, standIn, standInMeetsNeed } = poolFor(need, world, spent)
  const current = candidates.find(({ id }) => id === toolId)
  const weighed = current ?? choose(candidates.filter(isUsable))
  const base = weighed ?? standIn
  const dream = clearlyBetterThan(base, candidates, weighed !== undefined || standInMeetsNeed)
  return {
    current: current ? toolOf(current) : null,
    others: nextBest(candidates, toolId, weighed ? wholeScore(weighed) : 0),
    wouldDo: wouldDoOf(dream, base),
    better: dream?.ready && dream.entry ? betterOf(dream, base) : null,
  }
}

/** The line that says how a tool would do a step if it were set up here. */
export function wouldDoLine({ name, cost }: Pick<RoutedTool, 'name' | 'cost'>, quality: ToolQuality): string {
  const lead = t('{name} would do this', { name })
  if (quality === 'Better' && cost === 'paid') return t('{lead} better', { lead })
  const values = { lead, cost: cost === 'paid' ? '' : ` ${t(cost === 'free' ? 'free' : 'on your plan')}` }
  switch (quality) {
    case 'Better':
      return t('{lead}{cost}, and better', values)
    case 'As good':
      return t('{lead}{cost}, just as well', values)
    case 'A bit rougher':
      return t('{lead}{cost}, though {quality}', { ...values, quality: t('a bit rougher') })
    case 'Rougher':
      return t('{lead}{cost}, though {quality}', { ...values, quality: t('rougher') })
  }
}

function isUsable({ ready, overCap }: RouterCandidate): boolean {
  return ready && !overCap
}

function wholeScore({ mean }: RouterCandidate): number {
  return Math.round(mean)
}

function toolOf(candidate: RouterCandidate): RoutedTool {
  const { id, entry, name, cost, standIn } = candidate
  return {
    id,
    addonId: entry?.id ?? null,
    name,
    cost,
    price: entry ? priceWord(entry) : t('Free'),
    score: wholeScore(candidate),
    isStandIn: standIn,
  }
}

function qualityAgainst(candidate: RouterCandidate, score: number): ToolQuality {
  const difference = wholeScore(candidate) - score
  if (difference > 0) return 'Better'
  if (difference === 0) return 'As good'
  return difference === -1 ? 'A bit rougher' : 'Rougher'
}

function nextBest(
  candidates: readonly RouterCandidate[],
  leftOut: string,
  score: number,
): readonly ToolOption[] {
  const options: ToolOption[] = []
  let rest = candidates.filter(({ id, overCap }) => id !== leftOut && !overCap)
  while (options.length < OTHERS_MOST) {
    const next = choose(rest)
    if (!next) break
    rest = rest.filter(candidate => candidate !== next)
    const action = next.ready || !next.entry ? undefined : cardAction(next.entry)?.action
    options.push({
      tool: toolOf(next),
      quality: qualityAgainst(next, score),
      ready: next.ready,
      ...(action && { action }),
    })
  }
  return options
}

/** The tool that would be used in place of another if every tool were ready. */
function clearlyBetterThan(
  base: RouterCandidate,
  candidates: readonly RouterCandidate[],
  baseMeetsNeed: boolean,
): RouterCandidate | undefined {
  const dream = choose(candidates.filter(({ overCap }) => !overCap))
  if (!dream || dream === base) return undefined
  const isClear = !baseMeetsNeed || sparesCost(dream, base) || dream.mean >= base.mean + CLEAR_MARGIN
  return isClear ? dream : undefined
}

function sparesCost(candidate: RouterCandidate, base: RouterCandidate): boolean {
  return base.cost === 'paid' && candidate.cost !== 'paid'
}

function wouldDoOf(dream: RouterCandidate | undefined, base: RouterCandidate): WouldDo | null {
  const action = dream?.entry && !dream.ready ? cardAction(dream.entry)?.action : undefined
  if (!dream || !action) return null
  const { tool, quality, saves } = betterOf(dream, base)
  return { tool, quality, saves, action, line: wouldDoLine(tool, quality) }
}

function betterOf(dream: RouterCandidate, base: RouterCandidate): ReadyBetter {
  return {
    tool: toolOf(dream),
    quality: qualityAgainst(dream, wholeScore(base)),
    saves: sparesCost(dream, base),
    isInstalled: dream.entry !== null && isDownload(dream.entry),
  }
}
