import type { PictureSize } from '@vellora/records/compositions/pictures/post-pictures.ts'
import { clamp } from '@vellora/records/core/clamp.ts'
import { frameInput } from '@vellora/records/core/media-input.ts'
import { boxBusy, busiestWindow } from '@vellora/records/drawing/busy-box.ts'
import type { GreyPicture } from '@vellora/records/drawing/grey-pictures.ts'
import type { Cut, CutBox } from '@vellora/records/steps/cut-list.ts'
import { argv } from '../../../programs/argv.ts'
import type { FfmpegPrograms } from '../../../programs/find-ffmpeg.ts'
import { runToEnd } from '../../../programs/run-to-end.ts'
import { CUT_SIZE, windowWidth } from './cut-arguments.ts'
import type { FootageFile } from './footage-files.ts'

const LOOKING_TIMEOUT_MS = 60_000
const LOOKED_WIDTH = 192
/** A box with no more than this share of its picture's detail shows nothing. */
const EMPTY_BOX = 0.35

/** Gives each cut of footage that is wider than the clip, and whose box is missing or empty, the window where most is to be seen. */
export async function framedOnSubject(
  cuts: readonly Cut[],
  footage: readonly FootageFile[],
  ffmpeg: FfmpegPrograms,
  signal: AbortSignal,
  size = CUT_SIZE,
): Promise<readonly Cut[]> {
  const framed: Cut[] = []
  for (const cut of cuts) {
    const box = await subjectBox(cut, footage[cut.n - 1], ffmpeg, signal, size)
    framed.push(box ? { ...cut, boxes: [box] } : cut)
  }
  return framed
}

async function subjectBox(
  { from, to, boxes = [] }: Cut,
  source: FootageFile | undefined,
  { ffmpeg }: FfmpegPrograms,
  signal: AbortSignal,
  size: PictureSize,
): Promise<CutBox | undefined> {
  if (!source?.video || boxes.length > 1) return undefined
  const { file, video } = source
  const [box] = boxes
  const width = windowWidth(video, size)
  if (video.width <= width || (box && !liesInside(box, video))) return undefined

  const grey = await greyAt(ffmpeg, file, video, (from + to) / 2, signal)
  if (!grey) return undefined
  const scale = LOOKED_WIDTH / video.width
  if (box && boxBusy(grey, [box[0] * scale, box[1] * scale, box[2] * scale, box[3] * scale]) > EMPTY_BOX) {
    return undefined
  }
  const left = busiestWindow(grey, width * scale) / scale
  return [clamp(left, 0, video.width - width), 0, width, video.height]
}

function liesInside([left, top, width, height]: CutBox, video: PictureSize): boolean {
  return left >= 0 && top >= 0 && left + width <= video.width && top + height <= video.height
}

/** A small grey frame of a video, or `undefined` past its end. */
async function greyAt(
  ffmpeg: string,
  file: string,
  video: PictureSize,
  second: number,
  signal: AbortSignal,
): Promise<GreyPicture | undefined> {
  const width = LOOKED_WIDTH
  const height = Math.max(2, Math.round((video.height * width) / video.width))
  const args = argv`-v error ${frameInput(file, second)} -frames:v 1 -vf scale=${width}:${height},format=gray -f rawvideo -`
  const options = { signal, timeoutMs: LOOKING_TIMEOUT_MS }
  const { stdout } = await runToEnd("Looking where the cut's subject is", ffmpeg, args, options)
  return stdout.length < width * height
    ? undefined
    : { width, height, pixels: stdout.subarray(0, width * height) }
}
