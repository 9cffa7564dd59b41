import { mediaInput } from '@vellora/records/core/media-input.ts'
import { milliseconds } from '@vellora/records/core/rounding.ts'
import { argv } from '../../../programs/argv.ts'
import { probeMedia } from '../../../programs/probe-media.ts'
import type { ProgramRunOptions } from '../../../programs/run-program.ts'
import { runToEnd } from '../../../programs/run-to-end.ts'

const TAIL_SECONDS = 1
/** The last frames before a cut are incomplete, or lack the ones they refer to. */
const BROKEN_SECONDS = 0.25

/** How long a video's picture lasts. A file that was cut off still states its whole length. */
export async function playableSeconds(
  ffprobe: string,
  file: string,
  options: ProgramRunOptions,
): Promise<number> {
  const stated = (await probeMedia(ffprobe, file, options)).video?.seconds
  if (!stated) return 0

  async function endOfFrames(from: number): Promise<number> {
    const seek = from > 0 ? argv`-read_intervals ${from}%` : []
    const args = argv`-v quiet ${seek} -select_streams v:0 -show_entries packet=pts_time,dts_time,duration_time -of csv=p=0 ${mediaInput(file)}`
    const { stdout } = await runToEnd("FFmpeg's ffprobe", ffprobe, args, options)
    return String(stdout)
      .split('\n')
      .map(line => line.split(',').map(Number))
      .reduce((end, [shown, decoded, lasts]) => Math.max(end, (shown || decoded || 0) + (lasts || 0)), 0)
  }

  // Only a file whose end is missing is read through.
  const tail = Math.max(stated - TAIL_SECONDS, 0)
  if ((await endOfFrames(tail)) > Math.max(tail, stated / 2)) return stated
  return milliseconds(Math.max(0, (await endOfFrames(0)) - BROKEN_SECONDS))
}
