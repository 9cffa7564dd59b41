import type {
  BlueprintMeasures,
  MeasuredBlueprint,
  MeasuredItem,
  MeasuredShot,
} from '@vellora/records/blueprint/measured-blueprint.ts'

/** Nobody sees that a clip stands still for so long; a cut would be seen. */
const STILL_SECONDS = 1
const UNFRAMED: MeasuredShot['framing'] = { zoom: [1, 1], x: 50, y: 50 }

/**
 * The Blueprint with clips that are shorter than what is shown of them in equal cuts, which begin later each time and reach
 * the clip's end: a last frame would stand still. One that is heard, too, stays with its sound.
 */
export function withClipsToTheEnd(
  blueprint: MeasuredBlueprint,
  { files = {} }: Pick<BlueprintMeasures, 'files'>,
): MeasuredBlueprint {
  const { parts, fps, edition } = blueprint
  if (edition === undefined) return blueprint
  const heard = parts.flatMap(part => (part.kind === 'sound' ? [part.file] : []))
  const framesOf = new Map(
    Object.values(files)
      .flat()
      .map(({ path, seconds = 0 }) => [path, Math.floor(seconds * fps)]),
  )
  const cut = (item: MeasuredItem | MeasuredShot): readonly (MeasuredItem | MeasuredShot)[] => {
    const has = framesOf.get(item.file ?? '') ?? 0
    const isShort = item.to - item.from - has > STILL_SECONDS * fps
    return has === 0 || 'sourceFrame' in item || heard.includes(item.file) || !isShort
      ? [item]
      : equalCuts(item, has)
  }
  return {
    ...blueprint,
    parts: parts.map(part => (part.kind === 'footage' ? { ...part, items: part.items.flatMap(cut) } : part)),
  }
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
