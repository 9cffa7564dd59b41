import { join } from 'node:path'
import {
  BUILD_FULL_FOLDER,
  BUILD_RECORD,
  type BuildRecord,
  FULL_BEGUN_FROM,
  RECORD_BEFORE_FULL,
  type WonOutcome,
} from '@vellora/records/builds/build-folder.ts'
import { FULL_NOT_MADE, wonOutcomeOf } from '@vellora/records/builds/build-result.ts'
import { draftEndsAt } from '@vellora/records/builds/build-rounds.ts'
import { asSentence, englishText, type Sentence, sentence } from '@vellora/records/core/sentence.ts'
import { COST_TOOL_NAMES } from '@vellora/records/costs/cost-tools.ts'
import { type ApprovedTotals, spentOnTool } from '@vellora/records/making/paid/cost-approval.ts'
import type { ToolPause } from '@vellora/records/making/paid/tool-pause.ts'
import { whyInHebrew } from '@vellora/records/making/stop-reason.ts'
import { readIfThere } from '../files/read-if-there.ts'
import { writeWhole } from '../files/write-atomically.ts'
import { JOURNAL_FILE, readJournal, writeStepJournal } from '../runner/journal-file.ts'
import { runRecipe } from '../runner/run-recipe.ts'
import { exists } from '../runner/run-step.ts'
import { writeJson } from '../runner/step-io.ts'
import { type BuildRun, fullFrom, outlastingUsageLimits, reelIn } from './build-run.ts'
import { forgetEarlierOrder, startChangeFull } from './change-run.ts'
import { keepWithBought } from './keep-bought.ts'
import { copyPostFolder, idsOf, removeAll } from './post-folders.ts'
import { readRecordAt } from './stored-runs.ts'

const TIME_RAN_OUT = asSentence("The Build's time ran out before the winner could be made in full.")
const STOPPED = asSentence('The Build was stopped before the winner was made in full.')
const OVER_THE_PRICE = asSentence("Making it in full would cost more than the price that was OK'd.")

/** A Build's record once its best try is chosen. */
export type WinnerChosen = BuildRecord & { readonly outcome: WonOutcome }

/** Makes the winning try again with the paid tools that the Member agreed to, when the Recipe has any. */
export async function makeInFull(run: BuildRun, chosen: WinnerChosen): Promise<WonOutcome> {
  const { draft, full, time, signal } = run
  const { outcome } = chosen
  const notMade = (why: Sentence) => withoutFull(outcome, why)
  const firstPaid = fullFrom(draft.steps, full.steps)
  if (firstPaid === undefined) return outcome
  if (time.halted.aborted) return notMade(signal.aborted && time.why() !== 'time' ? STOPPED : TIME_RAN_OUT)
  if (!(await run.waitTurn())) return notMade(STOPPED)

  run.emit({ kind: 'making_in_full', n: outcome.winner })
  if (!(await isBegunFrom(run.folder, outcome.folder))) await beginFull(run, chosen, firstPaid)
  const folder = join(run.folder, BUILD_FULL_FOLDER)
  const approved = await approvedOf(run)
  const options = {
    executors: run.counted(run.fullExecutors ?? run.executors),
    signal: time.halted,
    stopAfter: draftEndsAt(full.steps),
    noFixes: true,
    // Its Pipeline's Credit caps come with a Post. Until then the OK'd price is the cap.
    costApproval: { approved, creditCaps: approved },
  }
  const make = () =>
    outlastingUsageLimits(
      () => runRecipe(full, folder, options),
      async resumesAt => !time.halted.aborted && run.waitTurn(resumesAt),
    )
  const first = await make()
  const unsettled = first.failed?.kind === 'may_have_charged' ? first.failed.step.id : undefined
  const ordersAgain =
    run.change && unsettled !== undefined && (await forgetEarlierOrder(run.change, folder, unsettled))
  const result = ordersAgain ? await make() : first
  if (result.ok) return { ...outcome, folder, ...(await reelIn(folder, full.steps)), full: 'made' }
  if (signal.aborted) return notMade(STOPPED)
  if (result.waitingCostApproval) return notMade(OVER_THE_PRICE)
  if (result.paused) return notMade(toolStopped(result.paused))
  const { why: fullWhy = FULL_NOT_MADE, whyHe: fullWhyHe } = result.failed ?? {}
  return { ...outcome, full: 'not_made', fullWhy, fullWhyHe }
}

