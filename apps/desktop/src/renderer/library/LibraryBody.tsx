/*
 * Puts together the Library of one Page: the rail, tools, items, opened Asset, menu, dialogs and
 * toasts. The read goes through the actions, which give back the view that the rest draws from.
 * The listing narrows that view by Folder, search and sort, and its order feeds the picks. The
 * picks feed the commands, and the commands feed the menu, the pick bar and the item controls, so
 * the hooks have to run in this sequence. Folder, sort and layout belong to the parent; the search
 * words live here.
 */
import { t } from '@vellora/records/core/words.ts'
import type { LibraryView } from '@vellora/records/library/library-view.ts'
import type { MyPage } from '@vellora/records/people/my-pages.ts'
import { useState } from 'react'
import { classNames } from '../kit/class-names.ts'
import { PopupMenuHolder } from '../kit/layers/PopupMenu.tsx'
import type { Sides } from '../kit/layers/placement.ts'
import { shownFolderName } from '../logic/library.ts'
import type { LibraryQuery, LibrarySort } from '../logic/library-listing.ts'
import { usedByFolder } from '../logic/library-used-by.ts'
import { useRepressEntry } from '../shared/frame/section-repress.ts'
import { WORDS_EDITOR } from './asset/AssetWords.tsx'
import { UsedByLine } from './asset/UsedBy.tsx'
import { useAssetDownload } from './asset/use-asset-download.ts'
import { useOpenAsset } from './asset/use-open-asset.ts'
import { DropTip } from './filing/FilingToasts.tsx'
import { useLibraryDragging } from './filing/library-dragging.ts'
import type { ItemControls } from './item-controls.ts'
import { LibraryDialogs } from './LibraryDialogs.tsx'
import { LibraryHead, NoAssets } from './LibraryHead.tsx'
import { LibraryItems } from './LibraryItems.tsx'
import { LibraryRail } from './LibraryRail.tsx'
import { LibraryToast } from './LibraryToast.tsx'
import { type LibraryLayout, LibraryTools } from './LibraryTools.tsx'
import { useLibraryActions } from './library-actions.ts'
import { itemKey, type LibraryItem } from './library-items.ts'
import { useLibraryPicks } from './library-picks.ts'
import { useMarquee } from './marquee.ts'
import { OpenAsset } from './OpenAsset.tsx'
import { PickBar } from './PickBar.tsx'
import { StorageNotice } from './StorageNotice.tsx'
import { useAgentPick } from './use-agent-pick.ts'
import { useGoneNotice } from './use-gone-notice.ts'
import { useLibraryCommands } from './use-library-commands.ts'
import { useLibraryMenu } from './use-library-menu.ts'
import { useListing } from './use-listing.ts'

type LibraryBodyProps = {
  readonly page: MyPage
  readonly read: LibraryView
  readonly reload: () => void
  readonly catchUp: () => void
  readonly arrives: boolean
  /**
   * Undefined stands for All, where no Folder is open.
   */
  readonly folderId: string | undefined
  readonly sort: LibrarySort
  readonly layout: LibraryLayout
  readonly onFolder: (folderId: string | undefined) => void
  readonly onSort: (sort: LibrarySort) => void
  readonly onLayout: (layout: LibraryLayout) => void
  readonly onChooseFiles: () => void
}

