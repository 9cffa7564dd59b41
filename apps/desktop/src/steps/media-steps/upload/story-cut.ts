import { mkdir, stat } from 'node:fs/promises'
import { dirname } from 'node:path'
import { BYTES_IN_A_MEGABYTE, megabytesUp } from '@vellora/records/core/file-size.ts'
import { mediaInput } from '@vellora/records/core/media-input.ts'
import { isPositive } from '@vellora/records/core/parsed.ts'
import { sentence } from '@vellora/records/core/sentence.ts'
import { UPLOAD_MAX_BYTES } from '@vellora/records/library/upload.ts'
import { STORY_CUT_END_SECONDS, storyNeedsCut } from '@vellora/records/posts/also-story.ts'
import { messageOf } from '../../../base/error-message.ts'
import { WordedError } from '../../../base/worded-error.ts'
import { argv } from '../../../programs/argv.ts'
import type { FfmpegPrograms } from '../../../programs/find-ffmpeg.ts'
import { probeMedia } from '../../../programs/probe-media.ts'
import { runToEnd } from '../../../programs/run-to-end.ts'

const CUT_TIMEOUT_MS = 5 * 60_000
/** The cut is the same bytes on every try, so that an upload goes on where it broke off. */
const AS_IT_IS = argv`-c copy -fflags +bitexact -movflags +faststart+negative_cts_offsets`

/** Returns what measures a video's length in seconds; null when ffprobe cannot tell. */
export function lengthByFfprobe({ ffprobe }: FfmpegPrograms) {
  return async (video: string, signal: AbortSignal): Promise<number | null> => {
    const probed = probeMedia(ffprobe, video, { signal })
    const facts = await probed.catch(() => undefined)
    signal.throwIfAborted()
    const seconds = facts?.video?.seconds
    return isPositive(seconds) ? seconds : null
  }
}

/** Nobody sees that sound and picture are apart by less. */
const LEAST_SHIFT_SECONDS = 0.03

export type StoryCut = {
  readonly ffmpeg: FfmpegPrograms
  readonly video: string
  readonly lengthSeconds: number | null
  readonly output: string
  readonly signal: AbortSignal
  /** Called with the reason when no Story goes out. */
  readonly note: (text: string) => Promise<void>
  readonly mostBytes?: number
}

/** Cuts a Reel that is too long for a Story, and returns the cut's path. A Reel that fits is its own Story. */
export async function cutForStory(cut: StoryCut): Promise<string | undefined> {
  const { ffmpeg, video, lengthSeconds, output, signal, note, mostBytes = UPLOAD_MAX_BYTES.story } = cut
  if (lengthSeconds === null || !storyNeedsCut(lengthSeconds)) return undefined
  await mkdir(dirname(output), { recursive: true })
  const start = ['-y', '-loglevel', 'error', ...mediaInput(video), '-t', String(STORY_CUT_END_SECONDS)]
  try {
    const editList = (await startsAtOnce(ffmpeg.ffprobe, video, signal)) ? '0' : '1'
    const args = [...start, '-map', '0:v:0', '-map', '0:a?', ...AS_IT_IS, '-use_editlist', editList, output]
    await runToEnd('Cutting the Reel for its Story', ffmpeg.ffmpeg, args, {
      signal,
      timeoutMs: CUT_TIMEOUT_MS,
    })
    await checkSize(output, mostBytes)
    return output
  } catch (error) {
    signal.throwIfAborted()
    const why = messageOf(error)
    await note(`The Reel could not be cut to 60 s for its Story, so its Story will not go out: ${why}`)
    return undefined
  }
}

/**
 * Whether a video's first picture is the first that is shown, and its sound begins with it. Phones keep what was trimmed
 * off the start, and only the edit list leaves that out, or tells when a late sound begins.
 */
async function startsAtOnce(ffprobe: string, video: string, signal: AbortSignal): Promise<boolean> {
  const { audio } = await probeMedia(ffprobe, video, { signal })
  if (audio?.isLate) return false
  const first = argv`-select_streams v:0 -read_intervals %+#1 -show_entries packet=pts_time -of csv=p=0`
  const args = argv`-v error ${first} ${mediaInput(video)}`
  const { stdout } = await runToEnd("FFmpeg's ffprobe", ffprobe, args, { signal, timeoutMs: CUT_TIMEOUT_MS })
  return Math.abs(Number.parseFloat(stdout.toString('utf8'))) < LEAST_SHIFT_SECONDS
}

/** The online service would refuse the whole Post for a Story that is too large. */
async function checkSize(story: string, mostBytes: number): Promise<void> {
  const { size } = await stat(story)
  if (size <= mostBytes) return
  const most = Math.round(mostBytes / BYTES_IN_A_MEGABYTE)
  throw new WordedError(
    sentence('the cut is {size} MB, and the online service takes a Story of at most {most} MB.', {
      size: megabytesUp(size),
      most,
    }),
  )
}
