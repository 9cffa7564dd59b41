import { t } from '@vellora/records/core/words.ts'
import type { LibraryAsset, LibraryFolder } from '@vellora/records/library/library.ts'
import type { LibraryView } from '@vellora/records/library/library-view.ts'
import { itemCountWords } from '../logic/library.ts'
import { clipOf, type LibraryClip, libraryClipboard } from './filing/library-clipboard.ts'
import { planPaste } from './filing/paste-plan.ts'
import type { LibraryActions } from './library-actions.ts'
import type { LibraryItem } from './library-items.ts'

/** `undefined` where the command is not offered. */
export type Command = (() => void) | undefined

export type CommandsDeps = {
  readonly pageId: string
  readonly view: LibraryView
  readonly mayChange: boolean
  readonly actions: LibraryActions
  readonly clip: LibraryClip | undefined
  readonly download: (asset: LibraryAsset) => void
  readonly open: (item: LibraryItem) => void
}

export type ItemCommands = ReturnType<typeof itemCommands>
export type PlaceCommands = ReturnType<typeof placeCommands>

/** What can be done with some items. The keys, the menu and the pick bar all go by this. */
export function itemCommands(deps: CommandsDeps, items: readonly LibraryItem[]) {
  const { pageId, view, actions } = deps
  const one = items.length === 1 ? items[0] : undefined
  const folder = one?.kind === 'folder' ? view.folders.find(({ id }) => id === one.id) : undefined
  const asset = one?.kind === 'asset' ? view.assets.find(({ id }) => id === one.id) : undefined
  const brandId = view.folders.find(({ isBrand }) => isBrand)?.id
  const mayCopy = deps.mayChange && items.length > 0
  const mayAlter = mayCopy && !items.some(({ id }) => id === brandId)

  function take(mode: LibraryClip['mode']) {
    const clip = clipOf(mode, pageId, items, view)
    const what = itemCountWords(clip.top.assets.length, clip.top.folders.length)
    libraryClipboard.set({ clip })
    actions.say(
      mode === 'copy'
        ? t('{what} copied. Open a Folder and paste with Ctrl+V or a right-click.', { what })
        : t('{what} cut. Open a Folder and paste to move them there.', { what }),
    )
  }

  function move() {
    if (!one) return actions.open({ kind: 'moveMany', items })
    actions.open(folder ? { kind: 'moveFolder', folderId: one.id } : { kind: 'move', assetId: one.id })
  }

  return {
    folder,
    inside: folder && placeCommands(deps, folder),
    open: offer(one, item => deps.open(item)),
    download: offer(deps.mayChange && asset?.type === 'video' && asset, deps.download),
    copy: offer(mayCopy, () => take('copy')),
    cut: offer(mayAlter, () => take('cut')),
    move: offer(mayAlter, move),
    remove: offer(mayAlter, () => actions.open({ kind: 'deleteMany', items })),
    rename: offer(mayAlter && one, ({ id }) =>
      actions.open(folder ? { kind: 'renameFolder', folderId: id } : { kind: 'rename', assetId: id }),
    ),
    copyToPage: offer(mayCopy && asset, ({ id }) => actions.open({ kind: 'copy', assetId: id })),
    properties: offer(items.length > 0, () => actions.open({ kind: 'properties', items })),
  }
}

/** What can be done in a Folder, or at the top of the Library. */
export function placeCommands(
  { pageId, view, mayChange, actions, clip }: CommandsDeps,
  folder: LibraryFolder | undefined,
) {
  const parentId = folder?.id ?? null

  async function paste(pasted: LibraryClip) {
    const isDone = await actions.paste(planPaste(pasted, pageId, view, parentId), folder)
    if (isDone && pasted.mode === 'cut' && libraryClipboard.get().clip === pasted)
      libraryClipboard.set({ clip: undefined })
  }

  return {
    paste: offer(mayChange && clip, pasted => void paste(pasted)),
    newFolder: offer(mayChange && !folder?.isBrand, () => actions.open({ kind: 'newFolder', parentId })),
  }
}

export function offer<Given>(given: Given | false | undefined, run: (given: Given) => void): Command {
  return given ? () => run(given) : undefined
}
