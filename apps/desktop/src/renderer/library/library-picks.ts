import { useMemo, useState } from 'react'
import { itemOfKey } from './library-items.ts'

/** `anchor` is the key that a range starts from. */
export type LibraryPick = { readonly keys: ReadonlySet<string>; readonly anchor: string | undefined }
export type PickMode = 'only' | 'toggle' | 'range' | 'addRange'
export type LibraryPicks = ReturnType<typeof useLibraryPicks>

export type Modifiers = Pick<MouseEvent, 'shiftKey' | 'ctrlKey' | 'metaKey'>

/** The main area and the rail each have a pick, and picking in one empties the other. */
type PickArea = 'main' | 'rail'

type PicksDeps = {
  /** The keys on screen, in their order. */
  readonly order: Readonly<Record<PickArea, () => readonly string[]>>
  readonly openAssetKey: string | undefined
  readonly openFolderKey: string | undefined
  readonly closeSheet: () => void
}

const NO_PICK: LibraryPick = { keys: new Set(), anchor: undefined }

export function updatePick(
  { keys, anchor }: LibraryPick,
  order: readonly string[],
  key: string,
  mode: PickMode,
): LibraryPick {
  if (mode === 'toggle') {
    return {
      keys: new Set(keys.has(key) ? [...keys].filter(each => each !== key) : [...keys, key]),
      anchor: key,
    }
  }
  const ends = [order.indexOf(anchor ?? ''), order.indexOf(key)]
  if (mode === 'only' || ends.includes(-1)) return { keys: new Set([key]), anchor: key }
  const range = order.slice(Math.min(...ends), Math.max(...ends) + 1)
  return { keys: new Set(mode === 'addRange' ? [...keys, ...range] : range), anchor }
}

/** A range starts from the open Folder, also once another one was picked by itself. */
export function firstPick(
  order: readonly string[],
  openKey: string | undefined,
  key: string,
  mode: PickMode,
): LibraryPick {
  const pick = updatePick({ ...NO_PICK, anchor: openKey }, order, key, mode)
  return openKey !== undefined && order.includes(openKey) ? { ...pick, anchor: openKey } : pick
}

export function useLibraryPicks({ order, openAssetKey, openFolderKey, closeSheet }: PicksDeps) {
  const [{ area, pick: stored }, setPicks] = useState<{ area: PickArea; pick: LibraryPick }>({
    area: 'main',
    pick: NO_PICK,
  })
  const shownKeys = order[area]
  const { keys, items } = useMemo(() => {
    const picked = stored.keys.size === 0 ? [] : shownKeys().filter(key => stored.keys.has(key))
    return { keys: new Set(picked), items: picked.map(itemOfKey) }
  }, [stored, shownKeys])

  const pickIn = (wanted: PickArea): LibraryPick =>
    wanted === area ? { keys, anchor: stored.anchor } : NO_PICK
  const setMain = (pick: LibraryPick) => setPicks({ area: 'main', pick })
  const change = (where: PickArea, from: LibraryPick, key: string, mode: PickMode) =>
    setPicks({ area: where, pick: updatePick(from, order[where](), key, mode) })

  return {
    items,
    isPicking: items.length > 0,
    main: pickIn('main'),
    rail: pickIn('rail'),
    setMain,
    clear: () => setMain(NO_PICK),
    pickAll: () => setMain({ keys: new Set(order.main()), anchor: order.main()[0] }),
    toggle: (key: string) => change('main', pickIn('main'), key, 'toggle'),

    /** `open` is what a plain press does while nothing is picked. */
    pressMain(key: string, modifiers: Modifiers, open: () => void) {
      const mode = modeOf(modifiers)
      const main = pickIn('main')
      if (mode) {
        const from =
          items.length === 0 && openAssetKey ? { keys: new Set([openAssetKey]), anchor: openAssetKey } : main
        change('main', from, key, mode)
        closeSheet()
      } else if (items.length > 0) {
        change('main', main, key, 'toggle')
      } else {
        setMain({ ...NO_PICK, anchor: key })
        open()
      }
    },

    pressRail(key: string, modifiers: Modifiers, open: () => void) {
      const mode = modeOf(modifiers)
      if (!mode) return open()
      const rail = pickIn('rail')
      if (rail.keys.size > 0) change('rail', rail, key, mode)
      else setPicks({ area: 'rail', pick: firstPick(order.rail(), openFolderKey, key, mode) })
      closeSheet()
    },
  }
}

function modeOf({ shiftKey, ctrlKey, metaKey }: Modifiers): PickMode | undefined {
  const adds = ctrlKey || metaKey
  if (shiftKey) return adds ? 'addRange' : 'range'
  return adds ? 'toggle' : undefined
}
