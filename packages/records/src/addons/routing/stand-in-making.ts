import { TOOL_ACCOUNTS } from '../../accounts/tool-accounts.ts'
import { ownValue } from '../../core/own-value.ts'
import { isOneOf, isRecord } from '../../core/parsed.ts'
import { COST_TOOL_NAMES, isCostTool } from '../../costs/cost-tools.ts'
import type { Step } from '../../recipes/recipe.ts'
import { type AddonEntry, type AddonStep, isDownload } from '../addon-entry.ts'
import { standingOf } from '../addons-page.ts'
import { canRunnerMake } from './recipe-slots.ts'
import { canRunHere, type RouterWorld } from './router-candidates.ts'
import {
  type NoToolWhy,
  noToolWords,
  readNoToolWhy,
  standInFor,
  standInLine,
  standInReceiptWords,
} from './stand-in.ts'
import type { StepTool } from './step-tools.ts'

/** The tools that this Computer lacks, by their ids, and why. */
export type LackingTools = Readonly<Record<string, NoToolWhy>>

/** The steps whose Stand-in the Member OK'd when the Post was picked up, by their ids, and why. */
export type PickUpStandIns = Readonly<Record<string, NoToolWhy>>

/** A step of a Recipe that its Stand-in makes here. */
export type StandInUse = {
  readonly stepId: string
  readonly stepName: string
  readonly step: AddonStep
  /** The tool that the step would have used. */
  readonly tool: string
  readonly toolName: string
  readonly standIn: string
  readonly standInName: string
  readonly why: NoToolWhy
  readonly line: string
  readonly lead: string
  readonly receipt: { readonly lead: string; readonly rest: string }
}

type NamedStep = Pick<Step, 'id' | 'name' | 'kind' | 'tool'>

const STEP_ID_MOST = 100

/** Why an Add-on cannot be used here; null when it can. */
export function whyNotHere(entry: AddonEntry, world: RouterWorld): NoToolWhy | null {
  const standing = standingOf(entry, world.standings)
  if (entry.status.state === 'pulled') return { kind: 'pulled' }
  if (standing.state === 'none' && standing.closed) return { kind: 'closed' }
  if (!canRunHere(entry, world.computer)) return { kind: 'card_too_weak' }
  const account = isOneOf(TOOL_ACCOUNTS, entry.account) ? world.accounts?.[entry.account] : undefined
  if (account) {
    if (account.state === 'closed') return { kind: 'closed' }
    return account.state === 'signed_out' ? { kind: 'not_signed_in' } : null
  }
  if (standing.state === 'ready') return standing.cannotStart ? { kind: 'cannot_start' } : null
  return { kind: isDownload(entry) ? 'not_installed' : 'not_signed_in' }
}

export function lackingTools(world: RouterWorld): LackingTools {
  return Object.fromEntries(
    world.entries.flatMap(entry => {
      const why = whyNotHere(entry, world)
      return why ? [[entry.id, why] as const] : []
    }),
  )
}

/** The steps that their Stand-ins make. What the Member OK'd holds even when the tool is back. */
export function standInUses(
  steps: readonly NamedStep[],
  tools: readonly StepTool[],
  lacking: LackingTools,
  accepted: PickUpStandIns = {},
): readonly StandInUse[] {
  return steps.flatMap(step => {
    const saved = tools.find(({ stepId }) => stepId === step.id)
    const why = saved && (ownValue(accepted, step.id) ?? ownValue(lacking, keptTool(step, saved)))
    return (why && useOf(step, saved, why)) ?? []
  })
}

export function pickUpStandInsOf(uses: readonly StandInUse[]): PickUpStandIns {
  return Object.fromEntries(uses.map(({ stepId, why }) => [stepId, why]))
}

/** What is sound of the Stand-ins that were kept with a pick-up. */
export function readPickUpStandIns(value: unknown): PickUpStandIns | undefined {
  if (!isRecord(value)) return undefined
  return Object.fromEntries(
    Object.entries(value).flatMap(([stepId, item]) => {
      const why = stepId !== '' && stepId.length <= STEP_ID_MOST ? readNoToolWhy(item) : undefined
      return why ? [[stepId, why] as const] : []
    }),
  )
}

/** `undefined` for a step that keeps its Stand-in anyway, or whose Stand-in the making of a Post cannot use. */
function useOf(step: NamedStep, saved: StepTool, why: NoToolWhy): StandInUse | undefined {
  const tool = keptTool(step, saved)
  const standIn = standInFor(saved.step)
  if (tool === standIn.id || saved.standIn !== standIn.id || !canRunnerMake(standIn.id, saved.step)) {
    return undefined
  }
  const toolName = toolNameOf(tool, saved)
  const words = { step: saved.step, toolName, why, stepName: step.name, hebrew: saved.need.hebrew }
  return {
    stepId: step.id,
    stepName: step.name,
    step: saved.step,
    tool,
    toolName,
    standIn: standIn.id,
    standInName: standIn.name,
    why,
    line: standInLine(words),
    lead: noToolWords(toolName, why),
    receipt: standInReceiptWords(words),
  }
}

/** The tool that a step uses: its own, where it names one. */
function keptTool({ kind, tool }: NamedStep, saved: StepTool): string {
  return (kind === 'tool' ? tool : undefined) ?? saved.tool
}

function toolNameOf(tool: string, saved: StepTool): string {
  if (tool === saved.tool) return saved.toolName
  return isCostTool(tool) ? COST_TOOL_NAMES[tool] : tool
}
