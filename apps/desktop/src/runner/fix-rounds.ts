import { constants } from 'node:fs'
import { copyFile, cp, mkdir } from 'node:fs/promises'
import { dirname } from 'node:path'
import type { ChecksReport } from '@vellora/records/checks/checks.ts'
import type { AfterChecksPlan } from '@vellora/records/checks/fixes/after-checks.ts'
import type { Fix, PlannedRepair } from '@vellora/records/checks/fixes/check-fixes.ts'
import { fixesByItself } from '@vellora/records/checks/fixes/fix-notes.ts'
import { type Repair, repairOf } from '@vellora/records/checks/fixes/repairs.ts'
import { COST_TOOLS } from '@vellora/records/costs/cost-tools.ts'
import { spentOn } from '@vellora/records/costs/spent-by-tool.ts'
import { addFixSpent, keepFix, sendBack } from '@vellora/records/making/journal/journal-changes.ts'
import type { WaitingFix } from '@vellora/records/making/journal/journal-fixes.ts'
import type { BestRound, StepJournal } from '@vellora/records/making/journal/step-journal.ts'
import { PLATE_NAME } from '@vellora/records/making/paid/plate-list.ts'
import {
  chargeRepairs,
  isWorseRound,
  judgeRepairs,
  mustFixCount,
  spentByTool,
  stopRepairs,
} from '@vellora/records/making/repair-rounds.ts'
import { stepOutputPaths, stepSidecarPaths } from '@vellora/records/making/step-files.ts'
import { isInFolder } from '@vellora/records/recipes/post-folder-paths.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { moveOver, remove } from '../files/move-and-remove.ts'
import { keepBefore } from './kept-before.ts'
import { notifyWatcher } from './notify-watcher.ts'
import { readReport } from './read-reports.ts'
import { entryOf, type RunState } from './run-state.ts'
import { exists, inPostFolder } from './run-step.ts'

/** Holds the outputs as they stood before the round of fixes under way, each under its own path. */
export const ROUND_FOLDER = 'rounds/best'
/** The same folder from the moment that its outputs are put back: a making cut off in between goes on with it. */
const PUT_BACK_FOLDER = 'rounds/back'
/** Holds the pictures of plates as they were before they were painted again. */
export const STILLS_FOLDER = 'repairs'

/** Keeps aside what a round makes again, and sends the Post back for it. Returns the position it goes back to. */
export async function startRound(
  run: RunState,
  { fix, repairs }: Extract<AfterChecksPlan, { readonly kind: 'fix' }>,
  report: ChecksReport,
  check: number,
): Promise<number> {
  const saved = await saveRound(run, fix, check)
  await keepBefore(run, fix)
  const round = fixesByItself([...(run.journal().fixes ?? []), fix])
  const planned: Repair[] = []
  // One after another: two of them may copy the same plate, which Windows refuses to do at once.
  for (const repair of repairs) planned.push(await repairWithStills(run, repair, round))
  await run.change(journal => ({
    ...sendBack(journal, run.ids, fix),
    // "Order again anyway" was about an order before this round: it must not forget one of the round's own.
    ...(journal.orderedAgain && { orderedAgain: journal.orderedAgain }),
    // What was agreed to at a take-over rests on it, also for a making that goes on with this round.
    ...(journal.carriedOn && { carriedOn: journal.carriedOn }),
    repairs: [...(journal.repairs ?? []), ...planned],
    bestRound: {
      round,
      findings: mustFixCount(report),
      folder: ROUND_FOLDER,
      saved,
      spent: spentByTool(journal),
    },
  }))
  return run.ids.indexOf(fix.from)
}

/**
 * Judges the round just made by its report. Puts back what stood before it when it made the Post worse, and then
 * returns the report of that.
 */
export async function judgeRound(
  run: RunState,
  best: BestRound,
  report: ChecksReport,
  check: Step,
): Promise<ChecksReport | undefined> {
  const isWorse = isWorseRound(mustFixCount(report), best.findings)
  const undone =
    (await isBeingPutBack(run)) || (isWorse && (await exists(inPostFolder(run.folder, ROUND_FOLDER))))
  const putBack = undone ? await putRoundBack(run, best, check) : undefined
  await endRound(run, best, journal =>
    withRepairs(journal, judgeRepairs(journal.repairs ?? [], best.round, putBack ?? report, { undone })),
  )
  return putBack
}

/** Ends a round that met a Credit cap or a free allowance; its fix waits for a person. */
export async function stopRound(run: RunState, waitingFix: WaitingFix): Promise<void> {
  const best = run.journal().bestRound
  const stop = (journal: StepJournal) => keepFix(journal, waitingFix)
  if (!best) return run.change(stop)
  await endRound(run, best, journal =>
    withRepairs(stop(journal), stopRepairs(journal.repairs ?? [], best.round)),
  )
}

/** Goes on with putting a round back, when the last making was cut off in the middle of it. */
export async function finishPuttingBack(run: RunState): Promise<void> {
  const { bestRound } = run.journal()
  if (bestRound && (await isBeingPutBack(run))) await moveBack(run, bestRound.saved)
}

