import type { LibraryDragging } from './filing/library-dragging.ts'
import { itemKey, type LibraryItem } from './library-items.ts'
import type { LibraryPicks } from './library-picks.ts'

/** What the rail and the main area need to make an item pickable, draggable and marked. */
export type ItemControls = {
  readonly picks: LibraryPicks
  readonly dragging: LibraryDragging
  readonly open: (item: LibraryItem) => void
  /** The ids of the items that wait on the clipboard as a cut, and of those that the open menu acts on. */
  readonly cutIds: ReadonlySet<string>
  readonly menuIds: ReadonlySet<string>
}

/** The attributes of an item's outer element. */
export function itemAttributes(
  { picks, dragging, cutIds, menuIds }: ItemControls,
  area: 'main' | 'rail',
  item: LibraryItem,
) {
  const key = itemKey(item)
  const mark = (isOn: boolean) => (isOn ? '' : undefined)
  return {
    ...dragging.source(item),
    'data-key': key,
    'data-picked': mark(picks[area].keys.has(key)),
    'data-cut': mark(cutIds.has(item.id)),
    'data-menu': mark(menuIds.has(item.id)),
  }
}
