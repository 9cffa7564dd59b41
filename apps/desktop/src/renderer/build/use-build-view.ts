import type { BuildView } from '@vellora/records/builds/build-wait.ts'
import { usePushed } from '../kit/state/use-pushed.ts'

/** The Pipeline's Build on this Computer, if one was started since Vellora was. */
export function useBuildView(pipelineId: string): BuildView | undefined {
  const { builds } = window.vellora
  const isOwn = (view: BuildView) => view.pipelineId === pipelineId
  return usePushed<BuildView | undefined>(
    {
      read: async () => (await builds.current()).find(isOwn),
      onChange: show => builds.onChange(view => isOwn(view) && show(view)),
    },
    pipelineId,
  )
}
