import { writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { mediaInput } from '@vellora/records/core/media-input.ts'
import { discard } from '../../files/move-and-remove.ts'
import { argv } from '../../programs/argv.ts'
import { runToEnd } from '../../programs/run-to-end.ts'

export const SHEET_TIMEOUT_MS = 5 * 60_000

export type LabelledSheet = {
  /** What a failure calls the work. */
  readonly what: string
  /** The arguments of each FFmpeg input. */
  readonly inputs: readonly (readonly string[])[]
  /** Filter chains that lay the inputs out as "[tiles]". */
  readonly chains: readonly string[]
  /** A label picture of the sheet's size. */
  readonly labels: Uint8Array
  readonly output: string
}

/** Lays pictures out on one JPEG, under their labels. */
export async function makeLabelledSheet(
  ffmpeg: string,
  sheet: LabelledSheet,
  signal: AbortSignal,
): Promise<void> {
  const { what, inputs, chains, output } = sheet
  const labels = join(dirname(output), 'labels.pam')
  const graph = [...chains, `[tiles][${inputs.length}:v]overlay=0:0:format=rgb[sheet]`].join(';')
  const args = argv`-y -v error ${inputs.flat()} ${mediaInput(labels)} -filter_complex ${graph} -map [sheet]
    -frames:v 1 -q:v 2 -pix_fmt yuvj444p ${output}`
  try {
    await writeFile(labels, sheet.labels)
    await runToEnd(what, ffmpeg, args, { signal, timeoutMs: SHEET_TIMEOUT_MS })
  } finally {
    await discard(labels)
  }
}

/** "shots_01.jpg" for the place 0. */
export function numberedJpeg(stem: string, place: number): string {
  return `${stem}_${String(place + 1).padStart(2, '0')}.jpg`
}
