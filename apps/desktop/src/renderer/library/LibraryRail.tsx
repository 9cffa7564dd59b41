import { t, tn } from '@vellora/records/core/words.ts'
import { type FolderTreeRow, folderPath, folderTreeRows } from '@vellora/records/library/library-tree.ts'
import { linksFolder } from '@vellora/records/library/library-use.ts'
import type { LibraryView } from '@vellora/records/library/library-view.ts'
import { guideTarget } from '../guides/guide-targets.ts'
import { Icon } from '../kit/display/Icon.tsx'
import { countText, shownFolderName } from '../logic/library.ts'
import { assetTotal, sortedFolders } from '../logic/library-listing.ts'
import { folderIcon } from './asset-kinds.ts'
import { type ItemControls, itemAttributes } from './item-controls.ts'
import { itemKey } from './library-items.ts'
import './LibraryRail.css'

export type RailRow = FolderTreeRow & { readonly subfolders: 'none' | 'folded' | 'unfolded' }

type LibraryRailProps = {
  readonly view: LibraryView
  readonly rows: readonly RailRow[]
  readonly counts: ReadonlyMap<string, number>
  readonly folderId: string | undefined
  readonly controls: ItemControls
  readonly onOpenAll: () => void
}

/** The top Folders, unfolded along the way to the open one. */
export function railRows({ folders }: LibraryView, openId: string | undefined): readonly RailRow[] {
  const unfolded = new Set(folderPath(folders, openId ?? '').map(({ id }) => id))
  const parents = new Set(folders.map(({ parentId }) => parentId))
  const subfoldersOf = (id: string) => (parents.has(id) ? (unfolded.has(id) ? 'unfolded' : 'folded') : 'none')
  const shown = folders.filter(({ parentId }) => parentId === undefined || unfolded.has(parentId))
  return folderTreeRows(sortedFolders(shown)).map(row => ({
    ...row,
    subfolders: subfoldersOf(row.folder.id),
  }))
}

export function LibraryRail(props: LibraryRailProps) {
  const { view, rows, folderId, controls, onOpenAll } = props
  return (
    <nav className="lib-rail" aria-label={t('Folders')} {...guideTarget('library.views')}>
      <div className="lib-rail-entry" {...controls.dragging.target('rail')}>
        <button type="button" aria-current={folderId === undefined || undefined} onClick={onOpenAll}>
          <Icon name="grid" />
          <span className="lib-rail-name">{t('All')}</span> <Count count={assetTotal(view)} />
        </button>
      </div>
      <p className="vl-label">{t('Folders')}</p>
      <ul>
        {rows.map(row => (
          <RailFolder key={row.folder.id} {...props} row={row} />
        ))}
      </ul>
    </nav>
  )
}

function RailFolder({
  row: { folder, depth, subfolders },
  view,
  counts,
  folderId,
  controls,
}: LibraryRailProps & { readonly row: RailRow }) {
  const item = { kind: 'folder', id: folder.id } as const
  const name = shownFolderName(folder)
  const links = view.pipelines.filter(({ linked }) => linksFolder(linked, folder.id)).length
  const linkWords = tn(links, 'Linked by {count} Pipeline', 'Linked by {count} Pipelines')
  return (
    <li
      className="lib-rail-entry"
      style={{ '--depth': depth }}
      {...itemAttributes(controls, 'rail', item)}
      {...controls.dragging.target('rail', folder)}
      {...(folder.isBrand && { draggable: false })}
    >
      <button
        type="button"
        title={name}
        aria-current={folder.id === folderId || undefined}
        aria-expanded={subfolders === 'none' ? undefined : subfolders === 'unfolded'}
        onClick={event => controls.picks.pressRail(itemKey(item), event, () => controls.open(item))}
      >
        <Icon name={folderIcon(folder)} />
        <span className="lib-rail-name">
          <bdi className="vl-truncate">{name}</bdi>
          {subfolders !== 'none' && (
            <Icon name={subfolders === 'folded' ? 'chevronRight' : 'chevronDown'} size={12} />
          )}
        </span>{' '}
        {links > 0 && (
          <span title={linkWords}>
            <Icon name="link" size={12} label={linkWords} />
          </span>
        )}{' '}
        <Count count={counts.get(folder.id) ?? 0} />
      </button>
    </li>
  )
}

function Count({ count }: { readonly count: number }) {
  return <span className="lib-rail-count vl-small vl-muted vl-tabular">{countText(count)}</span>
}
