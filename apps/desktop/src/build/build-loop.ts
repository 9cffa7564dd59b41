import { join } from 'node:path'
import { changeKeptInNotes } from '@vellora/records/builds/build-change-kept.ts'
import {
  BUILD_RECORD,
  type BuildOutcome,
  type BuildRecord,
  type BuildTry,
  THE_LOOK_EARLIER,
} from '@vellora/records/builds/build-folder.ts'
import {
  aiStepsFrom,
  type BuildOffer,
  blameOf,
  buildRound,
  type DraftPlan,
  draftEndsAt,
  stepsBetween,
} from '@vellora/records/builds/build-rounds.ts'
import { STOPPED_BEFORE_A_TRY } from '@vellora/records/builds/build-wait.ts'
import { mayChangeByItself } from '@vellora/records/builds/made-by-itself.ts'
import { bestTry, buildFindings, stillWrongOf } from '@vellora/records/builds/try-judgement.ts'
import type { Fix, PlannedRepair } from '@vellora/records/checks/fixes/check-fixes.ts'
import { repairOf } from '@vellora/records/checks/fixes/repairs.ts'
import { MINUTE_MS } from '@vellora/records/core/calendar-days.ts'
import {
  BUILD_AI_STEPS_MAX,
  BUILD_STOP_MINUTES,
  BUILD_TRIES_MAX,
} from '@vellora/records/planning/build-terms.ts'
import { exists } from '../runner/run-step.ts'
import { writeJson } from '../runner/step-io.ts'
import { type BuildOptions, type BuildRun, startBuildRun } from './build-run.ts'
import { carryEarlierLooks, startChangeTry } from './change-run.ts'
import { withCutsShown } from './cuts-shown.ts'
import { recordLookFix } from './look-at-draft.ts'
import { makeInFull, type WinnerChosen, winnerBeingMade } from './make-in-full.ts'
import { makeTry, tryFolder } from './make-try.ts'
import { copyPostFolder, idsOf, removeAll, sendFolderBack } from './post-folders.ts'
import { quietly } from './quietly.ts'

/** The tries so far, and what the last repair round left to the Member. */
type Tried = { readonly tries: BuildTry[]; offered: readonly BuildOffer[] }

/** Makes a test Post as up to three judged tries, each a repair of the one before, and the best of them in full. */
export async function runBuild(options: BuildOptions): Promise<BuildOutcome> {
  const endsAt = draftEndsAt(options.draft.steps)
  if (endsAt === undefined) {
    return end(options, [], {
      kind: 'nothing',
      why: 'The Recipe has nothing to draw.',
      aiSteps: options.aiStepsUsed ?? 0,
    })
  }
  const run = startBuildRun(options, endsAt)
  let chosen = await winnerBeingMade(run.folder)
  if (!chosen) {
    const tried = await makeTries(run).finally(run.time.disarmWatch)
    chosen = chooseWinner(run, tried)
    if (!chosen)
      return end(run, tried.tries, { kind: 'nothing', ...whyNothing(run, tried), aiSteps: run.aiSteps() })
  }
  const outcome = await makeInFull(run, chosen)
  return end(run, chosen.tries, { ...outcome, ...spent(run) })
}

/** Why a Build may not make another try, if it may not. One AI step is kept for that try's Look. */
function mayTryAgain(
  n: number,
  aiSteps: { readonly used: number; readonly round: number; readonly full: number },
): true | 'tries' | 'ai_steps' {
  if (n >= BUILD_TRIES_MAX) return 'tries'
  return aiSteps.used + aiSteps.round + 1 + aiSteps.full > BUILD_AI_STEPS_MAX ? 'ai_steps' : true
}

/** The Blueprint Parts whose step a fix makes again. */
function partsMadeAgain({ from, keep: saveRecord = [] }: Fix, plan: DraftPlan): readonly string[] {
  const again = idsOf(stepsBetween(plan.steps, from, undefined)).filter(id => !saveRecord.includes(id))
  return idsOf(plan.blueprint?.parts ?? []).filter(part => again.includes(blameOf(part, plan)))
}

