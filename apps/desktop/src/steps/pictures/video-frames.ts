/*
 * Takes videos apart into numbered pictures, puts such pictures back together, and counts them, by
 * running ffprobe and FFmpeg. Taking apart and putting together share one name pattern, so a
 * folder filled by the one can be read by the other. The rate travels between them as a fraction
 * in text. A clip whose rate or count cannot be read fails for good.
 */
import { mkdir, readdir } from 'node:fs/promises'
import { join } from 'node:path'
import { mediaInput } from '@vellora/records/core/media-input.ts'
import {
  fieldsOf,
  isWholeBetween,
  matchesPattern,
  parsedJson,
  recordsIn,
} from '@vellora/records/core/parsed.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { argv } from '../../programs/argv.ts'
import { frameRate } from '../../programs/probe-media.ts'
import type { ProgramRunOptions } from '../../programs/run-program.ts'
import { runToEnd } from '../../programs/run-to-end.ts'

/**
 * Eight digits with leading zeros, so picture 12 is 00000012.png and sorting by name keeps the
 * playing order.
 */
export const FRAME_PATTERN = '%08d.png'
export const MP4_VIDEO_ARGS: readonly string[] =
  '-c:v libx264 -preset veryfast -crf 18 -pix_fmt yuv420p -movflags +faststart'.split(' ')

const FRAME_ENDING = '.png'
/**
 * Neither side may start with 0, which turns down "0/0" and rules out a division by zero later.
 */
const FRACTION = /^[1-9]\d*\/[1-9]\d*$/
const FIRST_VIDEO = ['-select_streams', 'v:0']

/** A clip's rate as ffprobe writes it, "30000/1001": FFmpeg is given the same text, so nothing is rounded. */
export async function frameRateOf(
  ffprobe: string,
  file: string,
  options: ProgramRunOptions,
): Promise<string> {
  const entries = ['-show_entries', 'stream=avg_frame_rate,r_frame_rate']
  const args = argv`-v error ${FIRST_VIDEO} ${entries} -of json ${mediaInput(file)}`
  const { stdout } = await runToEnd('Reading how fast the clip plays', ffprobe, args, options)
  const [stream] = recordsIn(fieldsOf(parsedJson(stdout.toString())).streams)
  // The average rate comes first. If it is "0/0" and the other is "25/1", the result is "25/1".
  const rate = [stream?.avg_frame_rate, stream?.r_frame_rate].find(text => matchesPattern(FRACTION, text))
  if (rate !== undefined) return rate
  throw new PermanentStepFailure(
    'Vellora could not tell how fast the clip plays, so it cannot work on it. It may have no picture, or not be a video it can read.',
  )
}

export async function countVideoFrames(
  ffprobe: string,
  file: string,
  options: ProgramRunOptions,
): Promise<number> {
  const entries = ['-show_entries', 'stream=nb_read_frames']
  // `-count_frames` has ffprobe decode the whole stream, which is slower than reading a header but
  // counts what is really there.
  const args = argv`-v error -count_frames ${FIRST_VIDEO} ${entries} -of csv=p=0 ${mediaInput(file)}`
  const { stdout } = await runToEnd("Counting the clip's pictures", ffprobe, args, options)
  // A stream with side data, as a phone's turned video has, gets a comma after its count.
  const count = Number(stdout.toString().trim().replace(/,$/, ''))
  // Empty output turns into 0 and other text into NaN, so the lower bound of 1 sends both to the
  // error below.
  if (isWholeBetween(count, 1)) return count
  throw new PermanentStepFailure(
    'Vellora could not count the pictures of the clip, so it cannot work on it. It may have no picture, or not be a video it can read.',
  )
}

export async function extractFrames(
  ffmpeg: string,
  input: string,
  folder: string,
  rate: string,
  options: ProgramRunOptions,
): Promise<void> {
  await mkdir(folder, { recursive: true })
  // The `fps` filter repeats or drops pictures until they are evenly spaced. Numbered files carry
  // no times, so one rate must fit them all.
  const args = ['-y', '-v', 'error', ...mediaInput(input), '-an', '-vf', `fps=${rate}`, patternIn(folder)]
  await runToEnd('Taking the clip apart into pictures', ffmpeg, args, options)
}

export async function countFrames(folder: string): Promise<number> {
  return (await readdir(folder)).filter(name => name.endsWith(FRAME_ENDING)).length
}

/** `sound` is a file whose first sound stream goes with the pictures. */
export async function encodeFrames(
  ffmpeg: string,
  { folder, rate, output, sound }: { folder: string; rate: string; output: string; sound?: string },
  options: ProgramRunOptions,
): Promise<void> {
  // `-framerate` belongs to the input and has to stand before `-i`; otherwise FFmpeg reads the
  // pictures at its default rate.
  const pictures = ['-y', '-v', 'error', '-f', 'image2', '-framerate', rate, '-i', patternIn(folder)]
  // The "?" in `1:a:0?` lets a file without sound pass instead of failing the run.
  const streams = sound
    ? [...mediaInput(sound), '-map', '0:v:0', '-map', '1:a:0?', '-c:a', 'aac', '-b:a', '192k']
    : ['-map', '0:v:0', '-an']
  // Sound may last longer than the pictures, so the output is held to their length.
  const length = sound ? ['-t', lengthText(await countFrames(folder), rate)] : []
  const args = [...pictures, ...streams, ...length, ...MP4_VIDEO_ARGS, output]
  await runToEnd('Putting the pictures back together as a video', ffmpeg, args, options)
}

/** Rounded up to the microsecond, so that the last picture is not cut off. */
function lengthText(pictures: number, rate: string): string {
  // `toFixed(3)` drops floating-point noise that `ceil` would turn into a whole extra microsecond.
  // Ten pictures at 30000/1001 last 333666.667, which becomes "0.333667".
  const microseconds = Number(((pictures * 1e6) / frameRate(rate)).toFixed(3))
  return (Math.ceil(microseconds) / 1e6).toFixed(6)
}

/** FFmpeg would read a "%" in the folder's own name as part of the pattern. */
function patternIn(folder: string): string {
  // A folder "100%d" is written "100%%d", which FFmpeg reads as the plain name.
  return join(folder.replaceAll('%', '%%'), FRAME_PATTERN)
}
