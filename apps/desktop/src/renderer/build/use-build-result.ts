import { useState } from 'react'
import type { AcceptProblem } from '../logic/agent/build-results.ts'
import { BUILD_KEPT } from '../shared/pipelines/build-stage.ts'
import { useOneAtATime } from '../shared/use-one-at-a-time.ts'
import { onBuildEnded, usePipelineRead } from './use-pipeline-read.ts'

export type BuildResultControl = ReturnType<typeof useBuildResult>

export function useBuildResult(pageId: string, pipelineId: string, onKept?: () => void) {
  const { buildResult } = window.vellora
  const { value: result, show } = usePipelineRead(pipelineId, buildResult.read, [onBuildEnded])
  const { running, run } = useOneAtATime<'accept'>()
  // A refusal is about one result: the next one starts without it.
  const [refused, setRefused] = useState<{ readonly of: typeof result; readonly problem: AcceptProblem }>()

  async function accept() {
    setRefused(undefined)
    const answer = await buildResult.accept(pageId, pipelineId).catch(() => undefined)
    if (!answer?.ok) return setRefused({ of: result, problem: answer?.problem ?? 'failed' })
    show(answer.result)
    window.dispatchEvent(new Event(BUILD_KEPT))
    onKept?.()
  }

  return {
    result,
    accepting: running !== undefined,
    problem: refused?.of === result ? refused?.problem : undefined,
    looksGood: () => void run('accept', accept),
    forget: () => show(undefined),
  }
}
