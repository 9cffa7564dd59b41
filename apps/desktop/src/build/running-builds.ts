import { join } from 'node:path'
import {
  BUILD_RECORD,
  BUILD_USES_PLAN_UP,
  type BuildOutcome,
  type BuildRecord,
  type BuildStart,
  QUIT_UNDER_WAY,
} from '@vellora/records/builds/build-folder.ts'
import {
  type BuildView,
  carriedOnBuildView,
  endBuildView,
  mayCarryOn,
  nextBuildView,
  STOPPED_BEFORE_A_TRY,
  startBuildView,
  stoppingBuildView,
} from '@vellora/records/builds/build-wait.ts'
import { type Fields, isText } from '@vellora/records/core/parsed.ts'
import {
  BUILD_ESTIMATE_MINUTES,
  BUILD_TRIES_MAX,
  type BuildComputer,
} from '@vellora/records/planning/build-terms.ts'
import { createListeners, type Remove } from '../base/listeners.ts'
import { createWarnings, type WarningLog } from '../base/warnings.ts'
import { isFileOnDisk } from '../files/is-file.ts'
import { jsonFile } from '../files/json-file.ts'
import { describeFailure } from '../session/describe-failure.ts'
import type { BuildJob, JobRunner } from './build-job.ts'
import { removeAll } from './post-folders.ts'
import { quietly } from './quietly.ts'
import { type Beginning, prepareRunFolder, writeLine } from './run-folder.ts'
import { addressOf, readRecordAt } from './stored-runs.ts'
import { type ToolSignIns, waitToCollect } from './wait-to-collect.ts'

export type RunningBuildsDeps = {
  /** The Builds folder. */
  readonly folder: string
  readonly computer: () => BuildComputer
  readonly run: JobRunner<BuildOutcome>
  /** The user id of who is signed in now. */
  readonly member: () => string | undefined
  /** A Build ended and left a record. */
  readonly ended?: (start: BuildStart, record: BuildRecord) => void
  /** Without them, no Build waits for a sign-in. */
  readonly toolSignIns?: ToolSignIns
  readonly logger?: WarningLog
}

/** At most one Build a Pipeline, and the view of each one's latest. */
export type RunningBuilds = {
  /** Takes the place of the Pipeline's running Build. Nothing is written before `after` and that Build have ended. */
  readonly start: (job: BuildJob, beginning: Beginning, after?: Promise<void>) => Promise<void>
  /** Shows a Build whose Recipe is still being composed. */
  readonly showStarting: (start: BuildStart) => void
  /** Ends what `showStarting` shows. */
  readonly endStarting: (pipelineId: string, outcome: NothingMade, isStopped?: boolean) => void
  /** Shows a Build that ended before it began, or before Vellora was started. */
  readonly showNotStarted: (start: BuildStart, why: string) => void
  readonly has: (pipelineId: string) => boolean
  readonly viewOf: (pipelineId: string) => BuildView | undefined
  /** Marks the Builds as cut off, so that they carry on at the next start, and stops them. */
  readonly stop: () => Promise<void>
  /** Cuts the Builds off as `stop` does, while Vellora goes on. Gives their Pipelines once they have ended. */
  readonly leave: () => Promise<readonly string[]>
  readonly stopBuild: (pipelineId: string) => boolean
  /** Stops the Pipeline's Build, and settles when it has ended. */
  readonly endBuild: (pipelineId: string) => Promise<void>
  /** Lets a Build that waits use the last of the AI plan. */
  readonly carryOn: (pipelineId: string) => Promise<boolean>
  readonly waits: () => readonly BuildView[]
  readonly onChange: (listener: (view: BuildView) => void) => Remove
}

type NothingMade = Pick<Extract<BuildOutcome, { readonly kind: 'nothing' }>, 'why' | 'said'>

type Running = {
  readonly job: BuildJob
  readonly stopping: AbortController
  readonly leaving: AbortController
  readonly planUp: AbortController
  readonly prepared: Promise<void>
  done?: Promise<void>
}

