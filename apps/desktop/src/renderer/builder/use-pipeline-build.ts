import type { BuildView } from '@vellora/records/builds/build-wait.ts'
import { type BuildResultControl, useBuildResult } from '../build/use-build-result.ts'
import { useBuildView } from '../build/use-build-view.ts'
import type { PipelineView } from '../logic/pipelines/pipelines.ts'

/** The Pipeline's Build on this Computer. */
export type PipelineBuild = {
  readonly view: BuildView | undefined
  readonly built: BuildResultControl
  readonly running: boolean
  /** It runs, or its result waits for the person: a test Post would test another Recipe. */
  readonly open: boolean
  /** It is open and brings a Recipe of its own: the saved one makes none of the Pipeline's Posts. */
  readonly bringsRecipe: boolean
}

export function usePipelineBuild(pageId: string, head: PipelineView, onKept: () => void): PipelineBuild {
  const view = useBuildView(head.id)
  const built = useBuildResult(pageId, head.id, onKept)
  const { result } = built
  const running = view !== undefined && !view.ended
  // One that made nothing yet leaves the Pipeline with an Example's Recipe, which nobody asked for.
  const isComposed = (view?.start ?? 'as_it_is') !== 'as_it_is'
  const hasMade = view !== undefined && view.ended?.outcome.kind !== 'nothing'
  const hasResult = result !== undefined || hasMade || isComposed
  // A Pipeline that somebody turned on meanwhile makes its Posts, whatever is built here.
  const isBeforeLive = head.state === 'draft' || head.state === 'trial'
  const open =
    (running && isBeforeLive) || (head.state === 'draft' && hasResult && result?.accepted === undefined)
  const { start = 'as_it_is' } = (running ? view : (result ?? view)) ?? {}
  return { view, built, running, open, bringsRecipe: open && start !== 'as_it_is' }
}
