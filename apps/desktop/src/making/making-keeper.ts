import { OLDER_SIDE_TEXTS } from '@vellora/records/core/online-version.ts'
import { valueRead } from '@vellora/records/core/parsed.ts'
import type { CostTool } from '@vellora/records/costs/cost-tools.ts'
import { toolPaidBy } from '@vellora/records/costs/paid-steps.ts'
import type { MakingPost } from '@vellora/records/making/making-post.ts'
import { sideToUpdate } from '@vellora/records/people/session-state.ts'
import { parseRecipe } from '@vellora/records/steps/parse-recipe.ts'
import { createWarnings, type WarningLog } from '../base/warnings.ts'
import type { HomeKeeper } from '../home/home-keeper.ts'
import { createReadLoop } from '../keepers/read-loop.ts'
import { describeFailure } from '../session/describe-failure.ts'
import type { SessionKeeper } from '../session/session-keeper.ts'
import type { AwaitedTask, ExclusiveTask } from './exclusive-tasks.ts'
import type { PostMaker } from './post-maker.ts'
import { type MakingOutcome, notMade } from './process/worker-protocol.ts'
import type { MakingSource } from './sources/making-source.ts'

const DEFAULT_POLL_MS = 300_000
const DEFAULT_RETRY_MS = 30_000
/** Added to a time that the online service names, whose clock may be behind ours. */
const SPARE_MS = 2000

export const NOBODY_SIGNED_IN = 'Nobody is signed in on this computer, so it cannot make a Post.'

export type MakingKeeper = Pick<PostMaker, 'exclusively' | 'postsBeingMade' | 'makes' | 'cancel' | 'stop'> & {
  readonly refresh: () => Promise<void>
  /** A Tool Account changed: Posts that wait for a sign-in are looked at again. */
  readonly toolsChanged: () => Promise<void>
}

export type MakingKeeperDeps = {
  readonly session: Pick<SessionKeeper, 'state' | 'onChange'>
  readonly home: Pick<HomeKeeper, 'onPageChanged'>
  readonly source: Pick<MakingSource, 'list' | 'continueMaking'>
  readonly createMaker: () => PostMaker
  /** Without it, Posts that wait for a sign-in go on waiting. */
  readonly toolSignedIn?: (tool: CostTool) => Promise<boolean>
  /** Whether a Post's tool was signed out of, and has nothing more to hand over that was paid for. */
  readonly toolGivenUp?: (post: Pick<MakingPost, 'postId'>, tool: CostTool) => Promise<boolean>
  readonly madeByHand: (post: MakingPost) => Promise<boolean>
  readonly pickingUp: (post: MakingPost) => boolean
  readonly logger?: WarningLog
  readonly pollEveryMs?: number
  readonly retryAfterMs?: number
}

