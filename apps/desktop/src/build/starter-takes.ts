import { join } from 'node:path'
import type { BuildMadeFrom } from '@vellora/records/builds/build-folder.ts'
import { wonOutcomeOf } from '@vellora/records/builds/build-result.ts'
import {
  pickableTakes,
  planTakes,
  TAKE_LEVERS,
  TAKES_COUNT,
  TAKES_RECORD,
  type TakesRecord,
  type TakesView,
  takeChange,
  takesOffered,
  takesTerms,
} from '@vellora/records/builds/build-takes.ts'
import { isWholePositive } from '@vellora/records/core/parsed.ts'
import { withChange } from '@vellora/records/planning/build-again.ts'
import { buildCostOkOf } from '@vellora/records/planning/build-terms.ts'
import { createListeners, type Remove } from '../base/listeners.ts'
import { createWarnings } from '../base/warnings.ts'
import { jsonFile } from '../files/json-file.ts'
import { exists } from '../runner/run-step.ts'
import { describeFailure } from '../session/describe-failure.ts'
import { type BuildJob, buildRequestOf, type JobRunner } from './build-job.ts'
import { quietly } from './quietly.ts'
import type { RunningBuildsDeps } from './running-builds.ts'
import { addressOf, currentRun, liesWithin, readMadeFromAt, readTakesAt } from './stored-runs.ts'

export type StarterTakesDeps = Pick<RunningBuildsDeps, 'folder' | 'computer' | 'logger'> & {
  readonly makeTakes: JobRunner<TakesRecord>
  readonly building: (pipelineId: string) => boolean
  /** Keeps other Builds of the Pipeline out while the work runs; false when one is there already. */
  readonly alone: (pipelineId: string, work: () => Promise<boolean>) => Promise<boolean>
  readonly begin: (madeFrom: BuildMadeFrom, couldNot: string) => Promise<boolean>
}

export type StarterTakes = {
  /** `undefined` when takes are not offered. */
  readonly takesView: (pipelineId: string) => Promise<TakesView | undefined>
  readonly makeTakes: (pipelineId: string) => Promise<boolean>
  /** Finishes a take as a Build. */
  readonly pickTake: (pipelineId: string, n: number) => Promise<boolean>
  readonly stopTakes: (pipelineId: string) => boolean
  readonly onTakesChange: (listener: (pipelineId: string) => void) => Remove
}

type RunningTakes = { readonly stopping: AbortController; n: number; done?: Promise<void> }

