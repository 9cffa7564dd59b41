import type { PictureSize } from '@vellora/records/compositions/pictures/post-pictures.ts'
import { mediaInput } from '@vellora/records/core/media-input.ts'
import { allRead, type ReadResult, unreadable } from '@vellora/records/core/parsed.ts'
import { milliseconds, roundTo2 } from '@vellora/records/core/rounding.ts'
import type { Cut, CutBox } from '@vellora/records/steps/cut-list.ts'
import { argv } from '../../../programs/argv.ts'
import { FROM_THE_START } from '../../../programs/edit-list.ts'
import { fillFrame, usualPicture } from '../../../programs/fill-frame.ts'
import type { FootageFile } from './footage-files.ts'

/** An upright clip. */
export const CUT_SIZE: PictureSize = { width: 1080, height: 1920 }
const CUT_FPS = 30
const LATE_END_SECONDS = 0.05
const BOX_SLACK = 1

/** A cut that was checked against its file. */
type CheckedCut = Cut & {
  readonly file: string
  readonly video: NonNullable<FootageFile['video']>
  readonly hasSound: boolean
  readonly boxes: readonly CutBox[]
}

/** FFmpeg's arguments that join cuts of footage into one clip, or the first problem of each cut. */
export function cutArguments(
  cuts: readonly Cut[],
  footage: readonly FootageFile[],
  output: string,
  size = CUT_SIZE,
): ReadResult<readonly string[]> {
  const checked = allRead(cuts.map((cut, index) => checkCut(cut, `Cut ${index + 1}`, footage, size)))
  if (!checked.ok) return checked

  const inputs: (readonly string[])[] = []
  const chains: string[] = []
  for (const [index, cut] of checked.value.entries()) {
    const { from, to, file } = cut
    chains.push(...pictureChains(cut, inputs.length, index, size))
    // All cuts are open at once, and every thread of a decoder keeps frames: 4K footage would fill the memory.
    inputs.push(argv`-threads 2 -ss ${from} -to ${to} ${mediaInput(file)}`)
    if (!cut.hasSound) inputs.push(argv`-f lavfi -t ${milliseconds(to - from)} -i anullsrc=r=48000:cl=stereo`)
    chains.push(
      `[${inputs.length - 1}:a]aresample=48000:${FROM_THE_START},aformat=channel_layouts=stereo[a${index}]`,
    )
  }
  const pairs = cuts.map((_, index) => `[v${index}][a${index}]`).join('')
  const graph = [...chains, `${pairs}concat=n=${cuts.length}:v=1:a=1[v][a]`].join(';')
  const value = argv`-v error -y ${inputs.flat()} -filter_complex ${graph} -map [v] -map [a]
    -c:v libx264 -preset veryfast -crf 18 -c:a aac -b:a 192k -movflags +faststart ${output}`
  return { ok: true, value }
}

/** The width of a window that is as high as a picture, and has the shape of the clip. */
export function windowWidth({ height }: PictureSize, clip: PictureSize): number {
  return (height * clip.width) / clip.height
}

function checkCut(
  cut: Cut,
  name: string,
  footage: readonly FootageFile[],
  size: PictureSize,
): ReadResult<CheckedCut> {
  const source = footage[cut.n - 1]
  if (!source?.video) {
    const count = footage.filter(({ video }) => video).length
    return unreadable(`${name} is of file ${cut.n}, and the footage has ${count} videos.`)
  }
  const { file, video, audio } = source
  if (cut.to > video.seconds + LATE_END_SECONDS) {
    return unreadable(`${name} ends at ${cut.to} s, after its file ends (${roundTo2(video.seconds)} s).`)
  }
  const boxes = cut.boxes?.length ? cut.boxes : [middleBox(video, size)]
  const outside = boxes.findIndex(
    ([left, top, width, height]) =>
      left + width > video.width + BOX_SLACK || top + height > video.height + BOX_SLACK,
  )
  if (outside >= 0) {
    return unreadable(
      `${name}, box ${outside + 1} is not inside its file's picture (${video.width}x${video.height}).`,
    )
  }
  return { ok: true, value: { ...cut, file, video, hasSound: audio !== undefined, boxes } }
}

function middleBox(video: PictureSize, size: PictureSize): CutBox {
  const width = Math.min(video.width, windowWidth(video, size))
  return [(video.width - width) / 2, 0, width, video.height]
}

/** Crops a cut's boxes, and sets them one above the other in bands of the clip. */
function pictureChains(
  { boxes, video, from, to }: CheckedCut,
  input: number,
  cut: number,
  { width, height }: PictureSize,
): readonly string[] {
  const count = boxes.length
  const band = even(height / count)
  const filters = boxes.map((box, index) =>
    boxFilter(box, video, { width, height: index < count - 1 ? band : height - band * (count - 1) }),
  )
  // Of an uneven picture, a frame may come late after the cut's start, and the last one may be held far past its end.
  const ending = `fps=${CUT_FPS}:start_time=0,trim=end=${milliseconds(to - from)},format=yuv420p[v${cut}]`
  if (count === 1) return filters.map(filter => `[${input}:v]${filter},${ending}`)

  const labels = (letter: string) => boxes.map((_, index) => `[${letter}${cut}_${index}]`).join('')
  return [
    `[${input}:v]split=${count}${labels('s')}`,
    ...filters.map((filter, index) => `[s${cut}_${index}]${filter}[b${cut}_${index}]`),
    `${labels('b')}vstack=inputs=${count},${ending}`,
  ]
}

function boxFilter(
  [left, top, width, height]: CutBox,
  video: CheckedCut['video'],
  band: PictureSize,
): string {
  const size = `${even(Math.min(width, video.width - left))}:${even(Math.min(height, video.height - top))}`
  return [
    `crop=${size}:${Math.floor(left)}:${Math.floor(top)}`,
    `${usualPicture(video)}${fillFrame(band.width, band.height)}`,
    'setsar=1',
  ].join(',')
}

function even(value: number): number {
  return Math.max(2, 2 * Math.floor(value / 2))
}
