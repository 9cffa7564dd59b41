import { isOneOf, isRecord, isTextUpTo, type ReadResult, unreadable } from '../../core/parsed.ts'
import { type AddProblem, readFields } from '../../core/read-fields.ts'
import { t } from '../../core/words.ts'
import { STEP_ID } from '../../recipes/post-folder-paths.ts'
import { ADDON_STEPS, type AddonStep } from '../addon-entry.ts'
import { TOOL_COSTS, type ToolCost } from '../tool-cost.ts'
import { STEP_NEED_WORDS_MOST, type StepNeed } from './step-need.ts'

/** The id of an Add-on, of a Tool Account or of a Stand-in. */
export const TOOL_ID = /^[a-z0-9][a-z0-9:_.-]{0,79}$/
export const STEP_TOOLS_MOST = 20
/** The longest name or reason that a step tool may hold. */
export const STEP_TOOL_TEXT_MOST = 300
const DECIDERS = ['vellora', 'member'] as const

/** The tool that was picked for one step of a Recipe, and why. */
export type StepTool = {
  readonly stepId: string
  readonly step: AddonStep
  readonly need: Pick<StepNeed, 'words' | 'hebrew'>
  readonly tool: string
  readonly toolName: string
  readonly cost: ToolCost
  /** The free way that makes the step where the tool is missing. */
  readonly standIn: string
  readonly standInName: string
  readonly reason: string
  readonly by: (typeof DECIDERS)[number]
}

/** Reads the step tool at a place of a list, counted from 0. */
export function readStepTool(value: unknown, place: number): ReadResult<StepTool> {
  return readAs(value, t('Step tool {value}', { value: place + 1 }))
}

/** Reads a step tool that stands alone. */
export function readOneStepTool(value: unknown): ReadResult<StepTool> {
  return readAs(value, t("The step's tool"))
}

export function readStepTools(value: unknown): ReadResult<readonly StepTool[]> {
  if (!Array.isArray(value)) return unreadable(t('The tools of the steps are not a list.'))
  if (value.length > STEP_TOOLS_MOST) return unreadable(t('A Recipe has at most 20 steps with a tool.'))
  const tools = new Map<string, StepTool>()
  const problems: string[] = []
  for (const [place, item] of value.entries()) {
    const read = readStepTool(item, place)
    if (!read.ok) problems.push(...read.problems)
    else if (tools.has(read.value.stepId)) {
      problems.push(t('The step "{stepId}" has more than one tool.', { stepId: read.value.stepId }))
    } else tools.set(read.value.stepId, read.value)
  }
  return problems.length > 0 ? { ok: false, problems } : { ok: true, value: [...tools.values()] }
}

/** A sentence for every step tool whose step the Recipe lacks. */
export function checkStepTools(
  tools: readonly StepTool[],
  steps: readonly { readonly id: string }[],
): readonly string[] {
  const ids = new Set(steps.map(({ id }) => id))
  return tools
    .filter(({ stepId }) => !ids.has(stepId))
    .map(({ stepId }) =>
      t('The tool of the step "{stepId}" is for a step the Recipe does not have.', { stepId }),
    )
}

function readAs(value: unknown, where: string): ReadResult<StepTool> {
  if (!isRecord(value)) return unreadable(t('{where} is not an object.', { where }))
  return readFields(addProblem => readStepToolFields(value, where, addProblem))
}

function readStepToolFields(value: Readonly<Record<string, unknown>>, where: string, addProblem: AddProblem) {
  const stepId =
    matching(STEP_ID, value.stepId) ??
    addProblem(t('{where} names a step that is not a plain folder name.', { where }))
  const step = isOneOf(ADDON_STEPS, value.step)
    ? value.step
    : addProblem(t('{where} is for a kind of step Vellora does not have.', { where }))
  const need =
    readNeed(value.need) ??
    addProblem(
      t('{where} has no need of 1 to {STEP_NEED_WORDS_MOST} characters and a yes or no for Hebrew.', {
        where,
        STEP_NEED_WORDS_MOST,
      }),
    )
  const tool =
    matching(TOOL_ID, value.tool) ?? addProblem(t('{where} has a tool that is not an id.', { where }))
  const standIn =
    matching(TOOL_ID, value.standIn) ?? addProblem(t('{where} has a Stand-in that is not an id.', { where }))
  const names =
    readNames(value.toolName, value.standInName) ??
    addProblem(t('{where} has a tool or Stand-in with no name.', { where }))
  const cost = isOneOf(TOOL_COSTS, value.cost)
    ? value.cost
    : addProblem(t('{where} has a cost that is not free, on your plan or paid.', { where }))
  const reason = isTrimmed(value.reason, STEP_TOOL_TEXT_MOST)
    ? value.reason
    : addProblem(
        t('{where} has no reason of up to {STEP_TOOL_TEXT_MOST} characters.', {
          where,
          STEP_TOOL_TEXT_MOST,
        }),
      )
  const by = isOneOf(DECIDERS, value.by)
    ? value.by
    : addProblem(t('{where} does not say whether Vellora or a Member decided it.', { where }))
  const { toolName, standInName } = names ?? {}
  return { stepId, step, need, tool, toolName, cost, standIn, standInName, reason, by }
}

function readNeed(value: unknown): StepTool['need'] | undefined {
  if (!isRecord(value)) return undefined
  const { words, hebrew } = value
  return isTrimmed(words, STEP_NEED_WORDS_MOST) && typeof hebrew === 'boolean' ? { words, hebrew } : undefined
}

function readNames(toolName: unknown, standInName: unknown) {
  return isTrimmed(toolName, STEP_TOOL_TEXT_MOST) && isTrimmed(standInName, STEP_TOOL_TEXT_MOST)
    ? { toolName, standInName }
    : undefined
}

function matching(pattern: RegExp, value: unknown): string | undefined {
  return typeof value === 'string' && pattern.test(value) ? value : undefined
}

/** Whether a value is a text within a length, with no white space at either end. */
function isTrimmed(value: unknown, most: number): value is string {
  return isTextUpTo(value, most) && value.trim() === value
}
