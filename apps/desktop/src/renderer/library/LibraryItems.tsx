/*
 * Draws the Folders and Assets of the listing as a grid or as rows. Folders are all drawn, while
 * Assets go through a window that draws only those near the view. The whole props object travels
 * down as `list`, and its unchanged identity lets the entries skip redrawing while scrolling. Each
 * entry is a button that hands its press to the picks together with a way to open the item, and
 * has a pick box beside it.
 */
import { describeFileSize } from '@vellora/records/core/file-size.ts'
import { t } from '@vellora/records/core/words.ts'
import type { LibraryFolder } from '@vellora/records/library/library.ts'
import type { LibraryViewAsset } from '@vellora/records/library/library-view.ts'
import { memo, type ReactNode, useRef } from 'react'
import { classNames } from '../kit/class-names.ts'
import { Icon } from '../kit/display/Icon.tsx'
import { type GridShape, useVisibleRows } from '../kit/state/use-visible-rows.ts'
import { assetCountWords, kindWord, shownFolderName } from '../logic/library.ts'
import { AssetTile } from './AssetTile.tsx'
import { AssetKind, addedDay } from './asset/AssetFacts.tsx'
import { folderIcon, KIND_ICONS } from './asset-kinds.ts'
import { type ItemControls, itemAttributes } from './item-controls.ts'
import type { LibraryLayout } from './LibraryTools.tsx'
import { itemKey, type LibraryItem } from './library-items.ts'
import { PickBox } from './PickBar.tsx'
import { useTabInView } from './use-tab-in-view.ts'
import './LibraryItems.css'

type LibraryItemsProps = {
  readonly layout: LibraryLayout
  readonly folders: readonly LibraryFolder[]
  readonly assets: readonly LibraryViewAsset[]
  readonly counts: ReadonlyMap<string, number>
  /** In All, where each Asset names its Folder: every Folder by id. */
  readonly homes: ReadonlyMap<string, LibraryFolder> | undefined
  readonly openAssetId: string | undefined
  readonly mayDraw: boolean
  readonly controls: ItemControls
}

/**
 * These heights have to agree with what the styles draw, or the window would show the wrong
 * entries for the scroll position.
 */
const ROW: GridShape = { rowHeight: 44, gap: 0 }
const CARD: GridShape = { rowHeight: 186, gap: 12, minWidth: 160 }
/**
 * Eighteen more than a plain card, 186 to 204, for the line that names the Asset's Folder.
 */
const CARD_WITH_FOLDER: GridShape = { ...CARD, rowHeight: 204 }

export function LibraryItems(props: LibraryItemsProps) {
  const { layout, folders, assets, homes, controls } = props
  if (folders.length + assets.length === 0) return null
  // Outside All `homes` is undefined, so the Folder column goes from the heads and the entries
  // alike.
  return (
    <div
      className={classNames('lib-items', layout !== 'grid' && 'vl-card')}
      data-layout={layout}
      data-picking={controls.picks.isPicking ? '' : undefined}
    >
      {layout === 'details' && (
        <div className="lib-columns vl-small vl-muted" aria-hidden="true">
          <span className="lib-name">{t('Name')}</span>
          <Cells cells={[t('Type', { sense: 'file' }), t('Size'), t('Added')]} home={homes && t('Folder')} />
        </div>
      )}
      {folders.length > 0 && (
        <ul className="lib-folders">
          {folders.map(folder => (
            <FolderEntry key={folder.id} folder={folder} list={props} />
          ))}
        </ul>
      )}
      {assets.length > 0 && <AssetList list={props} />}
    </div>
  )
}

type InList = { readonly list: LibraryItemsProps }

/** Scrolling draws this again, but not the entries that stay. */
function AssetList({ list }: InList) {
  const { layout, assets, homes } = list
  const element = useRef<HTMLUListElement>(null)
  const card = homes ? CARD_WITH_FOLDER : CARD
  const noteFocus = useTabInView(element)
  // `to` is exclusive: from 40 to 60 draws twenty entries, with positions 41 to 60.
  const { from, to, style } = useVisibleRows(element, assets.length, layout === 'grid' ? card : ROW)
  return (
    <ul ref={element} className="lib-assets" style={style} onFocus={event => noteFocus(event.target)}>
      {assets.slice(from, to).map((asset, at) => (
        <AssetEntry key={asset.id} asset={asset} position={from + at + 1} list={list} />
      ))}
    </ul>
  )
}

