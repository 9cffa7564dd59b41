import { Fragment, type ReactNode } from 'react'

/** Draws a list that is never reordered, so that an item's place can be its key. */
export function inOrder<Item>(items: readonly Item[], draw: (item: Item, index: number) => ReactNode) {
  return [...items.entries()].map(([place, item]) => <Fragment key={place}>{draw(item, place)}</Fragment>)
}