export function createRunningBuilds(deps: RunningBuildsDeps): RunningBuilds {
  const { warn } = createWarnings(deps.logger)
  const listeners = createListeners<[BuildView]>()
  const views = new Map<string, BuildView>()
  /** The Pipelines whose Build was there when its Member signed out: nobody else sees it, or tries it again. */
  const left = new Set<string>()
  const running = new Map<string, Running>()
  const quitting = new AbortController()
  let isQuitting = false

  const goingOn = () => [...running.values()].filter(({ stopping }) => !stopping.signal.aborted)
  const isLatest = (build: Running) => running.get(build.job.start.pipelineId) === build

  const isShown = ({ pipelineId, startedBy }: BuildView) =>
    !left.has(pipelineId) || startedBy === deps.member()

  function show(view: BuildView) {
    if (views.get(view.pipelineId) === view) return
    views.set(view.pipelineId, view)
    listeners.emit(view)
  }

  function move(build: Running, next: (view: BuildView) => BuildView) {
    const view = views.get(build.job.start.pipelineId)
    if (view && isLatest(build)) show(next(view))
  }

  function start(job: BuildJob, beginning: Beginning, after?: Promise<void>): Promise<void> {
    const earlier = running.get(job.start.pipelineId)
    earlier?.stopping.abort()
    const prepared = Promise.all([earlier?.done, after]).then(() => prepareRunFolder(job, beginning))
    const build: Running = {
      job,
      stopping: new AbortController(),
      leaving: new AbortController(),
      planUp: new AbortController(),
      prepared,
    }
    running.set(job.start.pipelineId, build)
    left.delete(job.start.pipelineId)
    show(firstView(job.start, job.computer, beginning))
    build.done = make(build).then(outcome => end(build, outcome))
    return build.done
  }

  async function make(build: Running): Promise<BuildOutcome> {
    const { job, stopping, leaving, planUp } = build
    const log = (line: string) => warn(`Pipeline ${job.start.pipelineId}: ${line}`)
    try {
      await build.prepared
      if (await isFileOnDisk(join(job.folder, BUILD_USES_PLAN_UP))) letUsePlanUp(build)
      const signal = AbortSignal.any([stopping.signal, leaving.signal, quitting.signal])
      if (deps.toolSignIns)
        await waitToCollect(job.folder, deps.toolSignIns, signal, event => onBuildEvent(build, event))
      const outcome = await deps.run(job, {
        signal,
        usesPlanUp: planUp.signal,
        onEvent: event => onBuildEvent(build, event),
      })
      log(
        `the Build ended ${outcome.kind}${outcome.kind === 'nothing' ? `: ${outcome.why}` : ` with try ${outcome.winner}`}.`,
      )
      return outcome
    } catch (error) {
      log(`the Build could not be made: ${describeFailure(error)}`)
      return {
        kind: 'nothing',
        why: stopping.signal.aborted ? STOPPED_BEFORE_A_TRY : describeFailure(error),
        aiSteps: 0,
      }
    }
  }

  function onBuildEvent(build: Running, event: Fields) {
    // The view ends only once the process has: until then the result cannot be accepted or changed.
    if (event.kind === 'ended') return
    const reel = isText(event.reel)
      ? addressOf(deps.folder, build.job.start.pipelineId, event.reel)
      : undefined
    move(build, view => nextBuildView(view, { ...event, reel }, Date.now()))
  }

  async function end(build: Running, outcome: BuildOutcome) {
    const { start, folder } = build.job
    const isStopped = build.stopping.signal.aborted
    const carriesOn = (isQuitting || build.leaving.signal.aborted) && !isStopped
    const record = await readRecordAt(folder)
    const isGivenUp = !record?.outcome && (isStopped || record?.tries.length === 0)
    if (!carriesOn)
      await removeAll(join(folder, BUILD_USES_PLAN_UP), join(folder, QUIT_UNDER_WAY)).catch(() => {})
    // Without an outcome it is carried on at the next start, and does not look finished until then.
    if (record && (carriesOn || isGivenUp))
      await jsonFile(join(folder, BUILD_RECORD))
        .write({ ...record, outcome: carriesOn ? undefined : outcome })
        // On a full disk, what was stopped would carry on at the next start.
        .catch(() => (carriesOn ? undefined : removeAll(join(folder, BUILD_RECORD))))
        .catch(() => {})

    const view = views.get(start.pipelineId)
    if (!view || !isLatest(build)) return
    running.delete(start.pipelineId)
    if (carriesOn) {
      views.delete(start.pipelineId)
      return
    }
    show(endBuildView(view, outcome, Date.now()))
    if (record?.outcome) deps.ended?.(start, record)
  }

  function letUsePlanUp(build: Running) {
    move(build, carriedOnBuildView)
    build.planUp.abort()
  }

  async function markQuit({ job, prepared, leaving }: Running) {
    await prepared
    await writeLine(job.folder, QUIT_UNDER_WAY, {
      at: new Date().toISOString(),
      ...(leaving.signal.aborted && { signedOut: true }),
    })
  }

  function stopBuild(pipelineId: string): boolean {
    const build = running.get(pipelineId)
    if (!build || build.stopping.signal.aborted) return false
    move(build, stoppingBuildView)
    build.stopping.abort()
    return true
  }

  return {
    start,
    showStarting(start) {
      left.delete(start.pipelineId)
      show(firstView(start, deps.computer(), { by: deps.member() }))
    },
    endStarting(pipelineId, outcome, isStopped = false) {
      const view = views.get(pipelineId)
      if (!view) return
      const ending = isStopped ? stoppingBuildView(view) : view
      show(endBuildView(ending, { kind: 'nothing', aiSteps: 0, ...outcome }, Date.now()))
    },
    showNotStarted(start, why) {
      const view = firstView(start, deps.computer(), { by: deps.member() })
      left.delete(start.pipelineId)
      const ending = why === STOPPED_BEFORE_A_TRY ? stoppingBuildView(view) : view
      show(endBuildView(ending, { kind: 'nothing', why, aiSteps: 0 }, view.startedAt))
    },
    has: pipelineId => running.has(pipelineId),
    viewOf(pipelineId) {
      const view = views.get(pipelineId)
      return view && isShown(view) ? view : undefined
    },
    async stop() {
      isQuitting = true
      await Promise.allSettled(goingOn().map(markQuit))
      quitting.abort()
    },
    async leave() {
      for (const pipelineId of views.keys()) left.add(pipelineId)
      const cutOff = goingOn()
      for (const { leaving } of cutOff) leaving.abort()
      await Promise.allSettled(cutOff.flatMap(build => [markQuit(build), build.done]))
      return cutOff.map(({ job }) => job.start.pipelineId)
    },
    stopBuild,
    async endBuild(pipelineId) {
      stopBuild(pipelineId)
      await running.get(pipelineId)?.done
    },
    async carryOn(pipelineId) {
      const build = running.get(pipelineId)
      const view = views.get(pipelineId)
      if (!build || !view || !mayCarryOn(view, deps.member())) return false
      await writeLine(build.job.folder, BUILD_USES_PLAN_UP, {
        by: view.startedBy,
        at: new Date().toISOString(),
      })
      letUsePlanUp(build)
      return true
    },
    waits: () => [...views.values()].filter(isShown),
    onChange: listener => listeners.add(quietly(listener)),
  }
}

function firstView(start: BuildStart, computer: BuildComputer, { change, by }: Beginning): BuildView {
  const { pageId, pipelineId, name, format, costOk } = start
  const terms =
    change && (change.saved?.terms ?? { minutes: BUILD_ESTIMATE_MINUTES[computer], tries: BUILD_TRIES_MAX })
  const facts = { pageId, pipelineId, name, format, start: start.start, computer, price: costOk.price }
  return startBuildView(
    { ...facts, ...(terms && { change: terms }), ...(by && { startedBy: by }) },
    Date.now(),
  )
}
