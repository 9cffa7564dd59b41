/*
 * Lays out chosen frames of a finished video as labelled JPEG sheets. Every sheet is first planned
 * in memory as FFmpeg inputs, filter chains and a picture of labels, and only then is the folder
 * emptied and each plan run in turn. Sheets of shots, cuts and close-ups seek to each tile's own
 * moment, while the strip reads the video once and keeps a frame a second. Both kinds of plan end
 * in a stream named `[tiles]` and draw their labels on the same grid as the tiles.
 */
import { join } from 'node:path'
import type { LookFrames, LookTile } from '@vellora/records/checks/look/look-frames.ts'
import type { LookSheets } from '@vellora/records/checks/look/look-settings.ts'
import { frameInput, mediaInput } from '@vellora/records/core/media-input.ts'
import { milliseconds } from '@vellora/records/core/rounding.ts'
import { emptyFolder } from '../../files/work-folders.ts'
import { argv } from '../../programs/argv.ts'
import { createLabels, glyphsWidth, LABEL_BLACK, LABEL_WHITE, LABEL_YELLOW } from '../pictures/labels.ts'
import {
  gridRows,
  gridSize,
  LABEL_PADDING,
  labelHeight,
  type TileGrid,
  tileCorner,
  tileFilter,
  tileNumbers,
} from '../pictures/numbered-tiles.ts'
import { type LabelledSheet, makeLabelledSheet, numberedJpeg } from './labelled-sheet.ts'

const SHOT_LABEL_SCALE = 4
const SECOND_LABEL_SCALE = 3
/**
 * Full width and half the height, starting halfway down: a frame of 1080x1920 leaves 1080x960,
 * from y = 960.
 */
const LOWER_HALF = 'crop=iw:ih/2:0:ih/2'

export type LookSheetsJob = {
  readonly video: string
  readonly frames: LookFrames
  readonly rules: LookSheets
  readonly folder: string
  readonly ffmpeg: string
  readonly signal: AbortSignal
}

/** Sheets of one kind, a group of tiles on each. */
type Series = Omit<TileGrid, 'count'> & {
  readonly stem: string
  readonly of: string
  /**
   * `undefined` when the video has no frames of this kind; `sheetsOf` then plans no sheet for it.
   */
  readonly groups: readonly (readonly LookTile[])[] | undefined
  readonly crop?: string
}

/** Makes the sheets of frames by which an AI judges a finished video. Resolves to their files. */
export async function makeLookSheets(job: LookSheetsJob): Promise<readonly string[]> {
  const { frames, rules, folder, ffmpeg, signal } = job
  const { tile, closeUp } = rules
  const series: Series[] = [
    { stem: 'shots', of: "the finished video's shots", groups: frames.sheets, tile, columns: 3 },
    { stem: 'cuts', of: 'the frames at the cuts', groups: frames.cuts, tile, columns: 3 },
  ]
  // The rules decide on close-ups: without a tile size for them no sheet of figures is planned,
  // whatever `frames.closeUps` holds.
  if (closeUp) {
    const of = 'the close-ups of the figures'
    series.push({ stem: 'figures', of, groups: frames.closeUps, tile: closeUp, columns: 1, crop: LOWER_HALF })
  }
  const sheets = [...series.flatMap(each => sheetsOf(each, job)), stripSheet(job)]

  // Must come before the first sheet is made. An earlier run with more sheets would otherwise
  // leave its last ones lying beside the new ones.
  await emptyFolder(folder)
  for (const sheet of sheets) await makeLabelledSheet(ffmpeg, sheet, signal)
  return sheets.map(({ output }) => output)
}

