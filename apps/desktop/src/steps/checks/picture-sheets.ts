/*
 * Turns a Post's pictures, or moments of a Story's video, into small JPEG files for an AI, each
 * paired with words that say what it shows. Both exported functions call emptyFolder first, then
 * run ffmpeg for one image at a time and return the results in the order they were made. When
 * there are several pictures, a numbered grid of all of them comes first in the list, drawn by a
 * chain of ffmpeg filters. Widths are fixed here, and heights follow from the ratio's entry in
 * PICTURE_SIZES.
 */
import { join } from 'node:path'
import {
  PICTURE_SIZES,
  type PictureRatio,
  type PictureSize,
} from '@vellora/records/compositions/pictures/post-pictures.ts'
import { frameInput } from '@vellora/records/core/media-input.ts'
import { toDecimals } from '@vellora/records/core/rounding.ts'
import { emptyFolder } from '../../files/work-folders.ts'
import { argv } from '../../programs/argv.ts'
import { runToEnd } from '../../programs/run-to-end.ts'
import { TO_JPEG_COLOURS } from '../../programs/video-colours.ts'
import { gridSize, tileCorner, tileNumbers } from '../pictures/numbered-tiles.ts'
import { type LabelledSheet, makeLabelledSheet, numberedJpeg, SHEET_TIMEOUT_MS } from './labelled-sheet.ts'

const TILE_WIDTH = 360
const PICTURE_WIDTH = 720
const MOST_COLUMNS = 5
const LABEL_SCALE = 4
/** As shares of the video's length. */
const VIDEO_FRAME_MOMENTS = [0.2, 0.45, 0.7]

/** A picture for the AI, with the words that tell it what it sees. */
export type ShownSheet = { readonly path: string; readonly shows: string }

type SheetPlace = { readonly folder: string; readonly ffmpeg: string; readonly signal: AbortSignal }

/** Makes smaller copies of a Post's pictures; several are first shown side by side, in their order. */
export async function makePictureSheets(
  job: SheetPlace & { readonly pictures: readonly string[]; readonly ratio: PictureRatio },
): Promise<readonly ShownSheet[]> {
  const { pictures, ratio, folder, ffmpeg, signal } = job
  const count = pictures.length
  const sheets: ShownSheet[] = []
  await emptyFolder(folder)
  // A single picture has no order to show, so the grid is made from two pictures up. With no
  // pictures at all the result is an empty list.
  if (count > 1) {
    const path = join(folder, 'order.jpg')
    await makeLabelledSheet(ffmpeg, orderSheet(pictures, ratio, path), signal)
    const shows = `all ${count} pictures side by side, each numbered in its corner, in the order of the Post: left to right, then top to bottom`
    sheets.push({ path, shows })
  }
  for (const [place, picture] of pictures.entries()) {
    const path = join(folder, numberedJpeg('picture', place))
    const making = `Making picture ${place + 1} smaller for the agent`
    await writeSmaller(job, making, frameInput(picture), ratio, path)
    sheets.push({ path, shows: count === 1 ? 'the picture' : `picture ${place + 1} of ${count}` })
  }
  return sheets
}

/** Takes three frames of a Story's video. */
export async function makeVideoFrames(
  job: SheetPlace & { readonly video: string; readonly seconds: number },
): Promise<readonly ShownSheet[]> {
  const { video, seconds, folder } = job
  const frames: ShownSheet[] = []
  await emptyFolder(folder)
  for (const [place, share] of VIDEO_FRAME_MOMENTS.entries()) {
    // The rounded time goes both to ffmpeg and into the words, so the two agree. A video of 10 s
    // gives frames at 2, 4.5 and 7 s.
    const at = toDecimals(seconds * share, 1)
    const path = join(folder, numberedJpeg('frame', place))
    await writeSmaller(job, `Taking a frame of the video at ${at} s`, frameInput(video, at), '9:16', path)
    frames.push({ path, shows: `a frame of the video ${at} s in, of ${toDecimals(seconds, 1)} s` })
  }
  return frames
}

function orderSheet(pictures: readonly string[], ratio: PictureRatio, output: string): LabelledSheet {
  const count = pictures.length
  const tile = sizeAt(TILE_WIDTH, ratio)
  // The inner division counts the rows, and the outer one spreads the pictures evenly over them.
  // Six pictures need ceil(6 / 5) = 2 rows and so ceil(6 / 2) = 3 columns, which avoids a row of
  // five above a row of one.
  const grid = { tile, count, columns: Math.ceil(count / Math.ceil(count / MOST_COLUMNS)) }
  const { width, height } = gridSize(grid)
  return {
    what: 'Making the sheet of the pictures in order',
    inputs: [
      argv`-f lavfi -i color=c=white:s=${width}x${height}:d=1`,
      ...pictures.map(picture => frameInput(picture)),
    ],
    chains: pictures.flatMap((_, place) => {
      const { x, y } = tileCorner(grid, place)
      // Each overlay draws on the result of the one before it. The white canvas is input 0, so the
      // picture at `place` is input `place + 1`. With three pictures the results run from 0:v to
      // o0, o1 and then tiles; the last is named tiles whatever the count.
      const under = place === 0 ? '0:v' : `o${place - 1}`
      const result = place === count - 1 ? 'tiles' : `o${place}`
      return [
        `[${place + 1}:v]scale=${tile.width}:${tile.height}[t${place}]`,
        `[${under}][t${place}]overlay=${x}:${y}:format=rgb[${result}]`,
      ]
    }),
    labels: tileNumbers(grid, LABEL_SCALE),
    output,
  }
}

async function writeSmaller(
  { ffmpeg, signal }: SheetPlace,
  what: string,
  input: readonly string[],
  ratio: PictureRatio,
  output: string,
): Promise<void> {
  const { width, height } = sizeAt(PICTURE_WIDTH, ratio)
  // `setsar=1` marks the pixels as square, so that the scaled size is also the shape it is shown
  // in. `-frames:v 1` stops after one image, which is what makes a video input give a single
  // still.
  const args = argv`-y -v error ${input} -vf scale=${width}:${height},setsar=1,${TO_JPEG_COLOURS}
    -frames:v 1 -q:v 3 ${output}`
  await runToEnd(what, ffmpeg, args, { signal, timeoutMs: SHEET_TIMEOUT_MS })
}

function sizeAt(width: number, ratio: PictureRatio): PictureSize {
  const full = PICTURE_SIZES[ratio]
  // The height is rounded to a whole pixel. A full size of 1080 by 1350, for instance, would give
  // 450 at a width of 360.
  return { width, height: Math.round((width * full.height) / full.width) }
}