/**
 * The choice of an earlier run that was cut off while it made its winner in full. Trying again would give another
 * winner, and what was paid for would be paid for again.
 */
export async function winnerBeingMade(folder: string): Promise<WinnerChosen | undefined> {
  const record = await readRecordAt(folder, RECORD_BEFORE_FULL)
  const outcome = record && wonOutcomeOf(record)
  return outcome && (await isBegunFrom(folder, outcome.folder)) ? { ...record, outcome } : undefined
}

/** Ends a run that was stopped before it went on with its winner in full, which stays the draft that it is. */
export async function endWithDraft(folder: string): Promise<WonOutcome | undefined> {
  const chosen = await winnerBeingMade(folder)
  if (!chosen) return undefined
  const outcome = withoutFull(chosen.outcome, STOPPED)
  await writeJson(join(folder, BUILD_RECORD), { ...chosen, outcome })
  return outcome
}

function withoutFull(outcome: WonOutcome, why: Sentence): WonOutcome {
  return { ...outcome, full: 'not_made', fullWhy: englishText(why), fullWhyHe: whyInHebrew(why) }
}

function toolStopped({ kind, tool }: ToolPause): Sentence {
  const values = { tool: COST_TOOL_NAMES[tool] }
  return kind === 'credits'
    ? sentence('{tool} has too little left to pay for the full version.', values)
    : sentence('Vellora is not signed in to {tool} any more.', values)
}

/** A change's journal goes on from the earlier full version, so its price comes on top of what that one spent. */
async function approvedOf({ costOk, change }: BuildRun): Promise<ApprovedTotals> {
  const earlier = change?.fullBase === undefined ? undefined : await readJournal(change.fullBase)
  return Object.fromEntries(
    costOk.price.map(({ tool, amount }) => [tool, amount + (earlier ? spentOnTool(earlier, tool) : 0)]),
  )
}

async function isBegunFrom(folder: string, winner: string): Promise<boolean> {
  const mark = await readIfThere(join(folder, FULL_BEGUN_FROM))
  return mark?.toString() === (await markOf(winner)) && exists(join(folder, BUILD_FULL_FOLDER, JOURNAL_FILE))
}

async function beginFull(
  { folder, full, change, firstTry }: BuildRun,
  chosen: WinnerChosen,
  firstPaid: string,
): Promise<void> {
  const best = chosen.outcome.folder
  const at = join(folder, BUILD_FULL_FOLDER)
  const ids = idsOf(full.steps)
  // First: an earlier winner's mark must never stand beside another's folder.
  await removeAll(join(folder, FULL_BEGUN_FROM))
  if (change) await startChangeFull(change, { best, at, ids, firstPaid })
  else {
    const made = ids.slice(0, ids.indexOf(firstPaid))
    await copyPostFolder(best, at, copy =>
      firstTry ? keepWithBought(copy, at, full.steps, made) : keepOnlySteps(copy, made),
    )
  }
  await writeJson(join(folder, RECORD_BEFORE_FULL), chosen)
  await writeWhole(join(folder, FULL_BEGUN_FROM), await markOf(best))
}

async function keepOnlySteps(folder: string, ids: readonly string[]): Promise<void> {
  const entries = Object.entries((await readJournal(folder)).steps).filter(([id]) => ids.includes(id))
  await writeStepJournal(folder, { steps: Object.fromEntries(entries) })
}

async function markOf(winner: string): Promise<string> {
  return JSON.stringify((await readJournal(winner)).steps)
}
