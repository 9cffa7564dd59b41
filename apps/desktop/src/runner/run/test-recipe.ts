import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import type { StepJournal } from '@vellora/records/making/step-journal.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { onTestFinished } from 'vitest'
import type { Clock } from './clock.ts'
import { readJournal, writeStepJournal } from './journal-file.ts'
import { runRecipe } from './run-recipe.ts'
import type { RunRecipeOptions, RunResult, StepContext, StepEvent } from './run-types.ts'

type Work = (context: StepContext) => unknown

export type TestPost = {
  readonly folder: string
  readonly run: (options?: Partial<RunRecipeOptions>) => Promise<RunResult>
  /** What a step does from now on, besides writing its output. */
  readonly when: (step: string, work: Work) => void
  /** The steps that ran, in their order. */
  readonly ran: string[]
  readonly events: StepEvent[]
  readonly waits: number[]
  readonly journal: () => Promise<StepJournal>
  readonly keep: (journal: StepJournal) => Promise<void>
  readonly write: (path: string, text: string) => Promise<void>
}

/** A step that writes one file in its folder. */
export function testStep(id: string, kind: Step['kind'], more: Partial<Step> = {}): Step {
  return { id, name: id.toUpperCase(), kind, settings: {}, reads: [], writes: `${id}/out.txt`, ...more }
}

/** A Post of a Recipe whose steps write a line and take no time. It is gone after the test. */
export async function testPost(steps: readonly Step[]): Promise<TestPost> {
  const folder = await mkdtemp(join(tmpdir(), 'vellora-run-'))
  onTestFinished(() => rm(folder, { recursive: true, force: true }))
  const works = new Map<string, Work>()
  const ran: string[] = []
  const events: StepEvent[] = []
  const waits: number[] = []
  const clock: Clock = { wait: async ms => void waits.push(ms), now: Date.now }

  async function execute({ id }: Step, context: StepContext) {
    ran.push(id)
    await writeFile(context.output, `${id} ${ran.length}`)
    await works.get(id)?.(context)
  }

  async function write(path: string, text: string) {
    await mkdir(dirname(join(folder, path)), { recursive: true })
    await writeFile(join(folder, path), text)
  }

  return {
    folder,
    ran,
    events,
    waits,
    write,
    when: (step, work) => void works.set(step, work),
    journal: () => readJournal(folder),
    keep: journal => writeStepJournal(folder, journal),
    run: options =>
      runRecipe({ steps }, folder, {
        executors: { ai: execute, tool: execute, built_in: execute, check: execute },
        clock,
        onProgress: event => events.push(event),
        ...options,
      }),
  }
}
