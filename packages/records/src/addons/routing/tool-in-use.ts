import { fitLine } from '../../core/line-fitting.ts'
import { t } from '../../core/words.ts'
import type { ExampleId } from '../../recipes/examples.ts'
import { madeWith, OWN_TOOL, RECIPE_SLOTS } from './recipe-slots.ts'
import { STEP_TOOL_TEXT_MOST, type StepTool } from './step-tools.ts'

/** A step's tool as Posts are made: in place of one that cannot make the step, the Example's own. */
export function toolInUse(example: ExampleId, saved: StepTool): StepTool {
  const slot = RECIPE_SLOTS[example].find(({ stepId }) => stepId === saved.stepId)
  if (!slot || madeWith(slot, saved) === saved.tool) return saved
  const { name: toolName, cost } = OWN_TOOL[slot.own]
  const reason = t("{toolName} can't do this step, so {other} does it.", {
    toolName: t(saved.toolName),
    other: toolName,
  })
  return { ...saved, tool: slot.own, toolName, cost, reason: fitLine(reason, STEP_TOOL_TEXT_MOST) }
}
