import { fitLine } from '../../core/line-fitting.ts'
import { isRecord, isWholePositive, type ReadResult, unreadable } from '../../core/parsed.ts'
import { t } from '../../core/words.ts'
import type { ExampleId } from '../../recipes/examples.ts'
import { STEP_ID } from '../../recipes/post-folder-paths.ts'
import { type CardAction, cardAction, downloadTotalWords } from '../addons-page.ts'
import { runnerCatalogue } from './recipe-slots.ts'
import { type RoutedTool, stepOptions, type ToolOption } from './router.ts'
import type { RouterWorld } from './router-candidates.ts'
import { stepCostWords } from './step-costs.ts'
import { STEP_TOOL_TEXT_MOST, type StepTool, TOOL_ID } from './step-tools.ts'
import { toolInUse } from './tool-in-use.ts'

/** Another tool that could make a step. */
export type OtherTool = ToolOption & {
  /** The words of the action that comes first. */
  readonly label?: string
  /** What an install downloads. */
  readonly size?: string
  readonly note: string
  readonly costWords: string
}

/** What a Member sees of a step's tool, and of the tools to change it for. */
export type StepSheetOptions = {
  /** From 1 to 5; null when the tool cannot do the step here. */
  readonly score: number | null
  readonly costWords: string
  readonly others: readonly OtherTool[]
}

/** A Member's wish to have a step made with another tool. */
export type ToolChange = {
  readonly stepId: string
  readonly toolId: string
  /** The version of the Recipe that the Member was looking at. */
  readonly basedOn: number
}

/** What a tool needs first. The words are for `t`. */
export const READY_WORDS: Readonly<Record<CardAction['action'], string>> = {
  install: 'Not on this Computer yet.',
  sign_in: 'Needs a sign-in first.',
  add_key: 'Needs your key first.',
}

const QUALITY_WORDS: Readonly<Record<ToolOption['quality'], string>> = {
  Better: 'Scores higher than {against}',
  'As good': 'As good as {against}',
  'A bit rougher': 'A little rougher than {against}',
  Rougher: 'Clearly rougher than {against}',
}

export function stepSheetOptions(example: ExampleId, tool: StepTool, world: RouterWorld): StepSheetOptions {
  const saved = toolInUse(example, tool)
  const need = { ...saved.need, step: saved.step }
  const makable = { ...world, entries: runnerCatalogue(world.entries) }
  const { current, others } = stepOptions(need, saved.tool, makable)
  return {
    score: current?.score ?? null,
    costWords: stepCostWords(example, saved, current?.price ?? t('Paid per use'), world.estimate),
    others: others.map(option => otherTool(option, example, saved, world)),
  }
}

export function checkToolChange(value: unknown): ReadResult<ToolChange> {
  if (!isRecord(value)) return unreadable(t('Choose a tool for the step.'))
  const { stepId, toolId, basedOn } = value
  if (typeof stepId !== 'string' || !STEP_ID.test(stepId)) {
    return unreadable(t('That is not a step of a Recipe.'))
  }
  if (typeof toolId !== 'string' || !TOOL_ID.test(toolId)) {
    return unreadable(t('That is not a tool Vellora has.'))
  }
  if (!isWholePositive(basedOn)) {
    return unreadable(t('Say which version of the Recipe you were looking at.'))
  }
  return { ok: true, value: { stepId, toolId, basedOn } }
}

/** A step tool as a Member changed it. */
export function changedStepTool(
  saved: StepTool,
  { id, name, cost }: Pick<RoutedTool, 'id' | 'name' | 'cost'>,
): StepTool {
  const reason = t('Chosen by a Member instead of {toolName}.', { toolName: saved.toolName })
  return {
    ...saved,
    tool: id,
    toolName: name,
    cost,
    reason: fitLine(reason, STEP_TOOL_TEXT_MOST),
    by: 'member',
  }
}

function otherTool(
  option: ToolOption,
  example: ExampleId,
  saved: StepTool,
  { entries, computer, estimate }: RouterWorld,
): OtherTool {
  const { tool, ready, action } = option
  const entry = entries.find(({ id }) => id === tool.addonId)
  const label = entry && !ready ? cardAction(entry)?.label : undefined
  const size = entry && action === 'install' ? downloadTotalWords(entry, computer) : undefined
  return {
    ...option,
    ...(label !== undefined && { label }),
    ...(size !== undefined && { size }),
    note: changeNote(option, saved),
    costWords: stepCostWords(
      example,
      { stepId: saved.stepId, tool: tool.id, cost: tool.cost },
      tool.price,
      estimate,
    ),
  }
}

/** What a change to another tool would mean. */
function changeNote({ tool, quality, ready, action }: ToolOption, saved: StepTool): string {
  const comparison = t(QUALITY_WORDS[quality], { against: t(saved.toolName) }) + costNote(tool, saved)
  return [
    ...(tool.isStandIn ? [t('Vellora makes it itself, on any Computer.')] : []),
    `${comparison}.`,
    ...(!ready && action ? [t(READY_WORDS[action])] : []),
  ].join(' ')
}

function costNote(tool: RoutedTool, saved: StepTool): string {
  const isPaid = tool.cost === 'paid'
  if (isPaid === (saved.cost === 'paid')) return ''
  return isPaid ? t(', but paid, so each Post costs more') : t(', and free, so each Post costs less')
}
