import { t } from '@vellora/records/core/words.ts'
import { costQuantity } from '@vellora/records/costs/cost-words.ts'
import { testPostName } from '@vellora/records/pipelines/pipeline-format.ts'
import { usePostSheetOpener } from '../../post-sheet/post-sheet-opener.ts'
import type { Builder, PanelProps } from '../builder.ts'
import { BalancesBlock } from './BalancesBlock.tsx'
import { SettingsTab } from './SettingsTab.tsx'
import type { TrialCost } from './SpendingSheets.tsx'

export function SettingsPanel({ builder }: PanelProps) {
  const { head, list, recipe, settings, now } = builder
  const { pageTimeZone } = list
  const { open } = usePostSheetOpener()
  const steps = recipe.phase === 'ready' ? recipe.current?.steps : undefined
  return (
    <SettingsTab
      settings={settings}
      pipelineState={head.state}
      editable={builder.editable}
      trialCost={trialCostOf(builder)}
      forecast={<BalancesBlock {...{ head, pageTimeZone, now, recipe, settings }} steps={steps ?? []} />}
      now={now}
      pageTimeZone={pageTimeZone}
      viewer={builder.viewer}
      onOpenPost={postId => open(list.pageId, postId)}
      capTools={steps && builder.capTools}
      recipeSteps={steps}
      grokPlates={steps?.some(step => step.kind === 'tool' && step.tool === 'grok') ?? false}
    />
  )
}

function trialCostOf({ trial, settings, head }: Builder): TrialCost | undefined {
  if (trial.phase !== 'ready' || !trial.trialPost?.made || settings.phase !== 'ready') return undefined
  const used = trial.trialPost.creditsUsed
  const cap = settings.settings.creditCaps.higgsfield
  return {
    percent: cap > 0 ? (used / cap) * 100 : null,
    sentence: t('The {test} used {amount}.', {
      test: testPostName(head.format),
      amount: costQuantity('higgsfield', used),
    }),
  }
}
