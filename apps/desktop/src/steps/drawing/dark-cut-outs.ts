import { resolve } from 'node:path'
import type {
  MeasuredBlueprint,
  MeasuredItem,
  MeasuredPart,
} from '@vellora/records/blueprint/measured-blueprint.ts'
import { overlaps } from '@vellora/records/drawing/general/general-drawing-frame.ts'
import type { FfmpegPrograms } from '../../programs/find-ffmpeg.ts'
import { type Ground, groundOf, WHITE_GROUND } from '../media-steps/library-pictures-step.ts'

type PicturesPlace = { readonly ffmpeg: FfmpegPrograms; readonly post: string; readonly signal: AbortSignal }

/** Under this lightness a cut-out can hardly be told from the page's black. */
const DARK = 85
const NEVER_TRANSPARENT = /\.jpe?g$/i

/**
 * The Blueprint with its cut-outs on white, if one of them is too dark for the page's black: the products of a Post stand
 * on one ground. Light ones keep the black, as do Posts whose cut-outs can all be seen on it.
 */
export async function withDarkCutOutsOnWhite(
  blueprint: MeasuredBlueprint,
  place: PicturesPlace,
): Promise<MeasuredBlueprint> {
  if (blueprint.edition === undefined) return blueprint
  const grounds = await groundsOfCutOuts(blueprint, place)
  const groundUnder = ({ file = '' }: MeasuredItem) => grounds.get(file)
  const isLight = (item: MeasuredItem) => (groundUnder(item)?.colour ?? WHITE_GROUND) !== WHITE_GROUND
  const layers = blueprint.parts.flatMap(part => itemsShown(part).map(item => ({ part, item })))
  // Whatever else fills the frame is a ground already, and a light logo over it needs the black.
  const standsAlone = (item: MeasuredItem, part: MeasuredPart) =>
    !layers.some(
      other =>
        other.part !== part &&
        overlaps(other.item, item) &&
        (other.item.data.isLogo !== true || isLight(other.item)),
    )
  const forWhite = layers
    .filter(({ item, part }) => groundUnder(item) && !isLight(item) && standsAlone(item, part))
    .map(({ item }) => item)
  if (!forWhite.some(item => (groundUnder(item)?.lightness ?? DARK) < DARK)) return blueprint

  const set = (item: MeasuredItem): MeasuredItem =>
    forWhite.includes(item) ? { ...item, data: { ...item.data, isOnWhite: true } } : item
  const parts = blueprint.parts.map(part =>
    part.kind === 'pictures' ? { ...part, items: part.items.map(set) } : part,
  )
  return { ...blueprint, parts }
}

async function groundsOfCutOuts(
  { parts }: MeasuredBlueprint,
  { ffmpeg, post, signal }: PicturesPlace,
): Promise<ReadonlyMap<string, Ground>> {
  const pictures = parts.filter(({ kind }) => kind === 'pictures').flatMap(itemsShown)
  const files = new Set(pictures.flatMap(({ file }) => file ?? []))
  const grounds = new Map<string, Ground>()
  for (const file of files) {
    if (NEVER_TRANSPARENT.test(file)) continue
    const ground = await groundOf(ffmpeg, resolve(post, file), signal).catch(() => undefined)
    if (ground?.isCutOut) grounds.set(file, ground)
  }
  return grounds
}

function itemsShown(part: MeasuredPart): readonly MeasuredItem[] {
  return part.kind === 'words' || part.kind === 'sound' ? [] : part.items
}
