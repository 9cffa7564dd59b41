import { UNDO_FILING_IDS_MAX, type UndoFiling } from '@vellora/records/library/filing-outcome.ts'
import type { SourceDependencies } from '../session/online-asker.ts'
import { onlineCalls } from '../session/online-calls.ts'

/** Removes the Assets and Folders that a drop added. Batches done before a failure stay done. */
export type TakeBack = (pageId: string, added: UndoFiling) => Promise<void>

export function onlineTakeBack(deps: SourceDependencies): TakeBack {
  const online = onlineCalls(deps)
  return async (pageId, added) => {
    for (const json of requestsFor(added)) {
      await online.send({
        method: 'POST',
        path: `/pages/${pageId}/library/undo-filing`,
        json,
        what: 'take back what the drop filed',
        forbidden: 'Only an Editor or a Manager of the Page can take back what was added to its Library',
        refusals: { 404: 'The Page is not there any more.' },
      })
    }
  }
}

/** Only an empty Folder goes, so the Assets come first, then the Folders from the innermost out. */
function requestsFor({ assetIds, folderIds }: UndoFiling): readonly UndoFiling[] {
  const [assets, folders] = [batches(assetIds), batches(folderIds.toReversed())]
  if (assets.length === 1 && folders.length === 1) return [{ assetIds, folderIds }]
  return [
    ...assets.map(batch => ({ assetIds: batch, folderIds: [] })),
    ...folders.map(batch => ({ assetIds: [], folderIds: batch })),
  ]
}

function batches(ids: readonly string[]): readonly (readonly string[])[] {
  return Array.from({ length: Math.ceil(ids.length / UNDO_FILING_IDS_MAX) }, (_, at) =>
    ids.slice(at * UNDO_FILING_IDS_MAX, (at + 1) * UNDO_FILING_IDS_MAX),
  )
}
