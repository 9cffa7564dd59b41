import { join } from 'node:path'
import { BUILD_MADE_FROM } from '@vellora/records/builds/build-folder.ts'
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import type { Remove } from '../base/listeners.ts'
import { createWarnings, type WarningLog } from '../base/warnings.ts'
import { tryReadJson } from '../files/json-file.ts'
import type { HomeKeeper } from '../home/home-keeper.ts'
import type { PipelinesSource } from '../pipelines/pipelines-source.ts'
import { describeFailure } from '../session/describe-failure.ts'
import type { BuildStarter } from './build-starter.ts'
import { subfoldersOf } from './stored-runs.ts'

type DeletedPipelinesDeps = {
  /** The Builds folder. */
  readonly folder: string
  readonly home: Pick<HomeKeeper, 'onPageChanged'>
  readonly pipelines: Pick<PipelinesSource, 'list'>
  readonly starter: Pick<BuildStarter, 'isBusy' | 'discard'>
  readonly logger?: WarningLog
}

/** Stops and removes what is built for a Pipeline that somebody deletes: no screen leads there any more. */
export function removeBuildsOfDeleted(deps: DeletedPipelinesDeps): Remove {
  const { folder, home, pipelines, starter } = deps
  const { warn } = createWarnings(deps.logger)
  /** Pages that were looked through for what was deleted while Vellora was closed. */
  const lookedThrough = new Set<string>()

  async function removeDeleted(pageId: string, isLookedAt: (pipelineId: string) => boolean) {
    // Found before the list is read, which so has every Pipeline among them that was not deleted.
    const built = await builtFor(folder, pageId, isLookedAt)
    if (built.length === 0) return
    const list = await pipelines.list(pageId)
    for (const pipelineId of built) {
      if (list.pipelines.some(({ id }) => id === pipelineId)) continue
      await starter.discard(pipelineId)
      warn(`Removed what was built for Pipeline ${pipelineId}, which was deleted.`)
    }
  }

  return home.onPageChanged(async ({ pageId, change }) => {
    // When its connection opens, a Page reports only that its Posts changed.
    if (change !== 'pipelines' && change !== 'posts') return
    const isWhole = change === 'pipelines' || !lookedThrough.has(pageId)
    try {
      await removeDeleted(pageId, isWhole ? () => true : starter.isBusy)
      lookedThrough.add(pageId)
    } catch (error) {
      warn(`Page ${pageId}: what was built for deleted Pipelines stays for now: ${describeFailure(error)}`)
    }
  })
}

/** The Pipelines of a Page that have a Build folder here. */
export async function builtFor(
  folder: string,
  pageId: string,
  isLookedAt: (pipelineId: string) => boolean = () => true,
): Promise<readonly string[]> {
  const found = (await subfoldersOf(folder)).filter(isLookedAt).map(async pipelineId => {
    const { start } = fieldsOf(await tryReadJson(join(folder, pipelineId, BUILD_MADE_FROM)))
    return fieldsOf(start).pageId === pageId ? [pipelineId] : []
  })
  return (await Promise.all(found)).flat()
}
