import type { LibraryView } from '@vellora/records/library/library-view.ts'
import {
  AGENT_PICKED_ITEMS_MAX,
  type LibraryPick,
  type PickedItem,
} from '@vellora/records/planning/agent-picks.ts'
import { useMemo } from 'react'
import { useOfferedPick } from '../shared/use-picks.ts'
import type { LibraryItem } from './library-items.ts'

type Listed = Pick<LibraryView, 'folders' | 'assets'>

/** Offers the agent what is picked in the Library, or else the Asset that is open. */
export function useAgentPick(
  pageId: string,
  view: Listed,
  picked: readonly LibraryItem[],
  openId?: string,
): void {
  const pick = useMemo(() => {
    const ids = picked.length > 0 ? picked.map(({ id }) => id) : openId ? [openId] : []
    return ids.length > 0 ? libraryPick(pageId, view, new Set(ids)) : null
  }, [pageId, view, picked, openId])
  useOfferedPick('library', pick)
}

function libraryPick(
  pageId: string,
  { folders, assets }: Listed,
  ids: ReadonlySet<string>,
): LibraryPick | null {
  const items: PickedItem[] = [
    ...folders.filter(({ id }) => ids.has(id)).map(({ id, name }) => ({ kind: 'folder', id, name }) as const),
    ...assets
      .filter(({ id }) => ids.has(id))
      .map(({ id, name, type }) => ({ kind: 'asset', id, name, type }) as const),
  ]
  if (items.length === 0) return null
  const kinds = Map.groupBy(items, item => (item.kind === 'folder' ? item.kind : item.type))
  const counts = Object.fromEntries([...kinds].map(([kind, ofKind]) => [kind, ofKind.length]))
  return { kind: 'library', pageId, items: items.slice(0, AGENT_PICKED_ITEMS_MAX), counts }
}