/** Everything that starts afresh when a drop lands. */
export function LibraryBody({
  page,
  read,
  reload,
  catchUp,
  arrives,
  folderId,
  sort,
  layout,
  ...on
}: LibraryBodyProps) {
  // Anyone but a viewer may change things. It also decides whether the drop tip shows and whether
  // tiles may have files read.
  const mayChange = page.access !== 'viewer'
  // A read that brings counts is taken to hold only a part of the Library. Such a part is not
  // offered for sorting, and its emptiness does not bring up the empty box.
  const isWhole = read.counts === undefined
  const { view, actions } = useLibraryActions(page.id, read, { reload, catchUp })
  const downloads = useAssetDownload(actions)
  const [query, setQuery] = useState<LibraryQuery>({ query: '', type: undefined })
  const { folder, folders, listing, isSearch, counts, rail, homes, order } = useListing(
    view,
    folderId,
    query,
    sort,
  )
  const sheet = useOpenAsset(view)
  const picks = useLibraryPicks({
    order,
    openAssetKey: sheet.asset && itemKey({ kind: 'asset', id: sheet.asset.id }),
    openFolderKey: folder && itemKey({ kind: 'folder', id: folder.id }),
    closeSheet: sheet.close,
  })
  useAgentPick(page.id, view, picks.items, sheet.asset?.id)
  useGoneNotice(read, { folder, asset: sheet.asset }, actions.say)

  // The picks go first: they belong to the list being left, and would otherwise stay on items that
  // may no longer show.
  function openFolder(id: string | undefined) {
    picks.clear()
    on.onFolder(id)
  }

  const open = ({ kind, id }: LibraryItem) => (kind === 'folder' ? openFolder(id) : sheet.show(id))
  // Counts what the listing leaves, not what the Library holds, so a search that matches nothing
  // is empty too.
  const isEmpty = folders.length + listing.assets.length === 0
  const commands = useLibraryCommands({
    pageId: page.id,
    view,
    mayChange,
    isWhole,
    isEmpty,
    folder,
    actions,
    picks,
    open,
    download: downloads.download,
    chooseFiles: on.onChooseFiles,
  })
  const { here } = commands
  // One layer at a time: an open sheet is closed first, and only without one does the entry lead
  // from the Folder back to All. In All with no sheet there is nothing to close.
  useRepressEntry(
    sheet.asset
      ? { close: sheet.close, owners: [WORDS_EDITOR] }
      : folder && { close: () => openFolder(undefined) },
  )

  const marquee = useMarquee(picks, sheet.close)
  const menu = useLibraryMenu(picks, commands)
  const controls: ItemControls = {
    picks,
    dragging: useLibraryDragging(commands.deps, picks),
    // Commands use `show` for an Asset; a press on its entry uses `toggle`, so that a second press
    // closes it.
    open: item => (item.kind === 'asset' ? sheet.toggle(item.id) : open(item)),
    cutIds: idsOf(commands.cut),
    menuIds: idsOf(menu.items),
  }

  // The overlays stand beside the `lib` element and not in it, so React does not pass their events
  // to its context menu and marquee handlers. The head counts the listed Assets when the read is
  // whole or a search is on; otherwise it takes the total, so 50 listed out of 400 reads as 400.
  // The empty box also comes up when there are Folders but not one Asset.
  return (
    <>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the keyboard's menu key raises the same event */}
      <div className={classNames('lib', arrives && 'vl-arrive')} onContextMenu={menu.onContextMenu}>
        <div className="lib-side">
          <LibraryRail
            view={view}
            rows={rail}
            counts={counts}
            folderId={folder?.id}
            controls={controls}
            onOpenAll={() => openFolder(undefined)}
          />
          {mayChange && <DropTip onChoose={here.addFiles} />}
        </div>
        <div className="lib-main" onPointerDown={marquee.onPointerDown}>
          <StorageNotice room={view.room} />
          <LibraryTools
            where={folder ? shownFolderName(folder) : t('the Library')}
            listing={listing}
            query={query.query}
            layout={layout}
            maySort={isWhole}
            onQuery={setQuery}
            onSort={on.onSort}
            onLayout={on.onLayout}
          />
          {picks.isPicking ? (
            <PickBar picks={picks} commands={commands.ofPick} onMore={menu.openOnPick} />
          ) : (
            <LibraryHead
              folder={folder}
              count={isWhole || isSearch ? listing.assets.length : listing.total}
              onNewFolder={here.newFolder}
            />
          )}
          {folder && <UsedByLine use={usedByFolder(view, folder.id)} />}
          <LibraryItems
            layout={layout}
            folders={folders}
            assets={listing.assets}
            counts={counts}
            homes={homes}
            openAssetId={sheet.asset?.id}
            mayDraw={mayChange}
            controls={controls}
          />
          {isWhole && (isEmpty || view.assets.length === 0) && (
            <NoAssets isSearch={isSearch} isAll={!folder} onAddFiles={here.addFiles} />
          )}
        </div>
      </div>
      {marquee.box && <MarqueeBox {...marquee.box} />}
      <PopupMenuHolder open={menu.at} label={t('Library')} entries={menu.entries} onClose={menu.close} />
      <OpenAsset {...{ page, view, sheet, downloads, actions, mayChange, reload }} />
      <LibraryDialogs view={view} actions={actions} pageId={page.id} />
      <LibraryToast
        said={actions.said}
        working={actions.working}
        downloading={downloads.downloading}
        onCancelDownload={downloads.cancel}
        onDismiss={actions.dismiss}
        onUndo={() => void actions.undo()}
      />
    </>
  )
}

/**
 * The sides are edges, not a size: left 40 and right 100 make a box 60 wide.
 */
function MarqueeBox({ left, top, right, bottom }: Sides) {
  return <div className="lib-marquee" style={{ left, top, width: right - left, height: bottom - top }} />
}

/**
 * A set keeps each lookup quick however many items there are. The kind is dropped, so the lookup
 * is by id alone.
 */
function idsOf(items: readonly { readonly id: string }[]): ReadonlySet<string> {
  return new Set(items.map(({ id }) => id))
}
