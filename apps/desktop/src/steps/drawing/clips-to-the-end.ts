import { editionOf } from '@vellora/records/blueprint/editions.ts'
import type {
  BlueprintMeasures,
  MeasuredBlueprint,
  MeasuredItem,
  MeasuredShot,
} from '@vellora/records/blueprint/measured-blueprint.ts'

/** Nobody sees that a clip stands still for so long; a cut would be seen. */
const STILL_SECONDS = 1
const UNFRAMED: MeasuredShot['framing'] = { zoom: [1, 1], x: 50, y: 50 }

type Item = MeasuredItem | MeasuredShot

/**
 * The Blueprint with clips that are shorter than what is shown of them in equal cuts, which begin later each time and reach
 * the clip's end: a last frame would stand still. A clip that comes again goes on where it stopped. One that is heard, too,
 * stays with its sound.
 */
export function withClipsToTheEnd(
  blueprint: MeasuredBlueprint,
  { files = {} }: Pick<BlueprintMeasures, 'files'>,
): MeasuredBlueprint {
  const { parts, fps } = blueprint
  if (!editionOf(blueprint).playsClipsToTheEnd) return blueprint
  const heard = parts.flatMap(part => (part.kind === 'sound' ? [part.file] : []))
  const framesOf = new Map(
    Object.values(files)
      .flat()
      .map(({ path, seconds = 0 }) => [path, Math.floor(seconds * fps)]),
  )
  const lengthOf = ({ file = '' }: Item) => (heard.includes(file) ? 0 : (framesOf.get(file) ?? 0))
  const cut = (item: Item): readonly Item[] => {
    const has = lengthOf(item)
    const isShort = item.to - item.from - has > STILL_SECONDS * fps
    return has === 0 || 'sourceFrame' in item || !isShort ? [item] : equalCuts(item, has)
  }
  return {
    ...blueprint,
    parts: parts.map(part =>
      part.kind === 'footage' ? { ...part, items: goingOn(part.items, lengthOf).flatMap(cut) } : part,
    ),
  }
}

/** One that has no more to show begins again. */
function goingOn(items: readonly Item[], lengthOf: (item: Item) => number): readonly Item[] {
  const shown = new Map<string | undefined, number>()
  return items.map(item => {
    if ('sourceFrame' in item) return item
    const length = item.to - item.from
    const stopped = shown.get(item.file) ?? 0
    const sourceFrame = stopped + length <= lengthOf(item) ? stopped : 0
    shown.set(item.file, sourceFrame + length)
    return sourceFrame === 0 ? item : { ...item, framing: UNFRAMED, sourceFrame }
  })
}

function equalCuts(item: MeasuredItem, has: number): readonly MeasuredShot[] {
  const shown = item.to - item.from
  const count = Math.ceil(shown / has)
  const startOf = (place: number) => item.from + Math.round((shown / count) * place)
  const spare = has - Math.ceil(shown / count)
  return Array.from({ length: count }, (_, place) => ({
    ...item,
    from: startOf(place),
    to: startOf(place + 1),
    framing: UNFRAMED,
    sourceFrame: Math.floor((spare * place) / (count - 1)),
  }))
}
