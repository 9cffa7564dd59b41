import {
  type LackingTools,
  type StandInUse,
  standInUses,
} from '@vellora/records/addons/routing/stand-in-making.ts'
import type { StepTool } from '@vellora/records/addons/routing/step-tools.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { useMemo } from 'react'
import { useRead } from '../../kit/state/use-read.ts'
import { useAddonInstalls } from '../../shared/tools/use-addons.ts'
import { useReloadOnInstall } from '../../shared/tools/use-tool-advice.ts'

const NOTHING_LACKING: LackingTools = {}

/** The steps that this Computer makes with their Stand-ins, because it lacks their tools. */
export function useStandInUses(steps: readonly Step[], tools: readonly StepTool[]): readonly StandInUse[] {
  const read = useRead(window.vellora.standIn.lacking, 'lacking', { refreshOnFocus: true })
  useReloadOnInstall(read, useAddonInstalls())
  const lacking = read.phase === 'ready' ? read.value : NOTHING_LACKING
  return useMemo(() => standInUses(steps, tools, lacking), [steps, tools, lacking])
}