function FolderEntry({ folder, list }: InList & { readonly folder: LibraryFolder }) {
  const { layout, counts, homes, controls } = list
  const item = { kind: 'folder', id: folder.id } as const
  const name = shownFolderName(folder)
  // A Folder that the counts do not mention is taken to hold none.
  const count = assetCountWords(counts.get(folder.id) ?? 0)
  // The order of the spreads matters: the last one turns dragging off for Brand, whatever the
  // attributes before it say.
  return (
    <li
      className="lib-entry lib-folder"
      {...itemAttributes(controls, 'main', item)}
      {...controls.dragging.target('main', folder)}
      {...(folder.isBrand && { draggable: false })}
    >
      <EntryButton item={item} name={name} controls={controls}>
        <span className="lib-folder-mark">
          <Icon name={folderIcon(folder)} size={20} />
        </span>
        <span className="lib-name">
          <bdi className="vl-truncate">{name}</bdi>{' '}
          {layout === 'grid' && <span className="lib-line">{count}</span>}
        </span>
        {layout === 'details' && <Cells cells={[t('Folder'), count, '']} home={homes && ''} />}
      </EntryButton>
    </li>
  )
}

/**
 * The memo compares `asset`, `position` and `list` by identity. Scrolling redraws AssetList with
 * the same `list`, so entries that stay are left alone; a new object passed there would redraw
 * them all. A redraw of LibraryItems brings new props, so a changed pick or open Asset still
 * shows.
 */
const AssetEntry = memo(
  ({ asset, position, list }: InList & { readonly asset: LibraryViewAsset; readonly position: number }) => {
    const { layout, assets, homes, openAssetId, mayDraw, controls } = list
    const item = { kind: 'asset', id: asset.id } as const
    const home = homes?.get(asset.folderId)
    const kind = (
      <>
        <Icon name={KIND_ICONS[asset.type]} size={13} />
        {kindWord(asset.type)}
      </>
    )
    // Only a window of the list is in the page, so position and size are told outright: a screen
    // reader would otherwise count just the drawn entries.
    return (
      <li
        className="lib-entry lib-card"
        aria-posinset={position}
        aria-setsize={assets.length}
        {...itemAttributes(controls, 'main', item)}
      >
        <EntryButton item={item} name={asset.name} controls={controls} isOpen={asset.id === openAssetId}>
          <AssetTile asset={asset} mayDraw={mayDraw} />
          <span className="lib-name">
            <bdi className="vl-truncate">{asset.name}</bdi>{' '}
            {layout === 'grid' && (
              <span className="lib-line">
                <AssetKind asset={asset} />
              </span>
            )}{' '}
            {layout === 'grid' && home && (
              <span className="lib-line">
                <Icon name={folderIcon(home)} size={13} />
                <bdi className="vl-truncate">{shownFolderName(home)}</bdi>
              </span>
            )}
          </span>
          {layout === 'details' && (
            <Cells
              cells={[kind, describeFileSize(asset.size), addedDay(asset)]}
              home={home && shownFolderName(home)}
            />
          )}
        </EntryButton>
      </li>
    )
  },
)

type EntryButtonProps = {
  readonly item: LibraryItem
  readonly name: string
  readonly controls: ItemControls
  readonly isOpen?: boolean
  readonly children: ReactNode
}

function EntryButton({ item, name, controls: { picks, open }, isOpen, children }: EntryButtonProps) {
  const key = itemKey(item)
  const isPicked = picks.main.keys.has(key)
  // While picking, the button acts as a toggle and tells `aria-pressed`; otherwise it tells
  // whether its Asset is open. The pick box is beside the button, since HTML allows no other
  // control inside one.
  return (
    <>
      <button
        type="button"
        title={name}
        aria-current={(isOpen && !picks.isPicking) || undefined}
        aria-pressed={picks.isPicking ? isPicked : undefined}
        onClick={event => {
          // The second half of a double click would close again what the first opened.
          const isSecond = event.detail > 1
          // `detail` counts the clicks in a row: 1 opens, 2 does nothing, and a press from the
          // keyboard has 0, so it opens as well.
          picks.pressMain(key, event, () => isSecond || open(item))
        }}
      >
        {children}
      </button>
      <PickBox name={name} isPicked={isPicked} onToggle={() => picks.toggle(key)} />
    </>
  )
}

type CellsProps = {
  readonly cells: readonly [kind: ReactNode, size: string, added: string]
  readonly home: string | undefined
}

/**
 * An empty `home` still draws its cell, which keeps a Folder's row in line with the Folder column;
 * undefined draws none. The spaces between the spans keep the words apart where the entry is read
 * as text.
 */
function Cells({ cells: [kind, size, added], home }: CellsProps) {
  return (
    <>
      <span className="lib-line lib-cell">{kind}</span>{' '}
      <span className="lib-line lib-cell lib-cell-size">{size}</span>{' '}
      <span className="lib-line lib-cell">{added}</span>{' '}
      {home !== undefined && (
        <span className="lib-line lib-cell lib-cell-home">
          <bdi className="vl-truncate">{home}</bdi>
        </span>
      )}
    </>
  )
}
