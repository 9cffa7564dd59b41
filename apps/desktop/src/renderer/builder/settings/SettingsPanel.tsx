import { t } from '@vellora/records/core/words.ts'
import type { SpentByTool } from '@vellora/records/costs/spent-by-tool.ts'
import type { CostRiseRequest } from '@vellora/records/making/autopilot.ts'
import { pausedPosts } from '@vellora/records/pipelines/paused-posts.ts'
import { useState } from 'react'
import { Presence } from '../../kit/motion/Presence.tsx'
import { usePushed } from '../../kit/state/use-pushed.ts'
import { useRead } from '../../kit/state/use-read.ts'
import { CostOkDialog } from '../../making/CostOkDialog.tsx'
import { PIPELINES_CHANGED } from '../../shared/change-notices.ts'
import { usePostSheetOpener } from '../../shared/posts/post-sheet-opener.ts'
import type { Builder, PanelProps } from '../builder.ts'
import { forecastInputsOf } from './autopilot-forecast.ts'
import { BalancesBlock } from './BalancesBlock.tsx'
import { OvernightPicturesBlock } from './OvernightPicturesBlock.tsx'
import { SettingsTab } from './SettingsTab.tsx'

export function SettingsPanel({ builder }: PanelProps) {
  const { head, list, recipe, settings, now } = builder
  const { pageTimeZone } = list
  const { open } = usePostSheetOpener()
  const { asks: read, onAsksChange: onChange } = window.vellora.autopilot
  const ask = usePushed({ read, onChange })?.find(({ pipelineId }) => pipelineId === head.id)
  const steps = recipe.phase === 'ready' ? recipe.current?.steps : undefined
  return (
    <SettingsTab
      settings={settings}
      pipelineState={head.state}
      editable={builder.editable}
      trialCost={trialCostOf(builder)}
      forecast={<BalancesBlock {...forecastInputsOf(builder)} />}
      now={now}
      pageTimeZone={pageTimeZone}
      viewer={builder.viewer}
      posts={pausedPosts(head.entry.posts)}
      onOpenPost={postId => open(list.pageId, postId)}
      onSwitchOnAutopilot={builder.switchOnAutopilot}
      autopilotAsk={ask?.by ? undefined : ask}
      evening={<Evening builder={builder} ask={ask?.by && ask} />}
      capTools={steps && builder.capTools}
      recipeSteps={steps}
      grokPlates={steps?.some(step => step.kind === 'tool' && step.tool === 'grok') ?? false}
    />
  )
}

function Evening({ builder, ask }: PanelProps & { readonly ask: CostRiseRequest | undefined }) {
  const { list, head, viewer, editable, toast, onSignIn } = builder
  const [isGiving, setGiving] = useState(false)
  const ids = { pageId: list.pageId, pipelineId: head.id }
  const reader = useRead(
    () => window.vellora.autopilot.evening(ids.pageId, head.id),
    `${ids.pageId}/${head.id}`,
    { refreshOn: PIPELINES_CHANGED },
  )
  return (
    <>
      <OvernightPicturesBlock
        {...ids}
        reader={reader}
        ask={ask}
        pageTimeZone={list.pageTimeZone}
        viewer={viewer}
        editable={editable}
        onGive={() => setGiving(true)}
        onTakenBack={() => toast(t('The OK is taken back. Posts are picked up by hand again.'))}
      />
      <Presence>
        {isGiving && (
          <CostOkDialog
            subject={{ kind: 'evening', ...ids, pipelineName: head.name, again: ask !== undefined }}
            onClose={() => setGiving(false)}
            onSignIn={onSignIn}
            onPickedUp={() => {
              setGiving(false)
              toast(t('This Computer picks each Post up at 21:00 the evening before.'))
              if (reader.phase !== 'loading') reader.reload()
            }}
          />
        )}
      </Presence>
    </>
  )
}

function trialCostOf({ trial }: Builder): SpentByTool | undefined {
  return trial.phase === 'ready' && trial.trialPost?.made ? trial.trialPost.spent : undefined
}
