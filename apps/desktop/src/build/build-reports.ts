import { join } from 'node:path'
import { isTextList } from '@vellora/records/core/parsed.ts'
import type { ReportedBuild } from '@vellora/records/pipelines/pipeline-builds.ts'
import type { Remove } from '../base/listeners.ts'
import { createSerialQueue } from '../base/serial-queue.ts'
import { createWarnings, type WarningLog } from '../base/warnings.ts'
import { jsonFile, tryReadJson } from '../files/json-file.ts'
import type { HomeKeeper } from '../home/home-keeper.ts'
import type { PlanningSource } from '../planning/planning-source.ts'
import { describeFailure } from '../session/describe-failure.ts'
import type { BuildResults } from './build-results.ts'
import type { BuildStarter } from './build-starter.ts'
import { builtFor } from './deleted-pipelines.ts'

type BuildReportsDeps = {
  /** The Builds folder. */
  readonly folder: string
  readonly home: Pick<HomeKeeper, 'onPageChanged'>
  readonly planning: Pick<PlanningSource, 'reportBuilds'>
  readonly starter: Pick<BuildStarter, 'building' | 'waits' | 'onChange'>
  readonly results: Pick<BuildResults, 'result'>
  /** The user id of who is signed in now. */
  readonly member: () => string | undefined
  readonly logger?: WarningLog
}

export type BuildReports = {
  /** To be called when what was built for a Pipeline of the Page was kept or thrown away. */
  readonly update: (pageId: string) => void
  readonly stop: () => void
}

/** Keeps the online service informed of this Computer's Builds, so that nobody else on the Page builds the same unasked. */
export function createBuildReports(deps: BuildReportsDeps): BuildReports {
  const { folder, home, planning, starter, results, member } = deps
  const { warn } = createWarnings(deps.logger)
  const inTurn = createSerialQueue()
  /** What the service was last told, by person and Page. */
  const told = new Map<string, string>()
  /** Where it was last told of any Build: one may go while Vellora can't tell it, and then quits. */
  const toldFile = join(folder, 'told.json')
  const earlier = tryReadJson(toldFile).then(keys => {
    if (isTextList(keys)) for (const key of keys) told.set(key, '')
  })
  const running = new Set<string>()

  async function stageOf(pipelineId: string): Promise<readonly ReportedBuild[]> {
    if (starter.building(pipelineId)) return [{ pipelineId, stage: 'building' }]
    const result = await results.result(pipelineId)
    return result && !result.accepted ? [{ pipelineId, stage: 'built' }] : []
  }

  async function report(pageId: string) {
    await earlier
    const key = `${member()}/${pageId}`
    // A Build that just began has no folder yet.
    const begun = starter.waits().filter(view => view.pageId === pageId && !view.ended)
    const pipelineIds = new Set([
      ...begun.map(({ pipelineId }) => pipelineId),
      ...(await builtFor(folder, pageId)),
    ])
    if (pipelineIds.size === 0 && !told.has(key)) return
    const builds = (await Promise.all(Array.from(pipelineIds, stageOf))).flat()
    const news = JSON.stringify(builds)
    if (told.get(key) === news) return
    await planning.reportBuilds(pageId, builds)
    told.set(key, news)
    await jsonFile(toldFile).write([...told.keys()].filter(each => told.get(each) !== '[]'))
  }

  /** What could not be told is tried again with the next change, which the Page's connection reports when it opens. */
  function update(pageId: string) {
    if (member() === undefined) return
    inTurn(() => report(pageId)).catch(error =>
      warn(`Page ${pageId}: its Members were not told what is built here: ${describeFailure(error)}`),
    )
  }

  const stops: readonly Remove[] = [
    home.onPageChanged(({ pageId }) => update(pageId)),
    starter.onChange(({ pageId, pipelineId, ended }) => {
      if (running.has(pipelineId) === !ended) return
      if (ended) running.delete(pipelineId)
      else running.add(pipelineId)
      update(pageId)
    }),
  ]
  return {
    update,
    stop() {
      for (const stop of stops) stop()
    },
  }
}
