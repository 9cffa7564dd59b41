import { clamp } from '../core/clamp.ts'
import type { Blueprint, BlueprintPart, MaterialSource } from './blueprint.ts'
import { editionOf } from './editions.ts'
import { sourceKey } from './measured-blueprint.ts'

/** A Post's length; one that is counted in pages has no seconds. */
export type PostLength = { readonly seconds: number } | { readonly pages: number }

/** How long a picture of a video is shown that shares its time with others. */
const PICTURE_SECONDS = 2.5

/** How many pictures share a Post: one a page, or as many as can be looked at. */
export function picturesShared(post: PostLength, files: number): number {
  if ('pages' in post) return post.pages
  return clamp(Math.round(post.seconds / PICTURE_SECONDS), 1, Math.max(1, files))
}

/** Whether each Post shows the next of a source's files. Those that are heard, too, stay with their sound. */
export function takesTurns(blueprint: Blueprint, source: MaterialSource): boolean {
  const key = sourceKey(source)
  const { parts } = blueprint
  const isHeard = parts.some(part => part.kind === 'sound' && part.from && sourceKey(part.from) === key)
  return editionOf(blueprint).takesTurns && !isHeard
}

/** How many of a source's files a Part shows without saying which; `shared` counts those that share the Post. */
export function filesLeftOpen(part: BlueprintPart, source: MaterialSource, shared: () => number): number {
  if (part.kind !== 'pictures' && part.kind !== 'footage') return 0
  const { from, items } = part
  if (!from || sourceKey(from) !== sourceKey(source)) return 0
  if (items === undefined) return 1
  // Footage that is cut on the beat shows them all, and begins with the next.
  if (!isItems(items)) return 1
  return items.length === 0 ? shared() : items.filter(isLeftOpen).length
}

export function isLeftOpen({ n, assetId }: { readonly n?: unknown; readonly assetId?: unknown }): boolean {
  return n === undefined && assetId === undefined
}

export function isItems<Item>(items: readonly Item[] | { readonly rule: string }): items is readonly Item[] {
  return !('rule' in items)
}
