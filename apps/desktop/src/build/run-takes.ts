/*
 * Makes variants of a finished try, one after another, each in a numbered folder of its own that
 * starts as a copy of that try. A plan decides which steps are sent back, and the Recipe runner
 * then makes them again in the copy. One working time and one count of AI steps span the whole
 * series, so what an early take uses up is gone for the later ones. The record on disk is
 * rewritten after each take and once more at the end, while events tell a listener how far it is.
 */
import { join, resolve } from 'node:path'
import { draftEndsAt } from '@vellora/records/builds/build-rounds.ts'
import {
  type MadeTake,
  planTakes,
  recipeOfTake,
  TAKES_COUNT,
  TAKES_FOLDER,
  TAKES_RECORD,
  TAKES_STOP_MINUTES,
  type TakePlan,
  type TakesRecord,
  takesOffered,
} from '@vellora/records/builds/build-takes.ts'
import { MINUTE_MS } from '@vellora/records/core/calendar-days.ts'
import { sumOf } from '@vellora/records/core/sums.ts'
import type { ExampleId } from '@vellora/records/recipes/examples.ts'
import { messageOf } from '../base/error-message.ts'
import { PermanentStepFailure } from '../base/permanent-step-failure.ts'
import { runRecipe } from '../runner/run-recipe.ts'
import type { StepExecutors } from '../runner/run-types.ts'
import { writeJson } from '../runner/step-io.ts'
import { type BuildOptions, outlastingUsageLimits, reelIn, whyNotMade } from './build-run.ts'
import { countedAiRunner } from './counted-steps.ts'
import { copyPostFolder, removeAll, sendFolderBack } from './post-folders.ts'
import { quietly } from './quietly.ts'
import { type EndReason, startWorkingTime, type WorkingTime } from './working-time.ts'

/**
 * Stands in where a failure has no words of its own: an empty error message, or a result without a
 * reason.
 */
const NOT_MADE = 'The take could not be made.'

class TakesTimeUp extends PermanentStepFailure {
  constructor() {
    super("The takes' time ran out.")
  }
}

class TakesAiStepsUsed extends PermanentStepFailure {
  constructor(allowed: number) {
    super(`The takes have taken the ${allowed} AI steps they were said to take.`)
  }
}

export type TakesEvent =
  | { readonly kind: 'take_started'; readonly n: number; readonly of: number }
  | { readonly kind: 'take_made'; readonly n: number; readonly reel?: string }
  | { readonly kind: 'takes_ended'; readonly why?: EndReason }

/**
 * `folder` is where the takes and their record are written, while `base` is only copied from.
 */
export type TakesOptions = Pick<
  BuildOptions,
  'draft' | 'folder' | 'costOk' | 'computer' | 'signal' | 'turn'
> & {
  /** What makes the steps of a take, whose Recipe has a chart of its own. */
  readonly executorsFor: (take: BuildOptions['draft']) => Promise<StepExecutors>
  /** The folder of the Build's winning try. */
  readonly base: string
  readonly example?: ExampleId
  readonly onEvent?: (event: TakesEvent) => void
}

/** Makes the winning try again in three other ways, with free tools only. */
export async function runTakes(options: TakesOptions): Promise<TakesRecord> {
  const { draft, example, costOk, computer, signal, turn } = options
  const folder = resolve(options.folder)
  const base = resolve(options.base)
  const emit = quietly(options.onEvent)
  const planned = planTakes({ ...draft, example, price: costOk.price })
  // Without an offer the loop below has nothing to do, and the record still ends, with no takes in
  // it.
  const plans = takesOffered(planned) ? planned : []
  const time = startWorkingTime(TAKES_STOP_MINUTES[computer] * MINUTE_MS, signal, turn)
  const counted = countedSteps(plans, time)
  const made: MadeTake[] = []
  // Holds the `made` array itself, so each take pushed later is in the next write of the record.
  const record: TakesRecord = { takes: 1, costOk, base, made }

  await removeAll(join(folder, TAKES_FOLDER))
  try {
    for (const plan of plans) {
      // The order matters: an end that is already known skips the wait for a turn, and the time is
      // looked at again after that wait, which may have been long. Leaving here keeps the takes
      // made so far.
      if (time.why() || !(await getTurn(time)) || time.haltIfTimeIsUp()) break
      const { n, id, levers, parts } = plan
      const takeFolder = join(folder, TAKES_FOLDER, String(n))
      emit({ kind: 'take_started', n, of: TAKES_COUNT })
      // A take that throws becomes a broken one in the record, and the loop goes on to the next.
      const result = await makeTake({ ...options, base }, plan, takeFolder, time, counted).catch(error => ({
        broken: messageOf(error) || NOT_MADE,
      }))
      made.push({ n, id, folder: takeFolder, levers, parts, ...result })
      // A broken take sends no event of its own: a listener sees the next one start, or the end.
      if (!('broken' in result)) emit({ kind: 'take_made', n, ...result })
      // Written after each take, so a run cut off later still leaves the earlier ones, in a record
      // without `endedAt`.
      await writeJson(join(folder, TAKES_RECORD), record)
    }
  } finally {
    // Also reached when writing the record fails, so the watch does not outlive the takes.
    time.disarmWatch()
  }

  const why = plans.length > 0 ? time.why() : undefined
  const ended = { ...record, endedAt: new Date().toISOString(), ...(why && { why }) }
  await writeJson(join(folder, TAKES_RECORD), ended)
  emit({ kind: 'takes_ended', ...(why && { why }) })
  return ended
}

async function makeTake(
  { base, draft, example, executorsFor }: TakesOptions,
  plan: TakePlan,
  folder: string,
  time: WorkingTime,
  counted: (executors: StepExecutors) => StepExecutors,
): Promise<{ readonly reel?: string } | { readonly broken: string }> {
  // The steps are sent back while the copy still has its partial name, so a folder under the
  // take's own name already has the changed journal.
  await copyPostFolder(base, folder, copy => sendFolderBack(copy, draft.steps, plan.fix))
  const take = recipeOfTake(draft, plan, example)
  const executors = counted(await executorsFor(take))
  const options = { executors, signal: time.halted, stopAfter: draftEndsAt(draft.steps), noFixes: true }
  // The second function waits for a turn with the plan that ran out, and answers false once the
  // time has been halted.
  const result = await outlastingUsageLimits(
    () => runRecipe(take, folder, options),
    async planOut => !time.halted.aborted && getTurn(time, planOut),
  )
  return result.ok ? reelIn(folder, draft.steps) : { broken: whyNotMade(result) ?? NOT_MADE }
}

/**
 * The watch is armed only after the wait. False means that the time was halted by then, so nothing
 * more may begin.
 */
async function getTurn(time: WorkingTime, planOut?: string): Promise<boolean> {
  await time.waitTurn(planOut === undefined ? {} : { planOut })
  time.armWatch()
  return !time.halted.aborted
}

/** The three takes share the AI steps that were planned for them. */
function countedSteps(plans: readonly TakePlan[], time: WorkingTime) {
  // One sum for all: plans with `ai` of 2, 3 and 1 give 6, not a limit for each take.
  const most = sumOf(plans.map(({ ai }) => ai))
  const budget = { time, most, used: 0, TimeUp: TakesTimeUp, StepsUsed: TakesAiStepsUsed }
  return (executors: StepExecutors): StepExecutors => ({
    ...executors,
    ...(executors.ai && { ai: countedAiRunner(executors.ai, budget) }),
  })
}
