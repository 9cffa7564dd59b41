import type { PipelinesList } from '@vellora/records/pipelines/pipelines-list.ts'
import { useEffect, useRef } from 'react'
import { type ReadState, useRead } from '../kit/state/use-read.ts'
import { PAGE_CHANGED, PIPELINES_CHANGED, POSTS_CHANGED } from '../shared/change-notices.ts'
import { useFrame } from '../shared/frame/frame-context.ts'

const WHILE_FILLING_MS = 5000
const OTHERWISE_MS = 60_000

/** A Page's Pipelines, kept current. It also raises the notices on which the builder's own readers read again. */
export function usePipelinesList(pageId: string, awaitsPosts: boolean): ReadState<PipelinesList> {
  const read = useRead(() => window.vellora.pipelines.list(pageId), pageId, {
    refreshOnFocus: true,
    refreshEvery: awaitsPosts ? WHILE_FILLING_MS : OTHERWISE_MS,
    refreshOn: [PIPELINES_CHANGED, POSTS_CHANGED, PAGE_CHANGED].join(' '),
  })

  useEffect(
    () =>
      window.vellora.calendar.onChanged(changed => {
        if (changed.pageId !== pageId) return
        if (changed.change === 'pipelines') window.dispatchEvent(new Event(PIPELINES_CHANGED))
        if (changed.change === 'posts') window.dispatchEvent(new Event(POSTS_CHANGED))
      }),
    [pageId],
  )

  const { pipelinesMade } = useFrame()
  const handled = useRef(pipelinesMade)
  useEffect(() => {
    if (pipelinesMade === handled.current || read.phase === 'loading') return
    handled.current = pipelinesMade
    read.reload()
  }, [pipelinesMade, read])

  return read
}
