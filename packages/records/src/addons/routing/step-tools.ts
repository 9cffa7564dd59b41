import { isBoolean, isTextUpTo, type ReadResult, unreadable } from '../../core/parsed.ts'
import { by, matching, needs, oneOf, type Read, readerOf, resultReaderOf } from '../../core/shape.ts'
import { t } from '../../core/words.ts'
import { STEP_ID } from '../../recipes/post-folder-paths.ts'
import { ADDON_STEPS } from '../addon-entry.ts'
import { TOOL_COSTS } from '../tool-cost.ts'
import { STEP_NEED_WORDS_MOST } from './step-need.ts'

/** The id of an Add-on, of a Tool Account or of a Stand-in. */
export const TOOL_ID = /^[a-z0-9][a-z0-9:_.-]{0,79}$/
const isToolId = matching(TOOL_ID)
export const STEP_TOOLS_MOST = 20
/** The longest name or reason that a step tool may hold. */
export const STEP_TOOL_TEXT_MOST = 300

const readNeed = readerOf({ words: value => isTrimmed(value, STEP_NEED_WORDS_MOST), hebrew: isBoolean })

/** The tool that was picked for one step of a Recipe, and why. */
export type StepTool = Read<ReturnType<typeof stepToolReader>>

/** Reads the step tool at a place of a list, counted from 0. */
export function readStepTool(value: unknown, place: number): ReadResult<StepTool> {
  return stepToolReader(t('Step tool {number}', { number: place + 1 }))(value)
}

/** Reads a step tool that stands alone. */
export function readOneStepTool(value: unknown): ReadResult<StepTool> {
  return stepToolReader(t("The step's tool"))(value)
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

function stepToolReader(where: string) {
  const noName = () => t('{where} has a tool or Stand-in with no name.', { where })
  return resultReaderOf(
    {
      stepId: needs(matching(STEP_ID), () =>
        t('{where} names a step that is not a plain folder name.', { where }),
      ),
      step: needs(oneOf(ADDON_STEPS), () =>
        t('{where} is for a kind of step Vellora does not have.', { where }),
      ),
      need: needs(by(readNeed), () =>
        t('{where} has no need of 1 to {most} characters and a yes or no for Hebrew.', {
          where,
          most: STEP_NEED_WORDS_MOST,
        }),
      ),
      tool: needs(isToolId, () => t('{where} has a tool that is not an id.', { where })),
      /** The free way that makes the step where the tool is missing. */
      standIn: needs(isToolId, () => t('{where} has a Stand-in that is not an id.', { where })),
      toolName: needs(isWords, noName),
      standInName: needs(isWords, noName),
      cost: needs(oneOf(TOOL_COSTS), () =>
        t('{where} has a cost that is not free, on your plan or paid.', { where }),
      ),
      reason: needs(isWords, () =>
        t('{where} has no reason of up to {most} characters.', { where, most: STEP_TOOL_TEXT_MOST }),
      ),
      by: needs(oneOf(['vellora', 'member']), () =>
        t('{where} does not say whether Vellora or a Member decided it.', { where }),
      ),
    },
    () => t('{where} is not an object.', { where }),
  )
}

function isWords(value: unknown): value is string {
  return isTrimmed(value, STEP_TOOL_TEXT_MOST)
}

/** Whether a value is a text within a length, with no white space at either end. */
function isTrimmed(value: unknown, most: number): value is string {
  return isTextUpTo(value, most) && value.trim() === value
}
