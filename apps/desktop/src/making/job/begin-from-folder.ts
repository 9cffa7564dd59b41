import type { StepTool } from '@vellora/records/addons/routing/step-tools.ts'
import type { SpentByTool } from '@vellora/records/costs/spent-by-tool.ts'
import type { StepJournal } from '@vellora/records/making/journal/step-journal.ts'
import { spentByTool } from '@vellora/records/making/repair-rounds.ts'
import type { Recipe } from '@vellora/records/recipes/recipe.ts'
import { readJournal } from '../../runner/journal-file.ts'
import { carryOnFromOnline } from '../../runner/post-steps/carry-on.ts'
import { describeFailure } from '../../session/describe-failure.ts'
import { type MakingOutcome, STOPPED } from '../process/worker-protocol.ts'
import type { PostJob } from './making-dependencies.ts'

/** After a start that was not given. What the Computer has to make is listed anew by then. */
const START_AGAIN_MS = 10_000

export type Beginning = {
  /** Whether any step was begun, here or on another Computer. */
  readonly isBegun: boolean
  /** Nothing is made here or kept online, so there are no results there that the run must delete. */
  readonly startsEmpty: boolean
  readonly carriedOn: StepJournal['carriedOn']
  /** What the Post has cost so far. */
  readonly spent: SpentByTool
  /** The ids of the steps that are done. */
  readonly finished: readonly string[]
}

/**
 * Finds what is made already. An empty folder is filled with the steps whose results are kept online; with the Recipe's
 * `tools`, also those that a Stand-in made. Throws while those can't be had that were paid for, or that only a person
 * can make again.
 */
export async function beginFromFolder(
  { post, deps, signal }: PostJob,
  { steps }: Recipe,
  postFolder: string,
  {
    tools,
    isByHand = false,
  }: { readonly tools?: readonly StepTool[] | undefined; readonly isByHand?: boolean },
): Promise<Beginning> {
  const { postId, version, work, takeOver } = post
  const journalNow = () => readJournal(postFolder).catch(() => undefined)
  const before = await journalNow()
  const beginsEmpty =
    before !== undefined && Object.keys(before.steps).length === 0 && takeOver !== 'start_over'
  // Only a person, or the Clip's own computer, can make these again.
  const keepsFree = isByHand || post.clip !== undefined
  const carried =
    beginsEmpty && work.kind === 'make'
      ? await carryOnFromOnline({ postId, version, steps, tools, postFolder, signal, keepsFree }, deps)
      : []
  const journal = await journalNow()
  const begun = Object.entries(journal?.steps ?? {})
  const done = begun.filter(([, { state }]) => state === 'done')
  return {
    isBegun: begun.length > 0,
    startsEmpty: beginsEmpty && carried?.length === 0,
    carriedOn: journal?.carriedOn,
    spent: journal ? spentByTool(journal) : {},
    finished: done.map(([id]) => id),
  }
}

/**
 * Asks the online service for the start of a Post of which nothing is made, and returns the job with the Credit caps that
 * it keeps from then on. Without the start it is asked for again soon, if the Post is still this Computer's to make.
 */
export async function withStart(job: PostJob, { isBegun }: Beginning): Promise<PostJob | MakingOutcome> {
  const { post, deps, signal } = job
  if (isBegun || post.work.kind !== 'make') return job
  try {
    return { ...job, post: { ...post, creditCaps: await deps.reports.begin(post) } }
  } catch (error) {
    if (signal.aborted) return STOPPED
    deps.log(`Post ${post.postId} is not begun now: ${describeFailure(error)}`)
    return { kind: 'paused', resumesAt: new Date(deps.clock.now() + START_AGAIN_MS).toISOString() }
  }
}
