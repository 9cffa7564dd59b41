import { t } from '../../core/words.ts'
import { type CostEstimate, STORYBOOK_ESTIMATE } from '../../costs/paid-steps.ts'
import type { ExampleId } from '../../recipes/examples.ts'
import { ADDON_STEP_NAMES, type AddonStep } from '../addon-entry.ts'
import { downloadTotalWords } from '../addons-page.ts'
import type { ToolCost } from '../tool-cost.ts'
import { runnerCatalogue } from './recipe-slots.ts'
import { toolRows } from './recipe-tools.ts'
import { type ReadyBetter, stepOptions, type ToolQuality, type WouldDo } from './router.ts'
import type { RouterWorld } from './router-candidates.ts'
import { stepSpendAmount } from './step-costs.ts'
import { READY_WORDS } from './step-sheet.ts'
import type { StepTool } from './step-tools.ts'
import { toolInUse } from './tool-in-use.ts'

/** A better tool that is not set up here, as the line under a step shows it. */
export type WouldDoView = {
  readonly addonId: string
  readonly name: string
  /** What follows the name. */
  readonly words: string
  /** The words of the install button, when an install sets it up. */
  readonly install: string | null
  /** What it needs first, when something else does. */
  readonly needs: string | null
}

/** The offer to switch a step to a better tool that was installed, or signed in to. */
export type SwitchOffer = {
  readonly key: string
  readonly addonId: string
  readonly toolId: string
  readonly toolName: string
  /** Whether it was installed, not signed in to. */
  readonly isInstalled: boolean
  readonly head: string
  readonly body: string
  readonly switchLabel: string
  readonly keepLabel: string
  readonly kept: string
}

export type StepAdvice = {
  readonly stepId: string
  readonly wouldDo: WouldDoView | null
  readonly offer: SwitchOffer | null
}

const OFFER_KEY = /^[a-z][a-z0-9_-]*\/[a-z0-9][a-z0-9:_.-]{0,79}$/
const OFFER_KEY_MOST = 100

// The window knows the offers' English texts by their shape and words them itself, so none of them goes through t.
const VERB: Readonly<Record<AddonStep, string>> = {
  voice: 'sounds',
  music_and_sound: 'sounds',
  captions: 'reads',
  video_clips: 'looks',
  pictures: 'looks',
  editing: 'looks',
  motion: 'looks',
  three_d: 'looks',
  ideas: 'reads',
}
const HOW: Readonly<Record<ToolQuality, string>> = {
  Better: 'better',
  'As good': 'as good',
  'A bit rougher': 'a bit rougher',
  Rougher: 'rougher',
}
const FREE_CLAUSE: Readonly<Record<ToolCost, string>> = {
  free: " and it's free",
  on_plan: " and it's on your plan",
  paid: '',
}

/** The key under which an answered offer is kept. */
export function offerKey(stepId: string, toolId: string): string {
  return `${stepId}/${toolId}`
}

export function isOfferKey(value: unknown): value is string {
  return typeof value === 'string' && value.length <= OFFER_KEY_MOST && OFFER_KEY.test(value)
}

/** The advice for a Recipe's steps, from the tools that the making of a Post can use. */
export function adviceFor(
  example: ExampleId,
  tools: readonly StepTool[],
  world: RouterWorld,
  answered?: readonly string[],
  estimate?: CostEstimate,
): readonly StepAdvice[] {
  return adviceFrom(example, tools, { ...world, entries: runnerCatalogue(world.entries) }, answered, estimate)
}

/** What there is to say of each step; a step without advice has no entry. */
export function adviceFrom(
  example: ExampleId,
  tools: readonly StepTool[],
  world: RouterWorld,
  answered: readonly string[] = [],
  estimate: CostEstimate = STORYBOOK_ESTIMATE,
): readonly StepAdvice[] {
  const rows = toolRows(example, tools)
  return tools.flatMap(tool => {
    const saved = toolInUse(example, tool)
    const { stepId, step, need, by } = saved
    const { wouldDo, better } = stepOptions({ ...need, step }, saved.tool, world)
    // An account may have been there when a Member chose another tool.
    const isOffered =
      better !== null &&
      (better.isInstalled || by === 'vellora') &&
      !answered.includes(offerKey(stepId, better.tool.id))
    if (!wouldDo && !isOffered) return []
    const name = rows.find(({ key }) => key === stepId)?.name ?? ADDON_STEP_NAMES[step]
    return {
      stepId,
      wouldDo: wouldDo && wouldDoView(wouldDo, world),
      offer: isOffered ? offerOf(saved, name, better, costClause(example, saved, better, estimate)) : null,
    }
  })
}

function wouldDoView({ tool, action, line }: WouldDo, { entries, computer }: RouterWorld): WouldDoView {
  const entry = entries.find(({ id }) => id === tool.addonId)
  const size = entry && downloadTotalWords(entry, computer)
  const install = size === undefined ? t('Install') : t('Install · {size}', { size })
  return {
    addonId: tool.addonId ?? tool.id,
    name: tool.name,
    words: line.slice(tool.name.length),
    install: action === 'install' ? install : null,
    needs: action === 'install' ? null : t(READY_WORDS[action]),
  }
}

function offerOf(
  saved: StepTool,
  stepName: string,
  { tool, quality, isInstalled }: ReadyBetter,
  cost: string,
): SwitchOffer {
  const how = saved.step === 'voice' && quality === 'As good' ? 'as natural' : HOW[quality]
  return {
    key: offerKey(saved.stepId, tool.id),
    addonId: tool.addonId ?? tool.id,
    toolId: tool.id,
    toolName: tool.name,
    isInstalled,
    head: `${tool.name} is ${isInstalled ? 'installed' : 'ready'}. Switch ${stepName} to it?`,
    body: `It ${VERB[saved.step]} ${how}${FREE_CLAUSE[tool.cost]}${cost}.`,
    switchLabel: `Switch ${stepName}`,
    keepLabel: `Keep ${saved.toolName}`,
    kept: `${stepName} stays ${saved.toolName}. Vellora won't ask again.`,
  }
}

/** What a switch saves, or newly costs. */
function costClause(
  example: ExampleId,
  saved: StepTool,
  { tool, saves }: ReadyBetter,
  estimate: CostEstimate,
): string {
  if (saves) {
    const amount = stepSpendAmount(example, saved, estimate)
    return amount === undefined ? ', so each Post costs less' : `, so each Post saves about ${amount}`
  }
  if (tool.cost !== 'paid' || saved.cost === 'paid') return ''
  const amount = stepSpendAmount(example, { ...saved, tool: tool.id, cost: tool.cost }, estimate)
  return amount === undefined ? ', but each Post costs more' : `, but each Post costs about ${amount} more`
}
