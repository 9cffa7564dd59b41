import type { UndoFiling } from '@vellora/records/library/filing-outcome.ts'
import { folderPath } from '@vellora/records/library/library-tree.ts'
import { linksAsset, linksFolder } from '@vellora/records/library/library-use.ts'
import type { WindowCallAnswer } from '@vellora/records/window/window-call.ts'

/** Deletes again what a drop added, but for what a Pipeline links by now. Answers how many files stay for that. */
export async function takeBackUnused(
  pageId: string,
  { assetIds, folderIds }: UndoFiling,
): Promise<WindowCallAnswer<number>> {
  const { library, libraryFiling } = window.vellora
  const view = await library.view(pageId)
  if (!view.ok) return view
  const { folders, assets, pipelines } = view.value
  const isInUse = (id: string) => {
    const at = assets.find(asset => asset.id === id)?.folderId
    const made = at ? folderPath(folders, at).filter(folder => folderIds.includes(folder.id)) : []
    return pipelines.some(
      ({ linked }) => linksAsset(linked, id) || made.some(folder => linksFolder(linked, folder.id)),
    )
  }
  const unused = assetIds.filter(id => !isInUse(id))
  const kept = { ok: true, value: assetIds.length - unused.length } as const
  if (unused.length + folderIds.length === 0) return kept
  const answer = await libraryFiling.undo(pageId, { assetIds: unused, folderIds })
  return answer.ok ? kept : answer
}