async function makeTries(run: BuildRun): Promise<Tried> {
  const { time, plan } = run
  const gate = mayChangeByItself({ ...plan, price: run.costOk.price })
  const tried: Tried = { tries: [], offered: [] }
  // Of a run that was cut off: what the Look passed in its later tries says nothing about the first.
  await removeAll(join(run.folder, THE_LOOK_EARLIER))
  await startFromTake(run)

  for (let n = 1; await mayBeginTry(run); n++) {
    if (n === 1) await startFromChange(run)
    const made = await makeTry(run, n)
    tried.tries.push(made)
    await keep(run, tried.tries)
    if (made.broken !== undefined || made.unjudged || made.mustFix === 0 || time.why()) break

    const { fix, repairs, offered } = buildRound(buildFindings(made, plan), plan.steps, gate)
    tried.offered = offered
    const round = aiStepsFrom(plan.steps, { ...fix, upTo: plan.endsAt })
    const may = fix ? mayTryAgain(n, { used: run.aiSteps(), round, full: run.fullAiSteps }) : 'no_repair'
    if (may !== true) time.endFor(may)
    if (!fix || may !== true) break

    tried.tries[n - 1] = { ...made, repaired: repairs.map(repair => repairOf(repair, n, plan.steps)) }
    run.emit({ kind: 'fixing', n, repairs: repairs.length })
    await startNextTry(run, n, fix, repairs)
  }
  return tried
}

async function mayBeginTry({ time, waitTurn }: BuildRun): Promise<boolean> {
  if (time.halted.aborted || !(await waitTurn()) || time.haltIfTimeIsUp()) return false
  time.armWatch()
  return true
}

async function startFromTake(run: BuildRun): Promise<void> {
  const { firstTry } = run
  if (!firstTry || (await exists(tryFolder(run, 1)))) return
  if (!(await exists(firstTry.from)))
    throw new Error('The take that was picked is not on this Computer any more.')
  await copyPostFolder(firstTry.from, tryFolder(run, 1))
}

async function startFromChange(run: BuildRun): Promise<void> {
  const { change, folder, plan } = run
  if (!change) return
  await startChangeTry(change, tryFolder(run, 1), plan.steps)
  await carryEarlierLooks(change, folder)
  await recordLookFix(folder, { parts: partsMadeAgain(change.fix, plan), what: change.kept.sentence })
}

async function startNextTry(
  run: BuildRun,
  n: number,
  fix: Fix,
  repairs: readonly PlannedRepair[],
): Promise<void> {
  const { plan, change } = run
  const shown = await withCutsShown(fix, plan.steps, tryFolder(run, n))
  const noted = change ? changeKeptInNotes(shown, change.kept.sentence) : shown
  await copyPostFolder(tryFolder(run, n), tryFolder(run, n + 1), copy =>
    sendFolderBack(copy, plan.steps, noted),
  )
  const what = repairs.map(({ finding }) => finding.problem).join(' ')
  await recordLookFix(run.folder, { parts: partsMadeAgain(fix, plan), what })
}

function chooseWinner(run: BuildRun, { tries, offered }: Tried): WinnerChosen | undefined {
  const best = bestTry(tries.filter(({ broken }) => broken === undefined))
  if (!best) return undefined
  const verdict =
    best.mustFix === 0
      ? ({ kind: 'passed', offered: [] } as const)
      : ({ kind: 'closest', why: run.time.why() ?? 'tries', offered } as const)
  return {
    ...recordOf(run, tries),
    outcome: {
      ...verdict,
      winner: best.n,
      folder: best.folder,
      ...(best.reel !== undefined && { reel: best.reel }),
      full: 'not_needed',
      stillWrong: stillWrongOf(best),
      ...spent(run),
    },
  }
}

function whyNothing(
  { time, computer }: BuildRun,
  { tries }: Tried,
): { readonly why: string; readonly whyHe?: string | undefined } {
  if (time.why() === 'time')
    return { why: `The Build's ${BUILD_STOP_MINUTES[computer]} minutes ran out before a try was made.` }
  // A step that a stop cut short says only that it was aborted.
  if (time.why() === 'stopped') return { why: STOPPED_BEFORE_A_TRY }
  const { broken: why = 'No try could be made.', brokenHe: whyHe } = tries.at(-1) ?? {}
  return { why, whyHe }
}

function spent({ aiSteps, time }: BuildRun) {
  return { aiSteps: aiSteps(), minutes: Math.max(1, Math.round(time.workedMs() / MINUTE_MS)) }
}

async function end(
  options: BuildOptions,
  tries: readonly BuildTry[],
  outcome: BuildOutcome,
): Promise<BuildOutcome> {
  await keep(options, tries, outcome)
  quietly(options.onEvent)({ kind: 'ended', outcome })
  return outcome
}

function keep(options: BuildOptions, tries: readonly BuildTry[], outcome?: BuildOutcome): Promise<void> {
  return writeJson(join(options.folder, BUILD_RECORD), { ...recordOf(options, tries), outcome })
}

function recordOf({ costOk, firstTry, change }: BuildOptions, tries: readonly BuildTry[]): BuildRecord {
  return {
    build: 1,
    costOk,
    tries,
    ...(firstTry && { take: firstTry.take }),
    ...(change && { change: change.kept }),
  }
}
