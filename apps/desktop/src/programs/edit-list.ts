import { mediaInput } from '@vellora/records/core/media-input.ts'
import { discard, moveOver } from '../files/move-and-remove.ts'
import { argv } from './argv.ts'
import { isRefusal } from './program-failures.ts'
import type { ProgramRunOptions } from './run-program.ts'
import { runToEnd } from './run-to-end.ts'

/** For an MP4 without an edit list. The sound's lead-in, which the list would skip, is left out as well. */
const NO_EDIT_LIST = argv`-bsf:a ${"noise=amount=0:drop='lt(pts,0)'"} -use_editlist 0 -movflags +faststart+negative_cts_offsets`

/**
 * For FFmpeg's "aresample": silence comes before a sound that begins later than its picture. Without an edit list nothing
 * else would say so.
 */
export const FROM_THE_START = 'async=1:first_pts=0'

/**
 * Instagram and YouTube ask for videos without an edit list. It is the last thing done to a file: what is decoded and
 * encoded again gets a new lead-in.
 */
export async function leaveOutEditList(
  ffmpeg: string,
  video: string,
  options: ProgramRunOptions,
): Promise<void> {
  const plain = `${video}.plain.mp4`
  const args = argv`-y -loglevel error ${mediaInput(video)} -map 0:v -map 0:a? -c copy ${NO_EDIT_LIST} ${plain}`
  try {
    await runToEnd('Finishing the video', ffmpeg, args, options)
    await moveOver(plain, video)
  } catch (error) {
    await discard(plain)
    // An FFmpeg before version 5 can't. Platforms have taken its files so far.
    if (!isRefusal(error, options.signal)) throw error
  }
}
