import { readdir } from 'node:fs/promises'
import { join } from 'node:path'
import type { PickedTake } from '@vellora/records/builds/build-folder.ts'
import {
  aiStepsFrom,
  type DraftPlan,
  draftEndsAt,
  stepsBetween,
} from '@vellora/records/builds/build-rounds.ts'
import type { BuildWait } from '@vellora/records/builds/build-turn.ts'
import type { BuildEvent } from '@vellora/records/builds/build-wait.ts'
import type { ReadingMeasures } from '@vellora/records/checks/reference/reading-measures.ts'
import type { ReferenceReading } from '@vellora/records/checks/reference/reference-reading.ts'
import { MINUTE_MS } from '@vellora/records/core/calendar-days.ts'
import { sameJson } from '@vellora/records/core/same-json.ts'
import { picturesFolderOf } from '@vellora/records/drawing/drawing-files.ts'
import {
  BUILD_AI_STEPS_MAX,
  BUILD_STOP_MINUTES,
  type BuildComputer,
  type BuildCostOk,
} from '@vellora/records/planning/build-terms.ts'
import type { Recipe, Step } from '@vellora/records/recipes/recipe.ts'
import type { RunResult, StepExecutors } from '../runner/run-types.ts'
import { isVideoName } from '../steps/media-steps/fresh/footage-files.ts'
import type { BuildJudge } from './build-judge.ts'
import { type ChangeJob, changeFull } from './change-run.ts'
import { type AiBudget, BuildAiStepsUsed, BuildTimeUp, countedAiRunner } from './counted-steps.ts'
import { idsOf } from './post-folders.ts'
import { quietly } from './quietly.ts'
import { readPicturesAt } from './stored-runs.ts'
import { type HostTurn, startWorkingTime, type WorkingTime } from './working-time.ts'

export type MeasureReel = (video: string, signal: AbortSignal) => Promise<ReadingMeasures | undefined>

export type BuildOptions = {
  /** The Recipe with free tools only, and the one with the paid tools that the Member agreed to. */
  readonly draft: Recipe
  readonly full: Recipe
  readonly request: string
  readonly folder: string
  readonly executors: StepExecutors
  readonly fullExecutors?: StepExecutors
  readonly judge: BuildJudge
  readonly costOk: BuildCostOk
  readonly computer: BuildComputer
  readonly change?: ChangeJob
  /** A video that the Member likes, with which every try is compared. */
  readonly reading?: ReferenceReading & { readonly measure: MeasureReel }
  /** AI steps that were spent on this Build before it began. */
  readonly aiStepsUsed?: number
  readonly signal: AbortSignal
  /** A picked take, which becomes the first try. */
  readonly firstTry?: { readonly from: string; readonly take: PickedTake }
  readonly turn?: HostTurn
  readonly onEvent?: (event: BuildEvent) => void
}

/** What the loop, each try and the making in full share during one run of a Build. */
export type BuildRun = BuildOptions & {
  readonly plan: DraftPlan
  readonly time: WorkingTime
  readonly emit: (event: BuildEvent) => void
  readonly aiSteps: () => number
  /** The AI steps that every budget check keeps for the making in full. */
  readonly fullAiSteps: number
  /** The same runners, with their AI steps counted. */
  readonly counted: (executors: StepExecutors) => StepExecutors
  /** Returns false when the Build has halted meanwhile. */
  readonly waitTurn: (planOut?: string) => Promise<boolean>
}

export function startBuildRun(options: BuildOptions, endsAt: string): BuildRun {
  const { draft, computer, signal, turn, onEvent, aiStepsUsed = 0 } = options
  const time = startWorkingTime(buildStopMs(computer), signal, turn)
  const budget: AiBudget = {
    time,
    most: BUILD_AI_STEPS_MAX,
    used: aiStepsUsed,
    TimeUp: BuildTimeUp,
    StepsUsed: BuildAiStepsUsed,
  }
  const emit = quietly(onEvent)

  async function waitTurn(planOut?: string): Promise<boolean> {
    const { plan } = budget
    const waits: BuildWait[] = []
    await time.waitTurn({ ...(plan && { plan }), ...(planOut && { planOut }) }, wait => {
      if (signal.aborted) return
      waits.push(wait)
      emit({ kind: 'waiting', ...wait })
    })
    const last = waits.at(-1)
    if (last && last.why !== 'post_due') budget.plan = undefined
    if (last && !signal.aborted) emit({ kind: 'carrying_on' })
    return !time.halted.aborted
  }

  return {
    ...options,
    plan: { ...draft, endsAt },
    time,
    emit,
    aiSteps: () => budget.used,
    fullAiSteps: fullAiStepsOf(options),
    counted: executors => ({
      ...executors,
      ...(executors.ai && { ai: countedAiRunner(executors.ai, budget) }),
    }),
    waitTurn,
  }
}

export function buildStopMs(computer: BuildComputer): number {
  return BUILD_STOP_MINUTES[computer] * MINUTE_MS
}

/** The step whose output the Member watches: the last video of the draft, else what its end writes. */
function draftReelStep(steps: readonly Step[]): Step | undefined {
  const draft = stepsBetween(steps, undefined, draftEndsAt(steps))
  return draft.findLast(({ writes }) => isVideoName(writes)) ?? draft.at(-1)
}

/** The video that was made, else the first of the pictures. */
export async function reelIn(folder: string, steps: readonly Step[]): Promise<{ readonly reel?: string }> {
  const step = draftReelStep(steps)
  if (!step) return {}
  const made = join(folder, step.writes)
  const first = await firstOf(join(folder, picturesFolderOf(step.writes)))
  const reel = first ?? (isVideoName(made) ? made : undefined)
  return reel === undefined ? {} : { reel }
}

async function firstOf(folder: string): Promise<string | undefined> {
  const made = await readPicturesAt(folder)
  // A launch film lies beside its cover and the notes on its sound.
  const video = made ? made.video?.file : (await readdir(folder).catch(() => [])).find(isVideoName)
  const file = video ?? made?.pictures[0]?.file
  return file === undefined ? undefined : join(folder, file)
}

/** The first step at which the full Recipe differs from the draft. */
export function fullFrom(draft: readonly Step[], full: readonly Step[]): string | undefined {
  return full.find((step, index) => !sameJson(step, draft[index]))?.id
}

/** Runs a Recipe again each time it met the AI Account's usage limit, for as long as `waitFor` answers true. */
export async function outlastingUsageLimits(
  run: () => Promise<RunResult>,
  waitFor: (resumesAt: string) => Promise<boolean>,
): Promise<RunResult> {
  for (;;) {
    const result = await run()
    const pause = result.waitingForAiUsage
    if (!pause || !(await waitFor(pause.resumesAt))) return result
  }
}

/** The sentence of a run that did not end well, when it has one. */
export function whyNotMade({ failed, steps }: RunResult): string | undefined {
  return failed?.why ?? steps.find(({ outcome }) => outcome === 'failed')?.error
}

function fullAiStepsOf({ draft, full, change }: BuildOptions): number {
  const firstPaid = fullFrom(draft.steps, full.steps)
  if (firstPaid === undefined) return 0
  const ids = idsOf(full.steps)
  const { from, graft } = change ? changeFull(change, ids, firstPaid) : { from: firstPaid, graft: [] }
  return aiStepsFrom(full.steps, { from, keep: graft, upTo: draftEndsAt(full.steps) })
}
