import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import {
  REDO_ROUTE_STEP,
  type RedoRoute,
  type RedoStepFacts,
  readRedoRoute,
  redoRoutePrompt,
  redoRouteSchema,
  redoTargets,
} from '@vellora/records/making/redo/redo-route.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { PLATE_PAINTERS_FILE, readPlatePainters } from '@vellora/records/steps/tools/plate-painters.ts'
import type { Clock } from '../base/clock.ts'
import { tryReadJson } from '../files/json-file.ts'
import { retryAfterFailure } from './retry.ts'
import { inPostFolder, runStep } from './run-step.ts'
import type { StepExecutor, StepMemory, StepRecords } from './run-types.ts'
import type { StepFailure } from './step-failures.ts'

export type RouteRedoDeps = {
  readonly ai: StepExecutor
  readonly folder: string
  readonly note: string
  readonly facts: readonly RedoStepFacts[]
  readonly set: readonly string[]
  readonly model?: string | undefined
  readonly effort?: string | undefined
  readonly signal: AbortSignal
  readonly clock: Clock
}

export type RoutedRedo =
  | { readonly ok: true; readonly route: RedoRoute }
  /** Without a failure, making was stopped. */
  | { readonly ok: false; readonly error: string; readonly failure?: StepFailure }

/** The question is no step of the Recipe, so the journal has no entry for it. */
const NOTHING_KEPT: StepMemory & StepRecords = {
  earlierJobs: [],
  spentBefore: {},
  fixes: [],
  recordJob: async () => {},
  recordOrdering: async () => {},
  clearOrdering: async () => {},
  recordGrok: async () => {},
  recordNote: async () => {},
  recordAssets: async () => {},
  recordSize: async () => {},
  recordAiUse: async () => {},
  reportProgress: () => {},
}

/** Asks the AI which step a note is about. Throws when the AI Account is at its usage limit. */
export async function routeRedo(deps: RouteRedoDeps): Promise<RoutedRedo> {
  const { signal, clock } = deps
  for (let failures = 1; ; failures += 1) {
    const answer = await askOnce(deps)
    if ('route' in answer) return { ok: true, route: answer.route }
    if (answer.usage) throw answer.usage
    const again = signal.aborted ? undefined : retryAfterFailure({ ...answer, failures })
    if (!again?.retry) return { ...noRoute(answer.error), ...(!signal.aborted && { failure: answer }) }
    await clock.wait(again.afterMs, signal)
    if (signal.aborted) return noRoute(`${answer.error} Making was stopped before it tried again.`)
  }
}

/** The plates of a Grok step that klein painted; none when nobody can tell. */
export async function kleinPlatesOf(output: string): Promise<NonNullable<RedoStepFacts['kleinPlates']>> {
  const painters = readPlatePainters(
    await readFile(join(output, PLATE_PAINTERS_FILE), 'utf8').catch(() => ''),
  )
  if (!painters.ok) return []
  return painters.value.plates
    .filter(({ painter }) => painter === 'klein')
    .map(({ shot, file }) => ({ shot, plate: file.replace(/\.png$/, '') }))
}

async function askOnce(deps: RouteRedoDeps): Promise<{ readonly route: RedoRoute } | StepFailure> {
  const { ai, folder, facts, signal } = deps
  const targets = redoTargets(facts)
  const failure = await runStep(questionOf(deps, targets), folder, ai, signal, NOTHING_KEPT)
  if (failure) return failure
  const written = await tryReadJson(inPostFolder(folder, REDO_ROUTE_STEP.writes))
  const route = readRedoRoute(written, targets)
  return route.ok ? { route: route.value } : { error: route.problems.join(' '), permanent: false }
}

function questionOf(
  { note, facts, set, model, effort }: RouteRedoDeps,
  targets: readonly RedoStepFacts[],
): Step {
  return {
    ...REDO_ROUTE_STEP,
    kind: 'ai',
    settings: { schema: redoRouteSchema(targets) },
    prompt: redoRoutePrompt({ note, steps: facts, set }),
    ...(model !== undefined && { model }),
    ...(effort !== undefined && { effort }),
    reads: [],
  }
}

function noRoute(error: string) {
  return { ok: false, error: `Vellora could not tell which step the note is about: ${error}` } as const
}
