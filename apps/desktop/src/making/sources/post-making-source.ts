import type { MakingPost } from '@vellora/records/making/making-post.ts'
import { type MakingSteps, planStepOf } from '@vellora/records/making/making-steps.ts'
import type { PipelinesSource } from '../../pipelines/pipelines-source.ts'
import { learnedStepTimesFor, type PastStepTimesSource } from '../../runner/post-steps/past-step-times.ts'
import type { PostStepsSource } from '../../runner/post-steps/post-steps-source.ts'
import { describeFailure } from '../../session/describe-failure.ts'

const KEPT_FOR_MS = 5 * 60_000

type VersionRef = Pick<MakingPost, 'pageId' | 'pipelineId' | 'postId' | 'version'>
type Plan = Pick<MakingSteps, 'steps' | 'learned'>

export type PostMakingSource = {
  /** Never rejects. Null when the Pipeline's Recipe cannot be read. */
  readonly read: (asked: VersionRef) => Promise<MakingSteps | null>
  readonly forget: () => void
}

export type PostMakingDeps = {
  readonly recipe: PipelinesSource['recipe']
  readonly steps: Pick<PostStepsSource, 'read'>
  readonly past: PastStepTimesSource
  readonly log: (line: string) => void
  readonly now?: () => number
}

/** The step list of a Post. The Recipe and the learned times are cached; the saved steps are read each time. */
export function postMakingSource({
  recipe,
  steps,
  past,
  log,
  now = Date.now,
}: PostMakingDeps): PostMakingSource {
  const cache = new Map<string, { readonly startedAt: number; readonly plan: Promise<Plan | undefined> }>()

  function logUnread({ postId }: VersionRef, what: string) {
    return (error: unknown) => {
      log(`Post ${postId}: ${what} could not be read for the step list (${describeFailure(error)}).`)
      return undefined
    }
  }

  async function readPlan(asked: VersionRef): Promise<Plan | undefined> {
    const [saved, learned] = await Promise.all([
      recipe(asked.pageId, asked.pipelineId).catch(logUnread(asked, 'the Recipe')),
      learnedStepTimesFor(past, asked, log),
    ])
    return saved?.current ? { steps: saved.current.steps.map(planStepOf), learned } : undefined
  }

  async function cachedPlan(asked: VersionRef): Promise<Plan | undefined> {
    for (const [key, { startedAt }] of cache) if (now() - startedAt > KEPT_FOR_MS) cache.delete(key)
    const key = [asked.pageId, asked.pipelineId, asked.postId, asked.version].join('/')
    const entry = cache.get(key) ?? { startedAt: now(), plan: readPlan(asked) }
    cache.set(key, entry)
    const plan = await entry.plan
    if (!plan && cache.get(key) === entry) cache.delete(key)
    return plan
  }

  return {
    async read(asked) {
      const plan = await cachedPlan(asked)
      if (!plan) return null
      const rows = await steps.read(asked.postId, asked.version).catch(logUnread(asked, 'the saved steps'))
      const saved = (rows ?? []).map(({ step, state, activeMs = null }) => ({ id: step, state, activeMs }))
      return { ...plan, saved }
    },
    forget: () => cache.clear(),
  }
}
