import type { PipelineEntry, PipelinesList } from '@vellora/records/pipelines/pipelines-list.ts'
import { useEffect } from 'react'
import { useRead } from '../../kit/state/use-read.ts'
import { PIPELINES_CHANGED } from '../../shared/change-notices.ts'

const READ_AGAIN_MS = 60_000

/** How a Pipeline that was made from the chat stands now: somebody may have turned it on. `null` once it is deleted. */
export function usePipelineNow(
  pageId: string | undefined,
  pipelineId: string,
): PipelineEntry | null | undefined {
  const list = useRead<PipelinesList | undefined>(
    async () => (pageId ? window.vellora.pipelines.list(pageId) : { ok: true, value: undefined }),
    pageId ?? '',
    { refreshOnFocus: true, refreshEvery: READ_AGAIN_MS, refreshOn: PIPELINES_CHANGED },
  )
  const catchUp = list.phase === 'ready' ? list.catchUp : undefined
  useEffect(
    () =>
      window.vellora.calendar.onChanged(changed => {
        if (changed.pageId === pageId && changed.change === 'pipelines') catchUp?.()
      }),
    [pageId, catchUp],
  )
  if (list.phase !== 'ready' || !list.value) return undefined
  return list.value.pipelines.find(({ id }) => id === pipelineId) ?? null
}
