/** Options of the Recipe runner, made from a job's hooks. Each gives no option when its hook is absent. */
import type { MakingPost } from '@vellora/records/making/making-post.ts'
import type { Recipe } from '@vellora/records/recipes/recipe.ts'
import type { RunRecipeOptions } from '../../runner/run-types.ts'
import { describeFailure } from '../../session/describe-failure.ts'
import type { PostJob, ProgressListener } from './making-dependencies.ts'
import type { BroughtRemake } from './pick-up-ok.ts'

type Hooks = Pick<PostJob, 'post' | 'deps'>
type Option<Name extends keyof RunRecipeOptions> = Pick<RunRecipeOptions, Name>

export function progressOf(job: Hooks, recipe?: Recipe): Option<'onProgress'> {
  const { postId, version } = job.post
  const listeners = [recipe && boundaryListener(job, recipe), job.deps.progress].filter(each => !!each)
  if (listeners.length === 0) return {}
  return {
    onProgress(event) {
      for (const listener of listeners) {
        try {
          listener({ ...event, postId, version })
        } catch {
          // Progress only informs: it never fails a Post.
        }
      }
    },
  }
}

export function lessonsOf({ post, deps: { lessons } }: Hooks): Option<'lessons'> {
  return lessons ? { lessons: () => lessons(post) } : {}
}

export function liveLessonsOf({ post, deps: { liveLessons, log } }: Hooks): Option<'liveLessons'> {
  if (!liveLessons) return {}
  const { keep, recent, cameBack } = liveLessons
  const logged = (what: string) => (error: unknown) => {
    log(`Post ${post.postId}: ${what} (${describeFailure(error)}).`)
    throw error
  }
  return {
    liveLessons: {
      keep: drafts => keep(post, drafts).catch(logged('a Lesson could not be kept with the Pipeline')),
      recent: () =>
        recent(post).catch(logged("what Vellora fixed on the Pipeline's last Posts could not be read")),
      cameBack:
        cameBack &&
        (() => cameBack(post).catch(logged('the Lessons whose fault came back could not be checked'))),
    },
  }
}

export function materialsOf({ post, deps: { materials, log } }: Hooks): Option<'materials'> {
  if (!materials) return {}
  return {
    async materials() {
      const checked = await materials(post)
      for (const line of checked?.supplied ?? []) log(`Post ${post.postId}: ${line}`)
      return checked
    },
  }
}

export function orderAgainOf({ orderAgain, stepRetries }: MakingPost): Option<'orderAgain'> {
  return orderAgain ? { orderAgain: { step: orderAgain, retry: Math.max(stepRetries, 1) } } : {}
}

/** A Redo that another Computer had begun goes back to the same step. */
export function workOf(
  { work }: MakingPost,
  remade?: BroughtRemake['remade'],
): Option<'startFix' | 'startRedo'> {
  if (work.kind === 'fix') return { startFix: work.fixId }
  if (work.kind !== 'redo') return {}
  const { redoId: id, note, approved } = work
  return { startRedo: { id, note, approved, ...(remade && { from: remade.from }) } }
}

function boundaryListener({ post, deps }: Hooks, recipe: Recipe): ProgressListener | undefined {
  try {
    return deps.stepBoundaries?.(post, recipe)
  } catch (error) {
    deps.log(
      `Post ${post.postId}: the other Members will not see which step it is at (${describeFailure(error)}).`,
    )
    return undefined
  }
}