function sheetsOf(series: Series, { video, folder }: LookSheetsJob): readonly LabelledSheet[] {
  const { stem, of, groups = [], tile, columns, crop } = series
  return groups.map((tiles, place) => {
    const grid = { tile, columns, count: tiles.length }
    // The timestamps restart at zero so that frames from different moments meet in the stacks. The
    // crop comes before the scale, so that the cropped part fills the whole tile.
    const fitted = [
      'setpts=PTS-STARTPTS',
      ...(crop ? [crop] : []),
      `scale=${tile.width}:${tile.height}`,
    ].join(',')
    const names = tiles.map((_, index) => `[t${index}]`)
    // Six tiles in three columns make two rows of three. FFmpeg's `vstack` takes only rows of one
    // width, so a sheet with several rows relies on its group filling the last one.
    const rows = Array.from({ length: gridRows(grid) }, (_, row) =>
      names.slice(row * columns, (row + 1) * columns),
    )
    // Input, stream name and label are matched by place alone: tile 2 reads input 2, becomes
    // `[t2]` and is labelled in the third place. All of them must keep the order of `tiles`.
    return {
      what: `Making sheet ${place + 1} of ${of}`,
      // An input for each tile: seeking decodes a few frames, where one input would decode the whole video.
      inputs: tiles.map(({ at }) => frameInput(video, milliseconds(at))),
      chains: [
        ...names.map((name, index) => `[${index}:v]${fitted}${name}`),
        ...rows.map((row, index) => `${stacked('hstack', row)}[r${index}]`),
        `${stacked(
          'vstack',
          rows.map((_, index) => `[r${index}]`),
        )}[tiles]`,
      ],
      labels: shotLabels(grid, tiles),
      output: join(folder, numberedJpeg(stem, place)),
    }
  })
}

function stripSheet({ video, frames: { strip }, rules, folder }: LookSheetsJob): LabelledSheet {
  const { strip: tile, stripColumns } = rules
  const count = strip.length
  // With four columns set, seven frames make two rows of four with one place empty, but a single
  // frame makes a grid of one column instead of trailing three blanks.
  const grid = { tile, count, columns: Math.min(stripColumns, count) }
  // Rounding up takes the frame at each whole second after the seek, and gives a video under a second its one frame.
  const everySecond = 'fps=1:round=up'
  const tiled = tileFilter(grid)
  // Of `strip` only the first time and the count are used. The later frames come from the `fps`
  // filter, a second apart, and not from the times listed.
  return {
    what: 'Making the sheet of the finished video, a frame a second',
    inputs: [argv`-ss ${milliseconds(strip[0] ?? 0)} ${mediaInput(video)}`],
    chains: [`[0:v]setpts=PTS-STARTPTS,${everySecond},scale=${tile.width}:${tile.height},${tiled}[tiles]`],
    labels: tileNumbers(grid, SECOND_LABEL_SCALE, 0),
    output: join(folder, 'every_second.jpg'),
  }
}

/** FFmpeg's stacks refuse a single input. */
function stacked(filter: 'hstack' | 'vstack', streams: readonly string[]): string {
  // Rows `[r0]` and `[r1]` give `[r0][r1]vstack=inputs=2`. A single row gives `[r0]null`, a filter
  // that passes the picture on unchanged, so the caller can name the result in either case.
  return `${streams.join('')}${streams.length === 1 ? 'null' : `${filter}=inputs=${streams.length}`}`
}

/** Each tile's shot number in white, and its time in yellow. */
function shotLabels(grid: TileGrid, tiles: readonly LookTile[]): Uint8Array {
  const { width, height } = gridSize(grid)
  const labels = createLabels(width, height)
  for (const [place, { shot, at }] of tiles.entries()) {
    const { x, y } = tileCorner(grid, place)
    const [number, time] = [String(shot), at.toFixed(1)]
    // From the left the label holds a padding, the number, two paddings, the time and a last
    // padding. The 3 counts the paddings around the number, and `across` adds the last one to size
    // the black box behind both texts.
    const timeLeft = 3 * LABEL_PADDING + glyphsWidth(number.length, SHOT_LABEL_SCALE)
    const across = timeLeft + glyphsWidth(time.length, SHOT_LABEL_SCALE) + LABEL_PADDING
    labels.rectangle(x, y, across, labelHeight(SHOT_LABEL_SCALE), LABEL_BLACK)
    labels.glyphs(number, x + LABEL_PADDING, y + LABEL_PADDING, LABEL_WHITE, SHOT_LABEL_SCALE)
    labels.glyphs(time, x + timeLeft, y + LABEL_PADDING, LABEL_YELLOW, SHOT_LABEL_SCALE)
  }
  return labels.toPam()
}
