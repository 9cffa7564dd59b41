import { isText, valueRead } from '../core/parsed.ts'
import type { DrawnItem } from './blueprint.ts'
import { editionOf } from './editions.ts'
import { isItems } from './file-turns.ts'
import { parseBlueprint } from './parse-blueprint.ts'

/** A Blueprint for another Page, whose Library has none of the files that this one names: it shows its own in turn. */
export function forOtherLibrary(stored: unknown): unknown {
  const blueprint = valueRead(parseBlueprint(stored))
  if (!blueprint || !editionOf(blueprint).namesFiles) return stored
  const parts = blueprint.parts.map(part => {
    if ((part.kind !== 'pictures' && part.kind !== 'footage') || !part.items || !isItems(part.items))
      return part
    // A logo may have come as a picture like any other.
    const isLogo = part.items.some(item => item.isLogo === true)
    const items = part.items.map(({ file: _file, assetId: _id, isLogo: _isLogo, ...item }) => item)
    const isOnce = (item: DrawnItem, place: number) =>
      item.chosenBy === undefined || JSON.stringify(item) !== JSON.stringify(items[place - 1])
    return {
      ...part,
      ...(isLogo && { from: { linked: 'logo' } }),
      items: items.filter(isOnce),
    }
  })
  return { ...blueprint, parts }
}

/** The Library's files that a Blueprint names, each once. */
export function assetsNamedIn(stored: unknown): readonly string[] {
  const parts = valueRead(parseBlueprint(stored))?.parts ?? []
  const ids = parts.flatMap(part =>
    (part.kind === 'pictures' || part.kind === 'footage') && part.items && isItems(part.items)
      ? part.items.map(({ assetId }) => assetId)
      : [],
  )
  return [...new Set(ids.filter(isText))]
}
