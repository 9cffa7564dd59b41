import type { MakingSteps } from '@vellora/records/making/making-steps.ts'
import { useEffect, useState } from 'react'

export type PlanRef = {
  readonly pageId: string
  readonly pipelineId: string
  readonly postId: string
  readonly version: number
}

/** The step plan of a Post's Version, read again whenever `refresh` changes. A failed read keeps the last plan. */
export function usePostMakingPlan(post: PlanRef | null, refresh?: unknown): MakingSteps | null {
  const { pageId, pipelineId, postId, version } = post ?? {}
  const [loaded, setLoaded] = useState<{ postId: string; version: number; plan: MakingSteps }>()

  useEffect(() => {
    if (!pageId || !pipelineId || !postId || !version) return
    let isWanted = true
    window.vellora.postMaking.read(pageId, pipelineId, postId, version).then(
      plan => isWanted && plan && setLoaded({ postId, version, plan }),
      () => {},
    )
    return () => {
      isWanted = false
    }
  }, [pageId, pipelineId, postId, version, refresh])

  return loaded && loaded.postId === postId && loaded.version === version ? loaded.plan : null
}
