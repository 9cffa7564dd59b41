import { writeFile } from 'node:fs/promises'
import { basename } from 'node:path'
import { mediaInput } from '@vellora/records/core/media-input.ts'
import { sentence } from '@vellora/records/core/sentence.ts'
import { mapInParallel } from '../../base/map-in-parallel.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { isFileOnDisk } from '../../files/is-file.ts'
import { discard, moveOver } from '../../files/move-and-remove.ts'
import { decodesAsPicture } from '../../programs/probe-media.ts'
import { runToEnd } from '../../programs/run-to-end.ts'
import { createLabels, LABEL_BLACK, LABEL_WHITE, LABEL_YELLOW } from './labels.ts'

const TILE = { width: 360, height: 640 }
const COLUMNS = 4
const TENTHS = 10
const NUMBER_BOX = { width: 34, height: 24 }
const SHEET_TIMEOUT_MS = 5 * 60_000

export type ContactSheet = {
  /** In the order of their shots. */
  readonly plates: readonly string[]
  readonly output: string
  readonly ffmpeg: string
  readonly signal: AbortSignal
}

/** Shows plates side by side on one JPEG, each with its number and a grid of tenths, for an AI to look at. */
export async function makeContactSheet({ plates, output, ffmpeg, signal }: ContactSheet): Promise<void> {
  if (plates.length === 0) throw new PermanentStepFailure('There are no plates to make a contact sheet of.')
  await mapInParallel(plates, (plate, place) => checkPicture(ffmpeg, plate, place + 1, signal))
  const labels = `${output}.labels.pam`
  const partial = `${output}.partial.jpg`
  const { width, height } = sheetSize(plates.length)
  const page = `color=c=white:s=${width}x${height}:d=1`
  try {
    await writeFile(labels, sheetLabels(plates.length))
    const inputs = [...plates, labels].flatMap(mediaInput)
    const args = ['-y', '-v', 'error', '-f', 'lavfi', '-i', page, ...inputs]
    const picture = ['-map', '[sheet]', '-frames:v', '1', '-q:v', '2', '-pix_fmt', 'yuvj444p', partial]
    await runToEnd(
      'Making the contact sheet of the plates',
      ffmpeg,
      [...args, '-filter_complex', sheetGraph(plates.length), ...picture],
      { signal, timeoutMs: SHEET_TIMEOUT_MS },
    )
    await moveOver(partial, output)
  } finally {
    await discard(labels, partial)
  }
}

async function checkPicture(ffmpeg: string, plate: string, shot: number, signal: AbortSignal): Promise<void> {
  const named = sentence("Shot {shot}'s plate {file}", { shot, file: basename(plate) })
  if (!(await isFileOnDisk(plate)))
    throw new PermanentStepFailure(sentence('{named} is not in the plates folder.', { named }))
  if (await decodesAsPicture(ffmpeg, plate, { signal })) return
  throw new PermanentStepFailure(sentence('{named} could not be read as a picture.', { named }))
}

function sheetSize(count: number) {
  return { width: COLUMNS * TILE.width, height: Math.ceil(count / COLUMNS) * TILE.height }
}

function cornerOf(place: number) {
  return { left: (place % COLUMNS) * TILE.width, top: Math.floor(place / COLUMNS) * TILE.height }
}

function sheetLabels(count: number): Uint8Array {
  const { width, height } = sheetSize(count)
  const labels = createLabels(width, height)
  for (let place = 0; place < count; place += 1) {
    const { left, top } = cornerOf(place)
    for (let tenth = 1; tenth < TENTHS; tenth += 1) {
      const [across, down] = [(TILE.width / TENTHS) * tenth, (TILE.height / TENTHS) * tenth]
      labels.text(`.${tenth}`, left + 2, top + down + 1, LABEL_YELLOW)
      labels.text(`.${tenth}`, left + across + 2, top + TILE.height - 12, LABEL_YELLOW)
    }
    labels.rectangle(left, top, NUMBER_BOX.width, NUMBER_BOX.height, LABEL_BLACK)
    labels.glyphs(String(place + 1), left + 8, top + 7, LABEL_WHITE)
  }
  return labels.toPam()
}

/** Input 0 is the white page, then come the plates, and the labels last. */
function sheetGraph(count: number): string {
  const places = Array.from({ length: count }, (_, place) => place)
  const grid = `drawgrid=width=${TILE.width / TENTHS}:height=${TILE.height / TENTHS}:thickness=1:color=white`
  return [
    ...places.map(place => `[${place + 1}:v]scale=${TILE.width}:${TILE.height},${grid}[t${place}]`),
    ...places.map(place => {
      const { left, top } = cornerOf(place)
      const before = place === 0 ? '0:v' : `o${place - 1}`
      return `[${before}][t${place}]overlay=${left}:${top}:format=rgb[o${place}]`
    }),
    `[o${count - 1}][${count + 1}:v]overlay=0:0:format=rgb[sheet]`,
  ].join(';')
}
