import { useRead } from '../../kit/state/use-read.ts'
import { PIPELINES_CHANGED } from '../../shared/change-notices.ts'

/** The colours that a Pipeline has of its own; none until they are read. */
export function useOwnColours(pageId: string, pipelineId: string): readonly string[] {
  const read = useRead(() => window.vellora.rulesLook.read(pageId, pipelineId), `${pageId}/${pipelineId}`, {
    refreshOn: PIPELINES_CHANGED,
  })
  return read.phase === 'ready' ? read.value.look.colours : []
}
