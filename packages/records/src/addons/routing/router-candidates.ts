import { cardRunsEntry } from '../../accounts/graphics-card.ts'
import {
  ADDON_TOOL_ACCOUNTS,
  type ToolAccount,
  type ToolAccountStatus,
} from '../../accounts/tool-accounts.ts'
import { isOneOf } from '../../core/parsed.ts'
import { rounded } from '../../core/rounding.ts'
import { type CapTool, type CreditCaps, DEFAULT_CREDIT_CAPS, isCapTool } from '../../costs/cost-tools.ts'
import { DEFAULT_HEYGEN_SECONDS, heygenCost } from '../../costs/heygen-price.ts'
import { type CostEstimate, STORYBOOK_ESTIMATE } from '../../costs/paid-steps.ts'
import { type AddonEntry, AVERAGE_SPEED, isDownload } from '../addon-entry.ts'
import { type AddonStandings, type ComputerFacts, standingOf } from '../addons-page.ts'
import { type InstallBlock, installBlock } from '../install-limits.ts'
import { costOf, type ToolCost } from '../tool-cost.ts'
import { planAllows } from '../tool-plan.ts'
import { standInFor } from './stand-in.ts'
import type { StepNeed } from './step-need.ts'

/** Everything by which the router decides which tool makes a step here. */
export type RouterWorld = {
  readonly entries: readonly AddonEntry[]
  readonly standings: AddonStandings
  /** Missing until the Tool Accounts were looked at. */
  readonly accounts?: Readonly<Partial<Record<ToolAccount, ToolAccountStatus>>>
  readonly computer: ComputerFacts
  readonly creditCaps?: Partial<CreditCaps>
  readonly estimate?: CostEstimate
}

export const UNKNOWN_COMPUTER: ComputerFacts = {
  graphicsCard: null,
  vulkan: null,
  pythonReady: false,
  basesReady: [],
}

/** What one step is expected to take of a Credit cap. */
export type ExpectedSpend = { readonly tool: CapTool; readonly amount: number }

/** What a Recipe's earlier steps take of the Credit caps. */
export type SpentSoFar = Readonly<Partial<Record<CapTool, number>>>

/** A tool weighed for a need. */
export type RouterCandidate = {
  readonly id: string
  readonly entry: AddonEntry | null
  readonly standIn: boolean
  readonly name: string
  readonly cost: ToolCost
  /** The mean of quality and fit, from 1 to 5. */
  readonly mean: number
  readonly speed: number
  readonly ready: boolean
  readonly overCap: boolean
  readonly spend: ExpectedSpend | null
}

/** The tools that can do what a need says, ready or not. */
export type ToolPool = {
  readonly candidates: readonly RouterCandidate[]
  /** The Stand-in; it is among the candidates only when it meets the need. */
  readonly standIn: RouterCandidate
  readonly standInMeetsNeed: boolean
}

/** How much higher a mean is when one tool is clearly better than another. */
export const CLEAR_MARGIN = 1

export function canRunHere(entry: AddonEntry, computer: ComputerFacts): boolean {
  return cardRunsEntry(computer.graphicsCard, entry.graphicsCard)
}

/** Why an Add-on can never be installed on this Computer; `undefined` for one that is installed already. */
export function installBlockHere(
  entry: AddonEntry,
  { standings, computer }: Pick<RouterWorld, 'standings' | 'computer'>,
): InstallBlock | undefined {
  const isInstalled = isDownload(entry) && standingOf(entry, standings).state === 'ready'
  return isInstalled ? undefined : installBlock(entry, computer.limits)
}

export function poolFor(need: StepNeed, world: RouterWorld, spent: SpentSoFar = {}): ToolPool {
  const standIn = standInCandidate(need, world.entries)
  const { addonId, hebrew } = standInFor(need.step)
  const standInMeetsNeed = !need.hebrew || (standIn.entry?.hebrew ?? hebrew)
  const others = world.entries
    .filter(({ id }) => id !== addonId)
    .flatMap(entry => entryCandidate(entry, need, world, spent) ?? [])
  return { candidates: standInMeetsNeed ? [...others, standIn] : others, standIn, standInMeetsNeed }
}