/** Keeps a Post maker for the signed-in Member, and hands it what the online service lists for this Computer. */
export function createMakingKeeper(deps: MakingKeeperDeps): MakingKeeper {
  const { session, home, source, pollEveryMs = DEFAULT_POLL_MS, retryAfterMs = DEFAULT_RETRY_MS } = deps
  const { warn, warnIfChanged, forget } = createWarnings(deps.logger)
  /** How many changes of Tool Accounts there had been when each Post was first queued, or last resumed. */
  const changesWhenQueued = new Map<string, number>()
  let leftAlone = new Set<string>()
  let toolChanges = 0
  let lastSkipped = 0
  let maker: PostMaker | undefined
  /** The stop of an earlier maker that is still under way. Two makers must never run at once. */
  let stopping: Promise<void> | undefined

  const loop = createReadLoop({
    session,
    read,
    retryAfterMs,
    failed: error =>
      warnIfChanged(`Could not read the Posts this computer must make: ${describeFailure(error)}`),
    signedIn() {
      if (!stopping) maker = deps.createMaker()
    },
    release,
  })
  const unfollowHome = home.onPageChanged(({ change }) => {
    if (change === 'posts') void loop.refresh()
  })

  async function read(hasSignedOut: () => boolean): Promise<number | undefined> {
    await stopping
    if (hasSignedOut()) return undefined
    maker ??= deps.createMaker()
    if (sideToUpdate(session.state())) return letPostsWait()
    const { posts: listed, skipped, readAgainAt } = await source.list()
    if (hasSignedOut()) return undefined
    if (sideToUpdate(session.state())) return letPostsWait()
    const posts = await withoutThoseByHand(listed.filter(post => !deps.pickingUp(post)))
    if (hasSignedOut()) return undefined
    forget()
    noteSkipped(skipped)
    const changes = toolChanges
    const resumed = await resumedOf(posts, changes)
    if (hasSignedOut()) return undefined
    const ready = [...posts.filter(post => !post.waiting), ...resumed]
    rememberQueued(posts, ready, resumed, changes)
    maker.setPosts(ready, resumed)
    const untilNamed = Date.parse(readAgainAt ?? '') - Date.now()
    return untilNamed > 0 ? Math.min(untilNamed + SPARE_MS, pollEveryMs) : pollEveryMs
  }

  /** They stay in the online service's list, which is read again as soon as either side was updated. */
  function letPostsWait(): number {
    maker?.setPosts([])
    for (const postId of changesWhenQueued.keys()) void maker?.cancel(postId)
    changesWhenQueued.clear()
    return pollEveryMs
  }

  /** What nobody sits and waits for begins once either side was updated. */
  async function exclusively(task: ExclusiveTask, awaited?: AwaitedTask): Promise<MakingOutcome> {
    const older = sideToUpdate(session.state())
    if (older && awaited) return notMade(OLDER_SIDE_TEXTS[older])
    if (older)
      await new Promise<void>(resolve => {
        const unfollow = session.onChange(state => {
          if (sideToUpdate(state)) return
          unfollow()
          resolve()
        })
      })
    // Whoever signs in again at once finds the earlier maker still stopping.
    if (!maker && loop.isActive()) await stopping
    if (loop.isActive()) maker ??= deps.createMaker()
    return maker?.exclusively(task, awaited) ?? notMade(NOBODY_SIGNED_IN)
  }

  async function withoutThoseByHand(posts: readonly MakingPost[]): Promise<readonly MakingPost[]> {
    const others: MakingPost[] = []
    const byHand = new Set<string>()
    for (const post of posts) {
      try {
        if (await deps.madeByHand(post)) byHand.add(post.postId)
        else others.push(post)
      } catch (error) {
        warn(
          `Post ${post.postId} was left alone because Vellora could not tell whether its Maker is making it by hand: ${describeFailure(error)}`,
        )
      }
    }
    for (const postId of byHand) {
      if (leftAlone.has(postId)) continue
      warn(
        `Post ${postId} is being made by hand on this computer, so it is not made here by itself, though its Pipeline is not Manual.`,
      )
    }
    leftAlone = byHand
    return others
  }

  function noteSkipped(skipped: number) {
    if (skipped > 0 && skipped !== lastSkipped) {
      warn(
        `${skipped} of the Posts this computer must make were left out: this version of Vellora cannot read them. Update Vellora.`,
      )
    }
    lastSkipped = skipped
  }

  /** Whoever signs out of an account whose sign-in ended has given it up: its steps are made the free way. */
  async function mayGoOn(
    post: Pick<MakingPost, 'postId'>,
    { tool, notConnected }: NonNullable<MakingPost['waiting']>,
  ): Promise<boolean> {
    if (await deps.toolSignedIn?.(tool)) return true
    return !notConnected && ((await deps.toolGivenUp?.(post, tool)) ?? false)
  }

  /** The waiting Posts that need not wait any more, and which the online service has let go on. */
  async function resumedOf(posts: readonly MakingPost[], changes: number): Promise<readonly MakingPost[]> {
    const resumed: MakingPost[] = []
    for (const { waiting, ...post } of posts) {
      if (!waiting) continue
      const isNeeded = paysFor(post, waiting.tool)
      // It paused with the Tool Accounts as they are now: it would only pause again.
      if (isNeeded && changesWhenQueued.get(post.postId) === changes) continue
      try {
        const goesOn = !isNeeded || (await mayGoOn(post, waiting))
        if (goesOn && (await source.continueMaking(post))) resumed.push(post)
      } catch (error) {
        warn(
          `Could not carry Post ${post.postId} on after its Tool Account was signed in again: ${describeFailure(error)}`,
        )
      }
    }
    return resumed
  }

  function rememberQueued(
    listed: readonly MakingPost[],
    ready: readonly MakingPost[],
    resumed: readonly MakingPost[],
    changes: number,
  ) {
    for (const id of changesWhenQueued.keys())
      if (!listed.some(({ postId }) => postId === id)) changesWhenQueued.delete(id)
    for (const { postId } of ready) if (!changesWhenQueued.has(postId)) changesWhenQueued.set(postId, changes)
    for (const { postId } of resumed) changesWhenQueued.set(postId, changes)
  }

  function release() {
    forget()
    lastSkipped = 0
    changesWhenQueued.clear()
    leftAlone.clear()
    // There is a maker only once those before it have stopped, so at most one stop is under way.
    stopping ??= maker
      ?.stop()
      .catch((error: unknown) =>
        warn(`A Post that was making could not be stopped: ${describeFailure(error)}`),
      )
      .finally(() => {
        stopping = undefined
      })
    maker = undefined
  }

  return {
    refresh: loop.refresh,
    toolsChanged() {
      toolChanges++
      return loop.refresh()
    },
    exclusively,
    postsBeingMade: () => maker?.postsBeingMade() ?? 0,
    makes: postId => maker?.makes(postId) ?? false,
    cancel: async postId => maker?.cancel(postId),
    async stop() {
      unfollowHome()
      loop.stop()
      await stopping
    },
  }
}

/** Whether a Post's Recipe, which may have changed since the Post paused, has a step that this tool makes. */
function paysFor({ recipe }: MakingPost, tool: CostTool): boolean {
  const steps = valueRead(parseRecipe({ steps: recipe?.steps }))?.steps
  return steps?.some(step => toolPaidBy(step) === tool) ?? true
}
