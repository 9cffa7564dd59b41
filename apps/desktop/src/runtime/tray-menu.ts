import type { MenuItem } from './runtime.ts'

/** A menu as plain data: what a press does stays with us, under the item's number. */
export type MenuEntry = {
  readonly id: number
  /** A separator has none. */
  readonly label?: string
  readonly isEnabled: boolean
  readonly entries?: readonly MenuEntry[]
}

/** Numbers the items from 1 on. `press` does what the item of a number does. */
export function numberedMenu(items: readonly MenuItem[]): {
  readonly entries: readonly MenuEntry[]
  readonly press: (id: number) => void
} {
  const presses = new Map<number, () => void>()
  let last = 0
  const numbered = (list: readonly MenuItem[]): readonly MenuEntry[] =>
    list.map(item => {
      const id = ++last
      if ('separator' in item) return { id, isEnabled: false }
      const isEnabled = item.enabled !== false
      if (item.press && isEnabled) presses.set(id, item.press)
      return { id, label: item.label, isEnabled, ...(item.items && { entries: numbered(item.items) }) }
    })
  return { entries: numbered(items), press: id => presses.get(id)?.() }
}
