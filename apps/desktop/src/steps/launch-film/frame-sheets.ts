import { readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { mediaInput } from '@vellora/records/core/media-input.ts'
import type { FrameLevels } from '@vellora/records/launch-film/self-check/self-check.ts'
import { discard, remove } from '../../files/move-and-remove.ts'
import { argv } from '../../programs/argv.ts'
import type { FfmpegPrograms } from '../../programs/find-ffmpeg.ts'
import { runToEnd } from '../../programs/run-to-end.ts'
import { createLabels, glyphsWidth, LABEL_BLACK, LABEL_WHITE } from '../pictures/labels.ts'
import { gridSize, type TileGrid, tileCorner, tileFilter } from '../pictures/numbered-tiles.ts'
import type { SnapshotFrame } from './film-page-probe.ts'

const TILE = { width: 480, height: 270 }
const COLUMNS = 4
const ROWS = 3
const LABEL_SCALE = 4
const PADDING = 5
const LABEL_HEIGHT = 30
const FFMPEG_TIMEOUT_MS = 2 * 60_000

/** The frames lie in the folder as 1.jpg, 2.jpg and so on. */
type SavedFrames = {
  readonly ffmpeg: FfmpegPrograms
  readonly folder: string
  readonly frames: readonly SnapshotFrame[]
  readonly signal: AbortSignal
}

export async function brightness(saved: SavedFrames): Promise<readonly FrameLevels[]> {
  if (saved.frames.length === 0) return []
  await runOnFrames(
    saved,
    "Measuring the frames of the film's page",
    1,
    argv`-vf signalstats,metadata=print:file=levels.txt -f null -`,
  )
  const file = join(saved.folder, 'levels.txt')
  const [, ...records] = (await readFile(file, 'utf8')).split(/^frame:/m)
  await remove(file)
  return saved.frames.slice(0, records.length).map(({ seconds }, place) => {
    const level = (name: string) =>
      Number(new RegExp(`^lavfi\\.signalstats\\.${name}=([\\d.]+)`, 'm').exec(records[place] ?? '')?.[1] ?? 0)
    return { seconds, min: level('YMIN'), max: level('YMAX'), average: level('YAVG') }
  })
}

/** Lays the frames out twelve to a sheet, each with its second in the corner, and resolves to the sheets' paths. */
export async function makeFrameSheets(saved: SavedFrames): Promise<readonly string[]> {
  const { folder, frames } = saved
  const labels = join(folder, 'labels.pam')
  const sheets: string[] = []
  try {
    for (let first = 0; first < frames.length; first += COLUMNS * ROWS) {
      const group = frames.slice(first, first + COLUMNS * ROWS)
      const grid = { tile: TILE, columns: COLUMNS, count: group.length }
      const name = `sheet-${sheets.length + 1}.jpg`
      const graph = `[0:v]scale=${TILE.width}:${TILE.height},${tileFilter(grid)}[frames];[frames][1:v]overlay=0:0:format=auto[sheet]`
      await writeFile(labels, secondsLabels(grid, group))
      await runOnFrames(
        saved,
        "Making the sheet of frames of the film's page",
        first + 1,
        argv`${mediaInput('labels.pam')} -filter_complex ${graph} -map [sheet] -frames:v 1 -q:v 3 -pix_fmt yuvj444p ${name}`,
      )
      sheets.push(join(folder, name))
    }
    return sheets
  } finally {
    await discard(labels)
  }
}

/** Runs inside the folder, since a per cent sign in its path would break the pattern. */
function runOnFrames(saved: SavedFrames, what: string, first: number, args: readonly string[]) {
  const { ffmpeg, folder: cwd, signal } = saved
  const all = argv`-y -v error -framerate 1 -f image2 -start_number ${first} -i %d.jpg ${args}`
  return runToEnd(what, ffmpeg.ffmpeg, all, { cwd, signal, timeoutMs: FFMPEG_TIMEOUT_MS })
}

function secondsLabels(grid: TileGrid, frames: readonly SnapshotFrame[]): Uint8Array {
  const { width, height } = gridSize(grid)
  const labels = createLabels(width, height)
  for (const [place, { seconds }] of frames.entries()) {
    const text = seconds.toFixed(1)
    const { x, y } = tileCorner(grid, place)
    labels.rectangle(x, y, 2 * PADDING + glyphsWidth(text.length, LABEL_SCALE), LABEL_HEIGHT, LABEL_BLACK)
    labels.glyphs(text, x + PADDING, y + PADDING, LABEL_WHITE, LABEL_SCALE)
  }
  return labels.toPam()
}
