import type { PipelinesList } from '@vellora/records/pipelines/pipelines-list.ts'
import { useEffect, useEffectEvent, useState } from 'react'
import { BUILDER_EDITS, type BuilderTabId, builderTabOf } from '../builder/builder-tab-list.ts'
import { useFrame, useScreenTarget } from '../shared/frame/frame-context.ts'
import { useRepressEntry } from '../shared/frame/section-repress.ts'
import { useUnsavedGuard } from '../shared/frame/unsaved-edits.ts'

export type OpenedBuilder = {
  readonly pipelineId: string
  readonly tab: BuilderTabId | undefined
  /** Grows with every request, so that one for the same Pipeline starts its builder again. */
  readonly request: number
  /** It took the place of an open builder, and so does not arrive. */
  readonly replaces: boolean
}

type OpenBuilder = {
  readonly opened: OpenedBuilder | undefined
  readonly open: (pipelineId: string, tab?: BuilderTabId) => void
  /** Opens a new Pipeline as soon as the list holds it. */
  readonly openOnceListed: (pipelineId: string) => void
  readonly close: () => void
}

/** Which Pipeline the builder shows, as the screen and the frame ask for it. */
export function useOpenBuilder(list: PipelinesList | undefined, reload: () => void): OpenBuilder {
  const { showingPipeline } = useFrame()
  const guard = useUnsavedGuard()
  const [{ opened }, setState] = useState<{ readonly opened?: OpenedBuilder; readonly requests: number }>({
    requests: 0,
  })
  const [awaited, setAwaited] = useState<string>()

  function open(pipelineId: string, tab?: BuilderTabId) {
    setState(last => ({
      opened: { pipelineId, tab, request: last.requests, replaces: last.opened !== undefined },
      requests: last.requests + 1,
    }))
  }

  function close() {
    setState(({ requests }) => ({ requests }))
    reload()
  }

  // The frame has asked about unsaved edits by now.
  useScreenTarget(({ pipelineId, tab }) => {
    if (!pipelineId) return
    if (list && !list.pipelines.some(({ id }) => id === pipelineId)) reload()
    open(pipelineId, builderTabOf(tab))
  })
  useRepressEntry(opened && { close, owners: BUILDER_EDITS })

  const openAwaited = useEffectEvent(async (pipelineId: string) => {
    setAwaited(undefined)
    if (await guard.ask('close', BUILDER_EDITS)) open(pipelineId)
  })
  useEffect(() => {
    if (awaited && list?.pipelines.some(({ id }) => id === awaited)) void openAwaited(awaited)
  }, [awaited, list])

  const shownId = opened?.pipelineId
  const shownName = list?.pipelines.find(({ id }) => id === shownId)?.name
  useEffect(() => {
    if (!shownId || shownName === undefined) return
    showingPipeline(shownId, shownName)
    return () => showingPipeline(null)
  }, [shownId, shownName, showingPipeline])

  return { opened, open, openOnceListed: setAwaited, close }
}