export function createStarterTakes(deps: StarterTakesDeps) {
  const { warn } = createWarnings(deps.logger)
  const listeners = createListeners<[pipelineId: string]>()
  const running = new Map<string, RunningTakes>()

  const aloneWithoutTakes = async (pipelineId: string, work: () => Promise<boolean>) =>
    !running.has(pipelineId) && deps.alone(pipelineId, work)

  async function takesView(pipelineId: string): Promise<TakesView | undefined> {
    const making = running.get(pipelineId)
    if (making) {
      const { n, stopping } = making
      return {
        pipelineId,
        phase: 'making',
        made: Math.max(0, n - 1),
        of: TAKES_COUNT,
        stopping: stopping.signal.aborted,
      }
    }
    const offer = deps.building(pipelineId) ? undefined : await offerOf(deps.folder, pipelineId)
    if (!offer || offer.record?.picked !== undefined) return undefined
    const terms = takesTerms(offer.plans, deps.computer(), offer.price)
    if (offer.pickable.length === 0)
      return { pipelineId, phase: 'ask', terms, ...(offer.record && { failed: true }) }
    const takes = offer.pickable.map(({ n, id, levers = TAKE_LEVERS, reel: file }) => {
      const reel = file && addressOf(deps.folder, pipelineId, file)
      return { n, id, levers, ...(reel && { reel }) }
    })
    return { pipelineId, phase: 'made', takes, terms }
  }

  async function makeTakes(pipelineId: string): Promise<boolean> {
    const offer = await offerOf(deps.folder, pipelineId)
    if (!offer || offer.pickable.length > 0) return false
    const { madeFrom, folder, base } = offer
    const start = { ...madeFrom.start, costOk: buildCostOkOf(offer, Date.now()) }
    const job = {
      start,
      recipe: madeFrom.recipe,
      request: buildRequestOf(start),
      folder,
      computer: deps.computer(),
    }
    const takes: RunningTakes = { stopping: new AbortController(), n: 0 }
    running.set(pipelineId, takes)
    listeners.emit(pipelineId)
    takes.done = run({ ...job, takes: { base } }, takes)
    return true
  }

  async function run(job: BuildJob, takes: RunningTakes) {
    const { pipelineId } = job.start
    try {
      const { made } = await deps.makeTakes(job, {
        signal: takes.stopping.signal,
        onEvent({ kind, n }) {
          if (kind === 'take_started' && isWholePositive(n)) takes.n = n
          listeners.emit(pipelineId)
        },
      })
      const whole = made.filter(({ broken }) => broken === undefined)
      warn(`Pipeline ${pipelineId}: ${whole.length} of ${TAKES_COUNT} takes were made.`)
    } catch (error) {
      warn(`Pipeline ${pipelineId}: the takes could not be made: ${describeFailure(error)}`)
    }
    running.delete(pipelineId)
    listeners.emit(pipelineId)
  }

  async function pickTake(pipelineId: string, n: number): Promise<boolean> {
    const offer = await offerOf(deps.folder, pipelineId)
    const take = offer?.pickable.find(each => each.n === n)
    if (!offer?.record || !take) return false
    const { madeFrom, folder, record } = offer
    await jsonFile(join(folder, TAKES_RECORD)).write({ ...record, picked: n })
    const changes = withChange(madeFrom.start.changes, takeChange(take, take.levers))
    const start = { ...madeFrom.start, costOk: record.costOk, take: { n, id: take.id }, changes }
    return deps.begin({ ...madeFrom, start }, 'the take could not be finished')
  }

  function stopTakes(pipelineId: string): boolean {
    const stopping = running.get(pipelineId)?.stopping
    if (!stopping || stopping.signal.aborted) return false
    stopping.abort()
    listeners.emit(pipelineId)
    return true
  }

  const operations: StarterTakes = {
    takesView,
    makeTakes: pipelineId => aloneWithoutTakes(pipelineId, () => makeTakes(pipelineId)),
    pickTake: (pipelineId, n) => aloneWithoutTakes(pipelineId, () => pickTake(pipelineId, n)),
    stopTakes,
    onTakesChange: listener => listeners.add(quietly(listener)),
  }
  return {
    operations,
    areRunning: (pipelineId: string) => running.has(pipelineId),
    /** Stops a Pipeline's takes, and settles when they have ended. */
    async endTakes(pipelineId: string): Promise<void> {
      stopTakes(pipelineId)
      await running.get(pipelineId)?.done
    },
    stopAll() {
      for (const pipelineId of running.keys()) stopTakes(pipelineId)
    },
  }
}

/** Takes are offered on a Build's own result, before it is accepted or changed, when all three can be planned. */
async function offerOf(buildsFolder: string, pipelineId: string) {
  const { folder, record: built, number } = await currentRun(join(buildsFolder, pipelineId))
  if (number !== undefined || !built || built.accepted || built.take) return undefined
  const base = built.tries.find(({ n }) => n === wonOutcomeOf(built)?.winner)?.folder
  if (base === undefined || !liesWithin(folder, base) || !(await exists(base))) return undefined
  const madeFrom = await readMadeFromAt(folder, pipelineId)
  if (!madeFrom) return undefined
  const { buildRecipes } = await import('./build-recipes.ts')
  const { draft } = buildRecipes(madeFrom.recipe, {}, built.costOk)
  const { price } = built.costOk
  const plans = planTakes({ ...draft, example: madeFrom.start.example, price })
  if (!takesOffered(plans)) return undefined
  const record = await readTakesAt(folder)
  return { folder, madeFrom, base, plans, price, record, pickable: record ? pickableTakes(record) : [] }
}
