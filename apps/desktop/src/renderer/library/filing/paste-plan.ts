import { describeFileSize } from '@vellora/records/core/file-size.ts'
import { t } from '@vellora/records/core/words.ts'
import {
  ASSET_NAME_MAX,
  FOLDER_NAME_MAX,
  type LibraryAsset,
  type LibraryFolder,
} from '@vellora/records/library/library.ts'
import {
  checkFolderPlace,
  FOLDER_DEPTH_MAX,
  folderHeight,
  folderPath,
  folderPlaceProblemText,
  foldersIn,
} from '@vellora/records/library/library-tree.ts'
import type { LibraryView } from '@vellora/records/library/library-view.ts'
import { shownFolderName, uniqueCopyName } from '../../logic/library.ts'
import type { LibraryClip } from './library-clipboard.ts'

/** A Folder that is there, or the one that an earlier step made as the copy of Folder `made`. */
export type PastePlace = { readonly id: string } | { readonly made: string }

/** A `parentId` or `parent` of null is the top of the Library. */
export type PasteStep = { readonly name: string } & (
  | { readonly kind: 'move'; readonly assetId: string; readonly folderId: string }
  | { readonly kind: 'moveFolder'; readonly folderId: string; readonly parentId: string | null }
  | { readonly kind: 'makeFolder'; readonly from: string; readonly parent: PastePlace | null }
  | {
      readonly kind: 'copy'
      readonly fromPageId: string
      readonly assetId: string
      readonly into: PastePlace
      readonly isRenamed: boolean
      readonly size: number
    }
)

export type LeftOut = { readonly name: string; readonly why: string }

export type PastePlan = {
  readonly steps: readonly PasteStep[]
  readonly left: readonly LeftOut[]
  readonly bytes: number
  /** Why the copies do not fit; the plan then has no steps. */
  readonly full?: string
}

type Planned = PasteStep | LeftOut

/** What pasting a clip into a Folder of this Page (null: the top) would do, and what it would leave out. */
export function planPaste(
  clip: LibraryClip,
  pageId: string,
  view: LibraryView,
  into: string | null,
): PastePlan {
  const planned =
    clip.mode === 'cut' && clip.pageId !== pageId
      ? leaveOutAll(clip)
      : [...planFolders(clip, view, into), ...planAssets(clip, view, into)]
  const steps = planned.filter(each => 'kind' in each)
  const left = planned.filter(each => 'why' in each)
  const bytes = steps.reduce((sum, step) => sum + (step.kind === 'copy' ? step.size : 0), 0)
  const { usedBytes = 0, maxBytes = null } = view.room ?? {}
  if (bytes === 0 || maxBytes === null || usedBytes + bytes <= maxBytes) return { steps, left, bytes }
  const full = t('The copies take {size}, and this Library has {free} of storage left.', {
    size: describeFileSize(bytes),
    free: describeFileSize(maxBytes - usedBytes),
  })
  return { steps: [], left, bytes, full }
}

/** The Asset's name, or that of a copy where the Folder has a file of that name. */
export function freeAssetName({ assets }: LibraryView, { folderId, name }: LibraryAsset): string {
  return takeCopyName(name, namesOf(assets.filter(asset => asset.folderId === folderId)), true)
}

function leaveOutAll({ top }: LibraryClip): readonly Planned[] {
  const why = t("Cut files move only inside their own Page's Library. Copy them to put them here.")
  return [...top.folders.map(shownFolderName), ...top.assets.map(({ name }) => name)].map(name => ({
    name,
    why,
  }))
}

function planAssets(clip: LibraryClip, view: LibraryView, into: string | null): readonly Planned[] {
  const { assets } = clip.top
  if (into === null) {
    const why = t('Files go in a Folder. Open one to paste them there.')
    return assets.map(({ name }) => ({ name, why }))
  }
  const there = view.assets.filter(({ folderId }) => folderId === into)
  if (clip.mode === 'cut') {
    const ids = new Set(there.map(({ id }) => id))
    return assets
      .filter(({ id }) => !ids.has(id))
      .map(({ id, name }) => ({ kind: 'move', assetId: id, folderId: into, name }))
  }
  const taken = namesOf(there)
  return assets.map(asset => copyStep(asset, { id: into }, takeCopyName(asset.name, taken, true)))
}

function planFolders(clip: LibraryClip, view: LibraryView, into: string | null): readonly Planned[] {
  const there = foldersIn(view.folders, into)
  const taken = namesOf(there)

  function planMove({ id, name }: LibraryFolder) {
    if (there.some(folder => folder.id === id)) return []
    const problem = checkFolderPlace(view.folders, { folderId: id, parentId: into })
    if (problem || taken.has(name.toLocaleLowerCase())) return problem ?? 'name_taken'
    taken.add(name.toLocaleLowerCase())
    return [{ kind: 'moveFolder', folderId: id, parentId: into, name: shownFolderName({ name }) } as const]
  }

  function planCopy(folder: LibraryFolder) {
    const depth = folderPath(view.folders, into ?? '').length + folderHeight(clip.folders, folder.id)
    const problem =
      checkFolderPlace(view.folders, { parentId: into }) ?? (depth > FOLDER_DEPTH_MAX ? 'too_deep' : null)
    return (
      problem ??
      copyTree(clip, folder, takeCopyName(folder.name, taken, false), into === null ? null : { id: into })
    )
  }

  return clip.top.folders.flatMap((folder): readonly Planned[] => {
    const plan = folder.isBrand ? 'brand' : (clip.mode === 'cut' ? planMove : planCopy)(folder)
    return typeof plan === 'string'
      ? [{ name: shownFolderName(folder), why: folderPlaceProblemText(plan) ?? '' }]
      : plan
  })
}

function copyTree(
  clip: LibraryClip,
  { id }: LibraryFolder,
  name: string,
  parent: PastePlace | null,
): readonly PasteStep[] {
  return [
    { kind: 'makeFolder', from: id, name, parent },
    ...clip.assets
      .filter(({ folderId }) => folderId === id)
      .map(asset => copyStep(asset, { made: id }, asset.name)),
    ...foldersIn(clip.folders, id).flatMap(inner => copyTree(clip, inner, inner.name, { made: id })),
  ]
}

function copyStep(asset: LibraryAsset, into: PastePlace, name: string): PasteStep {
  return {
    kind: 'copy',
    fromPageId: asset.pageId,
    assetId: asset.id,
    into,
    name,
    isRenamed: name !== asset.name,
    size: asset.size,
  }
}

function namesOf(items: readonly { readonly name: string }[]): Set<string> {
  return new Set(items.map(({ name }) => name.toLocaleLowerCase()))
}

/** Finds a free name and adds it to `taken`. */
function takeCopyName(name: string, taken: Set<string>, isAsset: boolean): string {
  const free = uniqueCopyName(name, taken, {
    keepEnding: isAsset,
    copyWord: t('copy'),
    max: isAsset ? ASSET_NAME_MAX : FOLDER_NAME_MAX,
  })
  taken.add(free.toLocaleLowerCase())
  return free
}
