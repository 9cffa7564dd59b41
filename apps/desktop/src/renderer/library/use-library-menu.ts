import { type MouseEvent, useState } from 'react'
import type { MenuPlace } from '../kit/layers/placement.ts'
import { itemOfKey, type LibraryItem } from './library-items.ts'
import { backgroundMenu, itemMenu } from './library-menu.tsx'
import type { LibraryPicks } from './library-picks.ts'
import { NOT_BACKGROUND } from './marquee.ts'
import type { LibraryCommands } from './use-library-commands.ts'

/** Without `items` it is the background's menu. */
type OpenMenu = { readonly at: MenuPlace; readonly items?: readonly LibraryItem[] }

/** A right-click on a picked item acts on the whole pick; on any other item, on that one alone. */
export function useLibraryMenu(picks: LibraryPicks, { ofItems, here }: LibraryCommands) {
  const [menu, setMenu] = useState<OpenMenu>()
  const entries = menu ? (menu.items ? itemMenu(ofItems(menu.items)) : backgroundMenu(here)) : []

  function onContextMenu(event: MouseEvent) {
    const { target, clientX: x, clientY: y } = event
    if (!(target instanceof Element)) return
    const entry = target.closest<HTMLElement>('[data-key]')?.dataset
    if (!entry && target.closest(NOT_BACKGROUND)) return
    event.preventDefault()
    const items =
      entry?.key === undefined ? undefined : 'picked' in entry ? picks.items : [itemOfKey(entry.key)]
    setMenu({ at: { x, y }, items })
  }

  return {
    /** `undefined` while the menu is closed, or has nothing to offer. */
    at: entries.length > 0 ? menu?.at : undefined,
    entries,
    /** The items that the menu acts on. */
    items: menu?.items ?? [],
    onContextMenu,
    openOnPick: (at: MenuPlace) => setMenu({ at, items: picks.items }),
    close: () => setMenu(undefined),
  }
}
