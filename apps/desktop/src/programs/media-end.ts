import { mediaInput } from '@vellora/records/core/media-input.ts'
import { fieldsOf, isRecord } from '@vellora/records/core/parsed.ts'
import { milliseconds } from '@vellora/records/core/rounding.ts'
import { argv } from './argv.ts'
import { runToEnd } from './run-to-end.ts'

export type MediaEnd = { readonly endsAt: number; readonly length: number }

/** Sound and picture seldom end together, nor where their file says. */
const MOST_MISSING_SECONDS = 1

const TIMEOUT_MS = 5 * 60_000

/** FFmpeg goes to the last whole picture before a time that no file reaches. */
const LAST_PART = argv`-read_intervals 9999999%`

/** Where a file ends that was not copied whole, beside the length it was written with; `undefined` for a whole one. */
export async function endsEarly(
  ffprobe: string,
  file: string,
  signal: AbortSignal,
): Promise<MediaEnd | undefined> {
  const isEarly = ({ endsAt, length }: MediaEnd) => endsAt < length - MOST_MISSING_SECONDS
  const last = await readEnd(ffprobe, file, signal, LAST_PART)
  if (!isEarly(last)) return undefined
  const all = await readEnd(ffprobe, file, signal)
  return isEarly(all) ? all : undefined
}

/** When a file's last picture or sound ends, whatever the file says. */
export async function lastMoment(ffprobe: string, file: string, signal: AbortSignal): Promise<number> {
  return milliseconds((await readEnd(ffprobe, file, signal, LAST_PART)).endsAt)
}

async function readEnd(
  ffprobe: string,
  file: string,
  signal: AbortSignal,
  part: readonly string[] = [],
): Promise<MediaEnd> {
  const shown = 'packet=pts_time,dts_time,duration_time:format=duration'
  const args = argv`-v error ${part} -show_entries ${shown} -of json ${mediaInput(file)}`
  const { stdout } = await runToEnd("FFmpeg's ffprobe", ffprobe, args, { signal, timeoutMs: TIMEOUT_MS })
  const { packets, format } = fieldsOf(JSON.parse(stdout.toString('utf8')))
  const ends = (Array.isArray(packets) ? packets.filter(isRecord) : []).map(
    ({ pts_time: shown, dts_time: decoded, duration_time: lasts }) =>
      secondsOf(shown ?? decoded) + secondsOf(lasts),
  )
  // A file's length is counted from 0, also where its picture and sound begin later.
  const length = secondsOf(fieldsOf(format).duration)
  return { endsAt: ends.reduce((latest, end) => Math.max(latest, end), 0), length }
}

function secondsOf(value: unknown): number {
  return Number(value ?? 0) || 0
}
