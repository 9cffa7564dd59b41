import { stepsAsSaved } from '@vellora/examples/example-recipes.ts'
import type { StepTool } from '@vellora/records/addons/routing/step-tools.ts'
import { sentence } from '@vellora/records/core/sentence.ts'
import {
  type CarriedStep,
  type CarryOnPlan,
  type IsOnline,
  planCarryOn,
  stepsCarriedOn,
} from '@vellora/records/making/carry-on.ts'
import { type LaterSteps, laterSteps } from '@vellora/records/making/later-steps.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import type { Clock } from '../../base/clock.ts'
import { describeFailure } from '../../session/describe-failure.ts'
import { LibraryCacheError } from '../../session/library-cache-error.ts'
import { logSafely } from './past-step-times.ts'
import type { PostStepsSource } from './post-steps-source.ts'
import { type RestoreOptions, restoreSteps } from './restore-steps.ts'
import type { ListedStepFile, StepFilesSource } from './step-files-source.ts'

const RETRY_MS = [5000, 30_000]

type Download = NonNullable<RestoreOptions['download']>

export type CarryOnDeps = {
  readonly steps: Pick<PostStepsSource, 'read'>
  readonly files?: Pick<StepFilesSource, 'list' | 'download'> | undefined
  readonly clock: Clock
  readonly log: (line: string) => void
}

export type CarryOnWork = {
  readonly postId: string
  readonly version: number
  readonly steps: readonly Step[]
  /** With them, what a step's Stand-in made is carried on too. */
  readonly tools?: readonly StepTool[] | undefined
  readonly postFolder: string
  readonly signal: AbortSignal
  /** Free steps are not made again either, only because their files can't be had now. */
  readonly keepsFree?: boolean
}

/**
 * Fills a Post's empty folder with the steps that are kept online, and returns them, or `undefined` when they could not
 * be had. Without any the Post is made from its start. Throws while trying again may still bring what was paid for.
 */
export async function carryOnFromOnline(
  work: CarryOnWork,
  deps: CarryOnDeps,
): Promise<readonly CarriedStep[] | undefined> {
  const { postId, version, signal } = work
  const log = (line: string) => logSafely(deps.log, `Post ${postId}, Version ${version}: ${line}`)
  for (let tries = 0; ; tries += 1) {
    try {
      return await tryOnce(work, { ...deps, log })
    } catch (error) {
      if (signal.aborted) return undefined
      const refused = error instanceof LibraryCacheError ? error : undefined
      const waitMs = refused?.retryable ? RETRY_MS[tries] : undefined
      if (waitMs === undefined) {
        if (refused?.tryAgainHelps && (await isWorthWaitingFor(work, deps))) throw refused
        const failure = describeFailure(error)
        log(
          `Vellora could not carry on from the steps another computer finished, so it makes the Post from its start. ${failure}`,
        )
        return undefined
      }
      await deps.clock.wait(waitMs, signal)
      if (signal.aborted) return undefined
    }
  }
}

async function isWorthWaitingFor(
  { postId, version, keepsFree = false }: CarryOnWork,
  { steps }: CarryOnDeps,
): Promise<boolean> {
  const saved = await steps.read(postId, version).catch(() => [])
  return saved.some(
    ({ state, creditsUsed, orders }) =>
      orders !== undefined || (state === 'done' && (keepsFree || creditsUsed > 0)),
  )
}

/** What is kept online of a Version, and the way to put its steps into a folder. Throws when it can't be read. */
export async function keptOnline(
  { postId, version, steps, tools = [], signal }: Omit<CarryOnWork, 'postFolder'>,
  deps: Pick<CarryOnDeps, 'steps' | 'files'>,
): Promise<
  {
    readonly plan: CarryOnPlan
    /** Also what comes after a step that is made again, the same. */
    readonly carried: readonly CarriedStep[]
    readonly download: Download
  } & Omit<LaterSteps, 'made'>
> {
  const saved = await deps.steps.read(postId, version)
  const stored = (await deps.files?.list(postId, version)) ?? []
  const made = stepsAsSaved(steps, tools, saved)
  const isOnline: IsOnline = (step, { path, size }) => storedFile(stored, step, path)?.size === size
  const plan = planCarryOn(made, saved, isOnline)
  const first = stepsCarriedOn(plan)
  const { made: later, ...orders } = laterSteps(made, first.length, saved, isOnline)
  return {
    plan,
    carried: [...first, ...later],
    ...orders,
    async download(step, { path }, to) {
      const file = storedFile(stored, step, path)
      if (!file)
        throw new LibraryCacheError(sentence('The online service has no link for {path}.', { path }), true)
      await deps.files?.download(file, to, signal)
    },
  }
}

async function tryOnce(work: CarryOnWork, deps: CarryOnDeps): Promise<readonly CarriedStep[]> {
  const { plan, carried, ordered, spentBefore, download } = await keptOnline(work, deps)
  if (!plan.available && plan.reason === 'files_not_online') {
    deps.log(
      `The files of ${plan.step} are not online any more, so the Post carries on from the steps before it and ${plan.step} is made again here.`,
    )
  }
  const { signal, postFolder } = work
  await restoreSteps(postFolder, carried, {
    signal,
    clock: deps.clock,
    partial: 'before' in plan,
    ordered,
    spentBefore,
    download,
  })
  return carried
}

function storedFile(
  stored: readonly ListedStepFile[],
  step: string,
  path: string,
): ListedStepFile | undefined {
  return stored.find(file => file.step === step && file.path === path)
}