/** Copies what a fix makes again, and returns the paths. */
export async function saveRound(
  { steps, ids, folder }: RunState,
  { from, keep = [] }: Fix,
  check: number,
): Promise<readonly string[]> {
  await removeRound(folder)
  const madeAgain = steps.flatMap(({ id }, position) =>
    position < ids.indexOf(from) || position > check || keep.includes(id) ? [] : madeBy(steps, position),
  )
  const saved: string[] = []
  for (const path of madeAgain) {
    const output = inPostFolder(folder, path)
    if (!(await exists(output))) continue
    await cp(output, inPostFolder(folder, `${ROUND_FOLDER}/${path}`), {
      recursive: true,
      verbatimSymlinks: true,
      mode: constants.COPYFILE_FICLONE,
    })
    saved.push(path)
  }
  return saved
}

/** All that later steps have of a step, such as a video's cover; what it writes comes last. */
function madeBy(steps: readonly Step[], position: number): readonly string[] {
  return [...stepSidecarPaths(steps, position), ...stepOutputPaths(steps, position).toReversed()]
}

/** The record of a repair, with pictures of the plates that it has painted again. */
export async function repairWithStills(
  { steps, folder }: RunState,
  planned: PlannedRepair,
  round: number,
): Promise<Repair> {
  const repair = repairOf(planned, round, steps)
  const output = steps.find(({ id }) => id === repair.step)?.writes
  // The names come from what an AI said of the Post.
  const plates = output === undefined ? [] : (repair.plates ?? []).filter(plate => PLATE_NAME.test(plate))
  const stills = []
  for (const plate of plates) {
    const still = { before: `${STILLS_FOLDER}/round-${round}/${plate}.png`, after: `${output}/${plate}.png` }
    const picture = inPostFolder(folder, still.after)
    if (!(await exists(picture))) continue
    const copy = inPostFolder(folder, still.before)
    await mkdir(dirname(copy), { recursive: true })
    await copyFile(picture, copy)
    stills.push(still)
  }
  return stills.length > 0 ? { ...repair, stills } : repair
}

/** The journal first, then the folder: cut off in between, the next round clears it. */
async function endRound(
  run: RunState,
  { round, spent }: BestRound,
  judged: (journal: StepJournal) => StepJournal,
): Promise<void> {
  await run.change(journal => {
    const { bestRound: _, ...ended } = judged(journal)
    const now = spentByTool(journal)
    const repairs = chargeRepairs(ended.repairs ?? [], round, spent, now)
    // A repair names only the first tool that it pays, and the limit of the fixes holds for each.
    const costs = COST_TOOLS.map(tool => {
      const amount = spentOn(now, tool) - spentOn(spent, tool)
      return { round, cost: { tool, amount } }
    })
    return addFixSpent(withRepairs(ended, repairs), costs, round)
  })
  await removeRound(run.folder)
}

async function putRoundBack(
  run: RunState,
  { saved }: BestRound,
  check: Step,
): Promise<ChecksReport | undefined> {
  if (!(await isBeingPutBack(run))) {
    await moveOver(inPostFolder(run.folder, ROUND_FOLDER), inPostFolder(run.folder, PUT_BACK_FOLDER))
  }
  await moveBack(run, saved)
  await reportPutBack(run, saved, check)
  return readReport(inPostFolder(run.folder, check.writes))
}

/** Watchers first forget all results from the first one on, so that they never show those of two rounds together. */
async function reportPutBack(run: RunState, saved: readonly string[], check: Step): Promise<void> {
  const { watcher } = run.options
  const isBack = ({ writes }: Step) => saved.some(path => isInFolder(writes, path))
  const first = run.steps.findIndex(isBack)
  await notifyWatcher(watcher?.onStepsForgotten, first)
  for (const [position, step] of run.steps.slice(0, run.steps.indexOf(check) + 1).entries()) {
    const entry = entryOf(run.journal(), step.id)
    if (position < first || !entry) continue
    const outcome = isBack(step) ? 'ran' : 'skipped'
    await notifyWatcher(watcher?.onStepEnded, { step, position, outcome, entry, postFolder: run.folder })
  }
}

/** Moves what is still to be moved. The Check's report is the last of `saved`. */
async function moveBack({ folder }: RunState, saved: readonly string[]): Promise<void> {
  for (const path of saved) {
    const kept = inPostFolder(folder, `${PUT_BACK_FOLDER}/${path}`)
    if (!(await exists(kept))) continue
    const output = inPostFolder(folder, path)
    await remove(output)
    await mkdir(dirname(output), { recursive: true })
    await moveOver(kept, output)
  }
}

function isBeingPutBack({ folder }: RunState): Promise<boolean> {
  return exists(inPostFolder(folder, PUT_BACK_FOLDER))
}

async function removeRound(folder: string): Promise<void> {
  for (const round of [ROUND_FOLDER, PUT_BACK_FOLDER]) {
    await remove(inPostFolder(folder, round))
  }
}

function withRepairs(journal: StepJournal, repairs: readonly Repair[]): StepJournal {
  return repairs.length > 0 ? { ...journal, repairs } : journal
}
