import { type MouseEvent, useState } from 'react'
import type { MenuPlace } from '../kit/layers/placement.ts'
import { itemOfKey, type LibraryItem } from './library-items.ts'
import type { LibraryPicks } from './library-picks.ts'
import { NOT_BACKGROUND } from './marquee.ts'

/** Without `items` it is the background's menu. */
type OpenMenu = { readonly at: MenuPlace; readonly items?: readonly LibraryItem[] }

/** A right-click on a picked item acts on the whole pick; on any other item, on that one alone. */
export function useLibraryMenu(picks: LibraryPicks) {
  const [menu, setMenu] = useState<OpenMenu>()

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
    menu,
    onContextMenu,
    openOnPick: (at: MenuPlace) => setMenu({ at, items: picks.items }),
    close: () => setMenu(undefined),
  }
}
