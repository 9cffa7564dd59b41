import { randomUUID } from 'node:crypto'
import { FREE_STEPS_REPORT } from '@vellora/records/builds/free-steps.ts'
import type { ChecksReport } from '@vellora/records/checks/checks.ts'
import { remakesElevenLabs } from '@vellora/records/checks/elevenlabs-tries.ts'
import { planAfterChecks, type WaitingFixWhy, wholeFix } from '@vellora/records/checks/fixes/after-checks.ts'
import { englishText } from '@vellora/records/core/sentence.ts'
import { sentencesOfFreeSteps, withCheckedLessonProblems } from '@vellora/records/lessons/checked-lessons.ts'
import { fixJudged, keepFix } from '@vellora/records/making/journal/journal-changes.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { jsonFile } from '../files/json-file.ts'
import { fixRoom, slotTime } from './fix-room.ts'
import { judgeRound, startRound, stopRound } from './fix-rounds.ts'
import { readFreeFindings, readReport } from './read-reports.ts'
import type { RunState } from './run-state.ts'
import { exists, inPostFolder } from './run-step.ts'
import type { StepFailure } from './step-failures.ts'

/** Decides what follows a Check that has run. Returns the position that the Post goes back to, if it does. */
export async function afterChecks(run: RunState, position: number): Promise<number | undefined> {
  const check = run.steps[position]
  if (!check || run.options.noFixes) return undefined
  const written = await readReport(inPostFolder(run.folder, check.writes))
  if (!written) return undefined
  const latest = await withCheckedByCode(run, check, written)
  const best = run.journal().bestRound
  const report = (best && (await judgeRound(run, best, latest, check))) ?? latest

  const steps = run.steps.slice(0, position)
  const slot = slotTime(run, position)
  const plan = planAfterChecks(report, {
    fixes: run.journal().fixes ?? [],
    steps,
    fixRoom: fixRoom(run, steps),
    ...(slot && { slot }),
  })
  if (plan.kind === 'fix') return startRound(run, plan, report, position)
  if (plan.kind === 'didnt_pass' && 'fix' in plan) {
    const { why, fix, voice, cost } = plan
    await run.change(journal =>
      keepFix(journal, { id: randomUUID(), why, voice, fix, ...(cost && { cost }) }),
    )
  } else if (run.journal().fixing) {
    await run.change(fixJudged)
  }
  return undefined
}

/**
 * Finds the fix that a person pressed again in the reports of the Checks, where the journal that it waited in stayed on
 * the Computer that made the Post.
 */
export async function refindFix(run: RunState, id: string): Promise<void> {
  for (const [position, { kind, writes }] of run.steps.entries()) {
    const report = kind === 'check' && (await readReport(inPostFolder(run.folder, writes)))
    const found = report ? wholeFix(report, run.steps.slice(0, position)) : undefined
    if (found) return run.change(journal => keepFix(journal, { id, why: 'fixes_used_up', ...found }))
  }
}

/**
 * Ends a round of fixes at a step that may not be paid for. The fix then waits for a person, and the Post goes out
 * as it stood. Returns the position of the Check to go on after, or `undefined` when the step has to fail.
 */
export async function stopForMoney(
  run: RunState,
  position: number,
  { capReason, allowanceReason }: StepFailure,
): Promise<number | undefined> {
  const reason = capReason ?? allowanceReason
  const { fixing, fixes = [] } = run.journal()
  const fix = fixes.at(-1)
  const step = run.steps[position]
  if (reason === undefined || !fixing || !fix || !step) return undefined
  const check = await finishedChecksAfter(run, position)
  if (check === undefined) return undefined
  const why: WaitingFixWhy = capReason === undefined ? 'free_allowance' : 'credit_cap'
  const voice = remakesElevenLabs(step.id, run.steps.slice(0, check), fix.keep)
  await stopRound(run, { id: randomUUID(), why, voice, fix, reason: englishText(reason) })
  return check
}

/** The first Check after a step, when its report and all that it looked at are there. */
export async function finishedChecksAfter(
  { steps, folder }: RunState,
  position: number,
): Promise<number | undefined> {
  const check = steps.findIndex(({ kind }, place) => place > position && kind === 'check')
  const step = steps[check]
  if (!step) return undefined
  const paths = [step.writes, ...step.reads].map(path => inPostFolder(folder, path))
  return (await Promise.all(paths.map(exists))).every(Boolean) ? check : undefined
}

/** Adds the faults of Lessons that came back, as far as code finds them, and writes them into the report. */
export async function withCheckedByCode(
  run: RunState,
  check: Step,
  report: ChecksReport,
): Promise<ChecksReport> {
  const lessons = (await run.lessons?.())?.filter(({ checked, checkedBy }) => checked && checkedBy === 'code')
  if (!lessons || lessons.length === 0) return report
  const free = sentencesOfFreeSteps(await readFreeFindings(inPostFolder(run.folder, FREE_STEPS_REPORT)))
  const changed = withCheckedLessonProblems(report, { lessons, free })
  if (changed !== report) await jsonFile(inPostFolder(run.folder, check.writes)).write(changed)
  return changed
}
