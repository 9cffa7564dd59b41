import { resolve } from 'node:path'
import { editionOf } from '@vellora/records/blueprint/editions.ts'
import type {
  MeasuredBlueprint,
  MeasuredItem,
  MeasuredPart,
} from '@vellora/records/blueprint/measured-blueprint.ts'
import { frameInput } from '@vellora/records/core/media-input.ts'
import { sumOf } from '@vellora/records/core/sums.ts'
import { overlaps } from '@vellora/records/drawing/general/general-drawing-frame.ts'
import { mapInParallel } from '../../base/map-in-parallel.ts'
import { argv } from '../../programs/argv.ts'
import type { FfmpegPrograms } from '../../programs/find-ffmpeg.ts'
import { runToEnd } from '../../programs/run-to-end.ts'

type PicturesPlace = { readonly ffmpeg: FfmpegPrograms; readonly post: string; readonly signal: AbortSignal }

/** Black hides a picture of which it shows less than this share of what white shows. */
const HIDDEN = 0.5
const LOOK_SIDE = 64
const LOOK_TIMEOUT_MS = 60_000
const NEVER_TRANSPARENT = /\.jpe?g$/i

/** The Blueprint with each cut-out on white that the page's black would hide. What can be seen on black stays there. */
export async function withDarkCutOutsOnWhite(
  blueprint: MeasuredBlueprint,
  place: PicturesPlace,
): Promise<MeasuredBlueprint> {
  if (!editionOf(blueprint).putsCutOutsOnWhite) return blueprint
  const { parts } = blueprint
  const shares = await sharesOnBlack(parts, place)
  const onBlack = ({ file = '' }: MeasuredItem) => shares.get(file) ?? 1
  // Whatever else fills the frame is a ground already, and a light logo over it needs the black.
  const keepsBlack = (item: MeasuredItem) => item.data.isLogo !== true || onBlack(item) > 1
  const standsAlone = (item: MeasuredItem, own: MeasuredPart) =>
    !parts.some(part => part !== own && itemsShown(part).some(it => overlaps(it, item) && keepsBlack(it)))

  return {
    ...blueprint,
    parts: parts.map(part => {
      if (part.kind !== 'pictures') return part
      const items = part.items.map(item =>
        onBlack(item) < HIDDEN && standsAlone(item, part)
          ? { ...item, data: { ...item.data, isOnWhite: true } }
          : item,
      )
      return { ...part, items }
    }),
  }
}

async function sharesOnBlack(
  parts: readonly MeasuredPart[],
  place: PicturesPlace,
): Promise<ReadonlyMap<string, number>> {
  const pictures = parts.flatMap(part => (part.kind === 'pictures' ? part.items : []))
  const files = new Set(
    pictures.flatMap(({ file }) => (file === undefined || NEVER_TRANSPARENT.test(file) ? [] : file)),
  )
  const shares = await mapInParallel(
    files,
    async file => [file, await shareOnBlack(file, place).catch(() => 1)] as const,
  )
  return new Map(shares)
}

/** How much there is to see of a picture on black, next to white: the edges of its shapes. */
async function shareOnBlack(file: string, { ffmpeg, post, signal }: PicturesPlace): Promise<number> {
  const look = `scale=${LOOK_SIDE}:${LOOK_SIDE}:flags=neighbor,format=ya8`
  const args = argv`-v error ${frameInput(resolve(post, file))} -frames:v 1 -vf ${look} -f rawvideo -`
  const options = { signal, timeoutMs: LOOK_TIMEOUT_MS }
  const { stdout } = await runToEnd('Reading a picture', ffmpeg.ffmpeg, args, options)
  const edgesOn = (ground: number) => {
    const lights = Array.from({ length: stdout.length / 2 }, (_, place) => {
      const [light = 0, cover = 0] = stdout.subarray(2 * place, 2 * place + 2)
      return light * cover + ground * (255 - cover)
    })
    const step = (light: number, other = light) => Math.abs(light - other)
    return sumOf(
      lights.map((light, place) => step(light, lights[place - 1]) + step(light, lights[place - LOOK_SIDE])),
    )
  }
  return edgesOn(0) / edgesOn(255)
}

function itemsShown(part: MeasuredPart): readonly MeasuredItem[] {
  return part.kind === 'words' || part.kind === 'sound' ? [] : part.items
}
