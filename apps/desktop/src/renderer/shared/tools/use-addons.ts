import type { ComputerFacts } from '@vellora/records/addons/addons-page.ts'
import { type AddonInstalls, computerFromInstalls } from '@vellora/records/addons/install-standings.ts'
import { UNKNOWN_COMPUTER } from '@vellora/records/addons/routing/router-candidates.ts'
import { type NotNowRecord, withNotNow } from '@vellora/records/people/not-now.ts'
import { addonsUsedBy, type PipelineAddons } from '@vellora/records/pipelines/pipeline-addons.ts'
import type { WindowCallAnswer } from '@vellora/records/window/window-call.ts'
import { useEffect, useState } from 'react'
import { usePushed } from '../../kit/state/use-pushed.ts'
import { useRead } from '../../kit/state/use-read.ts'
import { addonStepOf, type PipelineSteps } from '../../logic/addon-suggestions.ts'
import { useAccountsView } from './use-accounts-view.ts'

export type PipelineUsingAddons = PipelineAddons & PipelineSteps

/** The installer's state; `undefined` until it is known. */
export function useAddonInstalls(): AddonInstalls | undefined {
  const { state, onChange } = window.vellora.addons.installs
  return usePushed({ read: state, onChange })
}

export function useToolAccounts() {
  return useAccountsView(window.vellora.toolAccounts)
}

/** What this Computer has; `undefined` until both the installer and the graphics card have answered. */
export function useComputerFacts(installs: AddonInstalls | undefined): ComputerFacts | undefined {
  const card = useRead(
    async () => {
      const { computers, addons } = window.vellora
      const [graphicsCard, vulkan] = await Promise.all([computers.graphicsCard(), addons.vulkan()])
      return { ok: true, value: { graphicsCard, vulkan } }
    },
    'graphics-card',
    { remember: 'addons.graphics-card' },
  )
  if (!installs || card.phase === 'loading') return undefined
  return computerFromInstalls(installs, { ...UNKNOWN_COMPUTER, ...(card.phase === 'ready' && card.value) })
}

/** The suggestions that were put away; `undefined` until they are known, so that none shows for a moment. */
export function useNotNow(): {
  readonly record: NotNowRecord | undefined
  /** Puts the suggestion of an Add-on away for good. */
  readonly say: (pageId: string, addonId: string) => void
} {
  const [record, setRecord] = useState<NotNowRecord>()
  useEffect(() => {
    window.vellora.addons.notNow().then(setRecord, () => setRecord({}))
  }, [])

  function say(pageId: string, addonId: string) {
    setRecord(last => withNotNow(last ?? {}, pageId, addonId))
    window.vellora.addons.sayNotNow(pageId, addonId).catch(() => {})
  }
  return { record, say }
}

/** The Page's Pipelines that have not ended, with what their Recipes use; none until they are read. */
export function usePipelinesUsingAddons(pageId: string | undefined): readonly PipelineUsingAddons[] {
  const read = useRead(
    async () => (pageId ? readPipelines(pageId) : { ok: true, value: [] }),
    pageId ?? 'no-page',
  )
  return read.phase === 'ready' ? read.value : []
}

async function readPipelines(pageId: string): Promise<WindowCallAnswer<readonly PipelineUsingAddons[]>> {
  const { pipelines } = window.vellora
  const list = await pipelines.list(pageId)
  if (!list.ok) return list
  const reads = list.value.pipelines
    .filter(({ state }) => state !== 'ended')
    .map(async ({ id, name, state }) => {
      const recipe = await pipelines.recipe(pageId, id)
      const { steps = [], tools = [] } = (recipe.ok && recipe.value.current) || {}
      const uses = steps.flatMap(step => addonStepOf(step) ?? [])
      return { pipelineId: id, pipelineName: name, state, addons: addonsUsedBy(steps), steps: uses, tools }
    })
  return { ok: true, value: await Promise.all(reads) }
}
