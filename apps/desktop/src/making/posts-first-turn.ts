import { type BuildWait, buildTurnWait, isDueBeforeBuild } from '@vellora/records/builds/build-turn.ts'
import type { HostTurn } from '../build/working-time.ts'
import type { PostsFirst } from './exclusive-tasks.ts'

/**
 * The turn of a Build: steps that a person waits for and Posts that are due go first, and the last of the AI plan is
 * left to them. `usesPlanUp` aborts when the Member lets the Build have that too.
 */
export function postsFirstTurn(
  { queued, letPostsGo, letAwaitedGo }: PostsFirst,
  usesPlanUp?: AbortSignal,
): HostTurn {
  async function sitOut({ why, until = '' }: BuildWait, stop: AbortSignal) {
    const due = new AbortController()
    const timer = setTimeout(() => due.abort(), Date.parse(until) - Date.now() || 0)
    const leave = why === 'plan_nearly_used' && usesPlanUp ? [usesPlanUp] : []
    await letPostsGo(() => !stop.aborted, AbortSignal.any([due.signal, stop, ...leave]))
    clearTimeout(timer)
  }

  return async ({ leftMs, ...asked }, waiting, stop) => {
    let plan = asked
    while (!stop.aborted) {
      await letAwaitedGo()
      const facts = { ...plan, now: Date.now(), leftMs, posts: queued(), usesPlanUp: usesPlanUp?.aborted }
      const wait = buildTurnWait(facts)
      if (!wait) return
      waiting(wait)
      if (wait.why === 'post_due') {
        await letPostsGo(post => !stop.aborted && isDueBeforeBuild(post, { now: Date.now(), leftMs }))
      } else {
        await sitOut(wait, stop)
        plan = {}
      }
    }
  }
}
