import type { Remove } from '../base/listeners.ts'
import type { HomeKeeper } from '../home/home-keeper.ts'
import type { PipelinesSource } from '../pipelines/pipelines-source.ts'
import type { BuildStarter } from './build-starter.ts'

type DeletedPipelinesDeps = {
  readonly home: Pick<HomeKeeper, 'onPageChanged'>
  readonly pipelines: Pick<PipelinesSource, 'list'>
  readonly starter: Pick<BuildStarter, 'waits' | 'isBusy' | 'stopBuild' | 'stopTakes'>
}

/** Stops what is built for a Pipeline that somebody deletes: no screen could stop it or show its result. */
export function stopBuildsOfDeleted({ home, pipelines, starter }: DeletedPipelinesDeps): Remove {
  return home.onPageChanged(async ({ pageId, change }) => {
    // After a lost connection, a Page reports only that its Posts changed.
    if (change !== 'pipelines' && change !== 'posts') return
    const building = starter.waits().filter(view => view.pageId === pageId && starter.isBusy(view.pipelineId))
    if (building.length === 0) return
    const list = await pipelines.list(pageId).catch(() => undefined)
    if (!list) return
    for (const { pipelineId } of building) {
      if (list.pipelines.some(({ id }) => id === pipelineId)) continue
      starter.stopBuild(pipelineId)
      starter.stopTakes(pipelineId)
    }
  })
}
