import { t } from '@vellora/records/core/words.ts'
import { isOverRoom } from '@vellora/records/library/library-room.ts'
import { usedByAsset } from '@vellora/records/library/library-use.ts'
import type { LibraryView } from '@vellora/records/library/library-view.ts'
import type { MyPage } from '@vellora/records/people/my-pages.ts'
import { useState, useSyncExternalStore } from 'react'
import { classNames } from '../kit/class-names.ts'
import { PopupMenuHolder } from '../kit/layers/PopupMenu.tsx'
import type { Sides } from '../kit/layers/placement.ts'
import { Presence } from '../kit/motion/Presence.tsx'
import { shownFolderName } from '../logic/library.ts'
import type { LibraryQuery, LibrarySort } from '../logic/library-listing.ts'
import { useRepressEntry } from '../shared/frame/section-repress.ts'
import { AssetSheet } from './asset/AssetSheet.tsx'
import { WORDS_EDITOR, type WordsSaved } from './asset/AssetWords.tsx'
import { useAssetDownload } from './asset/use-asset-download.ts'
import { useOpenAsset } from './asset/use-open-asset.ts'
import { DropTip } from './filing/FilingToasts.tsx'
import { libraryClipboard } from './filing/library-clipboard.ts'
import { useLibraryDragging } from './filing/library-dragging.ts'
import type { ItemControls } from './item-controls.ts'
import { focusOpenView, LibraryDialogs } from './LibraryDialogs.tsx'
import { LibraryHead, NoAssets } from './LibraryHead.tsx'
import { LibraryItems } from './LibraryItems.tsx'
import { LibraryRail } from './LibraryRail.tsx'
import { LibraryToast } from './LibraryToast.tsx'
import { type LibraryLayout, LibraryTools } from './LibraryTools.tsx'
import { useLibraryActions } from './library-actions.ts'
import { type CommandsDeps, itemCommands, offer, placeCommands } from './library-commands.ts'
import { itemKey, type LibraryItem } from './library-items.ts'
import { useLibraryKeys } from './library-keys.ts'
import { backgroundMenu, itemMenu } from './library-menu.tsx'
import { useLibraryPicks } from './library-picks.ts'
import { useMarquee } from './marquee.ts'
import { PickBar } from './PickBar.tsx'
import { StorageNotice } from './StorageNotice.tsx'
import { useAgentPick } from './use-agent-pick.ts'
import { useLibraryMenu } from './use-library-menu.ts'
import { useListing } from './use-listing.ts'

type LibraryBodyProps = {
  readonly page: MyPage
  readonly read: LibraryView
  readonly reload: () => void
  readonly arrives: boolean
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
  arrives,
  folderId,
  sort,
  layout,
  ...on
}: LibraryBodyProps) {
  const mayChange = page.access !== 'viewer'
  // Until all Assets are there they can be opened and searched, but a pick's commands would miss some.
  const isWhole = read.counts === undefined
  const { view, actions } = useLibraryActions(page.id, read, reload)
  const downloads = useAssetDownload(actions)
  const { clip } = useSyncExternalStore(libraryClipboard.subscribe, libraryClipboard.get)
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

  function openFolder(id: string | undefined) {
    picks.clear()
    on.onFolder(id)
  }

  const open = ({ kind, id }: LibraryItem) => (kind === 'folder' ? openFolder(id) : sheet.show(id))
  const deps: CommandsDeps = {
    pageId: page.id,
    view,
    mayChange: mayChange && isWhole,
    actions,
    clip,
    open,
    download: downloads.download,
  }
  const ofPick = itemCommands(deps, picks.items)
  const isEmpty = folders.length + listing.assets.length === 0
  const here = {
    ...placeCommands({ ...deps, mayChange }, folder),
    addFiles: offer(mayChange && !isOverRoom(view.room), on.onChooseFiles),
    selectAll: offer(!isEmpty, () => isWhole && picks.pickAll()),
  }
  useLibraryKeys({
    ...ofPick,
    ...here,
    undo: offer(mayChange && actions.said?.back?.length, () => void actions.undo()),
  })
  useRepressEntry(
    sheet.asset
      ? { close: sheet.close, owners: [WORDS_EDITOR] }
      : folder && { close: () => openFolder(undefined) },
  )

  const marquee = useMarquee(picks, sheet.close)
  const { menu, ...menus } = useLibraryMenu(picks)
  const menuEntries = menu
    ? menu.items
      ? itemMenu(itemCommands(deps, menu.items))
      : backgroundMenu(here)
    : []
  const cut = clip?.mode === 'cut' ? [...clip.top.folders, ...clip.top.assets] : []
  const controls: ItemControls = {
    picks,
    dragging: useLibraryDragging(deps, picks),
    open: item => (item.kind === 'asset' ? sheet.toggle(item.id) : open(item)),
    cutIds: idsOf(cut),
    menuIds: idsOf(menu?.items ?? []),
  }

  function onWordsSaved({ assetId, oldKept }: WordsSaved) {
    sheet.follow(assetId)
    if (oldKept)
      actions.say(
        t('The words were saved, but the old file could not be deleted. Both are in the Library.'),
        { failed: true },
      )
    reload()
  }

  const { asset } = sheet
  const assetFolder = asset && view.folders.find(({ id }) => id === asset.folderId)
  return (
    <>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the keyboard's menu key raises the same event */}
      <div className={classNames('lib', arrives && 'vl-arrive')} onContextMenu={menus.onContextMenu}>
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
            <PickBar picks={picks} commands={ofPick} onMore={menus.openOnPick} />
          ) : (
            <LibraryHead
              view={view}
              folder={folder}
              count={isWhole || isSearch ? listing.assets.length : listing.total}
              onNewFolder={here.newFolder}
            />
          )}
          <LibraryItems
            layout={layout}
            folders={folders}
            assets={listing.assets}
            counts={counts}
            homes={homes}
            openAssetId={asset?.id}
            mayDraw={mayChange}
            controls={controls}
          />
          {isWhole && (isEmpty || view.assets.length === 0) && (
            <NoAssets isSearch={isSearch} isAll={!folder} onAddFiles={here.addFiles} />
          )}
        </div>
      </div>
      {marquee.box && <MarqueeBox {...marquee.box} />}
      <PopupMenuHolder
        open={menuEntries.length > 0 ? menu?.at : undefined}
        label={t('Library')}
        entries={menuEntries}
        onClose={menus.close}
      />
      <Presence onLeft={focusOpenView}>
        {asset && assetFolder && (
          <AssetSheet
            asset={asset}
            page={page}
            folder={assetFolder}
            use={usedByAsset(view, view.pipelines, asset.id)}
            canChange={mayChange}
            mayDraw={mayChange}
            saving={downloads.savingId === asset.id}
            onDownload={() => downloads.download(asset)}
            onAction={kind => actions.open({ kind, assetId: asset.id })}
            onWordsSaved={onWordsSaved}
            onClose={sheet.close}
          />
        )}
      </Presence>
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

function MarqueeBox({ left, top, right, bottom }: Sides) {
  return <div className="lib-marquee" style={{ left, top, width: right - left, height: bottom - top }} />
}

function idsOf(items: readonly { readonly id: string }[]): ReadonlySet<string> {
  return new Set(items.map(({ id }) => id))
}
