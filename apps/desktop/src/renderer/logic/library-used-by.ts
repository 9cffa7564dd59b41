import { joinedWithAnd, nameInSentence } from '@vellora/records/core/joined-words.ts'
import { t } from '@vellora/records/core/words.ts'
import type { LibraryAsset, LibraryFolder } from '@vellora/records/library/library.ts'
import { folderAndInside, folderPath } from '@vellora/records/library/library-tree.ts'
import { type AssetUse, linksFolder } from '@vellora/records/library/library-use.ts'
import type { LibraryView } from '@vellora/records/library/library-view.ts'
import { assetsForPipeline } from '@vellora/records/library/pipeline-assets.ts'
import { quotedName, shownFolderName } from './library.ts'

export type UsedByWarning = { readonly warn: boolean; readonly text: string }

export type UsedByChip = {
  readonly id: string
  readonly kind: 'every' | 'none' | 'pipeline'
  readonly label: string
  readonly detail: string
}

/** The Pipelines that link a Folder, one above it, or anything inside it. */
export function usedByFolder(view: LibraryView, folderId: string): AssetUse {
  const path = folderPath(view.folders, folderId).toReversed()
  const inside = folderAndInside(view.folders, folderId)
  const use = usedByItems(view, {
    folders: view.folders.filter(({ id }) => inside.has(id)),
    assets: view.assets.filter(asset => inside.has(asset.folderId)),
  })
  if (use.everyPipeline) return use
  const pipelines = use.pipelines.map(user => {
    const linked = view.pipelines.find(({ id }) => id === user.id)?.linked ?? []
    const through = path.find(({ id }) => linksFolder(linked, id))
    return { ...user, via: through && through.id !== folderId ? through.name : null }
  })
  return { everyPipeline: false, pipelines }
}

/** The Pipelines that use any of the items, each once. */
export function usedByItems(
  view: LibraryView,
  items: { readonly folders: readonly LibraryFolder[]; readonly assets: readonly LibraryAsset[] },
): AssetUse {
  const brandId = view.folders.find(({ isBrand }) => isBrand)?.id
  if (
    items.folders.some(({ isBrand }) => isBrand) ||
    items.assets.some(({ folderId }) => folderId === brandId)
  ) {
    return { everyPipeline: true }
  }
  const onPaths = new Set(items.folders.flatMap(({ id }) => folderPath(view.folders, id)))
  const users = view.pipelines.filter(
    ({ linked }) =>
      [...onPaths].some(({ id }) => linksFolder(linked, id)) ||
      assetsForPipeline({ folders: view.folders, assets: items.assets }, linked).length > 0,
  )
  return { everyPipeline: false, pipelines: users.map(({ id, name }) => ({ id, name, via: null })) }
}

/** Before one item is deleted. */
export function usedByWarning(use: AssetUse): UsedByWarning {
  return warningOf(use, {
    every: t('Every Pipeline uses it, as it is in the Brand folder. They stop using it for new Posts.'),
    none: t('No Pipeline uses it.'),
    one: value => t('{pipeline} uses it. It stops using it for new Posts.', { pipeline: value }),
    several: listNames =>
      t('{pipelines} use it. They stop using it for new Posts.', { pipelines: listNames }),
  })
}

/** Before several items are deleted. */
export function usedByManyWarning(use: AssetUse): UsedByWarning {
  return warningOf(use, {
    every: t(
      'Every Pipeline uses some of these, as they are in the Brand folder. They stop using them for new Posts.',
    ),
    none: t('No Pipeline uses them.'),
    one: value => t('{pipeline} uses some of these. It stops using them for new Posts.', { pipeline: value }),
    several: listNames =>
      t('{pipelines} use some of these. They stop using them for new Posts.', { pipelines: listNames }),
  })
}

export function usedByChips(use: AssetUse): readonly UsedByChip[] {
  if (use.everyPipeline) {
    return [
      {
        id: 'every',
        kind: 'every',
        label: t('Every Pipeline'),
        detail: t('Brand folder, used without linking'),
      },
    ]
  }
  if (use.pipelines.length === 0)
    return [{ id: 'none', kind: 'none', label: t('No Pipeline uses it yet'), detail: '' }]
  return use.pipelines.map(({ id, name, via }) => ({
    id,
    kind: 'pipeline',
    label: name,
    detail:
      via === null
        ? t('Linked on its own')
        : t('Through the {via} Folder', { via: shownFolderName({ name: via }) }),
  }))
}

/** The question before one Asset is deleted. `warn` is about the second fact. */
export function deleteAssetAsk(name: string, use: AssetUse) {
  const { warn, text } = usedByWarning(use)
  return {
    title: t('Delete {quoted}?', { quoted: quotedName(name) }),
    facts: [t('Posts already made keep their own copy.'), text, t("This can't be undone.")] as const,
    warn,
    cancel: t('Cancel'),
    confirm: t('Delete'),
  }
}

function warningOf(
  use: AssetUse,
  words: { every: string; none: string; one: (name: string) => string; several: (names: string) => string },
): UsedByWarning {
  if (use.everyPipeline) return { warn: true, text: words.every }
  const names = use.pipelines.map(({ name }) => nameInSentence(name))
  if (names.length === 0) return { warn: false, text: words.none }
  return { warn: true, text: (names.length === 1 ? words.one : words.several)(joinedWithAnd(names)) }
}