/** Weighs an Add-on; `undefined` for one that cannot do what the need says on this Computer. */
export function entryCandidate(
  entry: AddonEntry,
  need: StepNeed,
  world: RouterWorld,
  spent: SpentSoFar = {},
): RouterCandidate | undefined {
  const score = entry.steps.find(({ step }) => step === need.step)
  const standing = standingOf(entry, world.standings)
  if (entry.status.state !== 'listed' || !score || score.improves) return undefined
  if ((need.hebrew && !entry.hebrew) || !canRunHere(entry, world.computer)) return undefined
  if (standing.state === 'none' && standing.closed) return undefined
  if (standing.state === 'ready' && standing.blocked?.includes(need.step)) return undefined
  if (installBlockHere(entry, world) || !accountAllows(entry, need, world)) return undefined
  const spend = spendOf(entry, world.estimate)
  const isSlow = entry.graphicsCard.need === 'vulkan' && world.computer.vulkan === false
  return {
    id: entry.id,
    entry,
    standIn: false,
    name: entry.name,
    cost: costOf(entry),
    mean: (score.quality + score.fit) / 2,
    speed: isSlow ? 1 : (score.speed ?? AVERAGE_SPEED),
    ready: standing.state === 'ready',
    overCap: spend !== null && passesCap(spend, spent, world.creditCaps),
    spend,
  }
}

/** Weighs the Stand-in, which is always ready. The catalogue's scores of it come before its own. */
export function standInCandidate(
  { step }: Pick<StepNeed, 'step'>,
  entries: readonly AddonEntry[],
): RouterCandidate {
  const standIn = standInFor(step)
  const entry = entries.find(({ id, status }) => id === standIn.addonId && status.state === 'listed') ?? null
  const score = entry?.steps.find(scored => scored.step === step)
  const { quality, fit, speed = AVERAGE_SPEED } = score ?? standIn
  return {
    id: standIn.id,
    entry,
    standIn: true,
    name: entry?.name ?? standIn.name,
    cost: 'free',
    mean: (quality + fit) / 2,
    speed,
    ready: true,
    overCap: false,
    spend: null,
  }
}

/** The tool to use: the best free one, unless a paid one is clearly better. */
export function choose(candidates: readonly RouterCandidate[]): RouterCandidate | undefined {
  const free = bestOf(candidates.filter(({ cost }) => cost !== 'paid'))
  const paid = bestOf(candidates.filter(({ cost }) => cost === 'paid'))
  if (!free || !paid) return free ?? paid
  return paid.mean >= free.mean + CLEAR_MARGIN ? paid : free
}

/** The tool with the best scores, whatever it costs. */
export function bestOf(candidates: readonly RouterCandidate[]): RouterCandidate | undefined {
  return candidates.toSorted(prefer)[0]
}

function prefer(a: RouterCandidate, b: RouterCandidate): number {
  return b.mean - a.mean || b.speed - a.speed || (a.id < b.id ? -1 : 1)
}

/** Whether the plan of a connected Tool Account lets it make the step. */
function accountAllows({ account }: AddonEntry, { step }: StepNeed, { accounts }: RouterWorld): boolean {
  if (!isOneOf(ADDON_TOOL_ACCOUNTS, account)) return true
  const status = accounts?.[account]
  return status?.state !== 'connected' || planAllows(account, status.plan, step)
}

function spendOf(entry: AddonEntry, estimate: CostEstimate = STORYBOOK_ESTIMATE): ExpectedSpend | null {
  const tool = entry.account
  if (costOf(entry) !== 'paid' || !isCapTool(tool)) return null
  const amount =
    tool === 'higgsfield'
      ? rounded(estimate.plates * estimate.creditsPerPlate)
      : heygenCost(estimate.heygenSeconds ?? DEFAULT_HEYGEN_SECONDS)
  return { tool, amount }
}

function passesCap(
  { tool, amount }: ExpectedSpend,
  spent: SpentSoFar,
  caps: Partial<CreditCaps> = {},
): boolean {
  return rounded((spent[tool] ?? 0) + amount) > (caps[tool] ?? DEFAULT_CREDIT_CAPS[tool])
}
