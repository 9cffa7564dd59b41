import { copyFile, stat } from 'node:fs/promises'
import { join } from 'node:path'
import {
  PICTURE_REEL,
  pictureReelTimes,
  type ReelTimes,
} from '@vellora/records/compositions/pictures/picture-reel.ts'
import { mediaInput } from '@vellora/records/core/media-input.ts'
import { milliseconds } from '@vellora/records/core/rounding.ts'
import type { StepProgress } from '@vellora/records/making/making-progress.ts'
import { inScratchFolder } from '../../../files/work-folders.ts'
import { argv } from '../../../programs/argv.ts'
import { ffmpegProgress } from '../../../programs/ffmpeg-progress.ts'
import { fillFrame } from '../../../programs/fill-frame.ts'
import type { FfmpegPrograms } from '../../../programs/find-ffmpeg.ts'
import { runToEnd } from '../../../programs/run-to-end.ts'
import { BT709_TAGS, TO_BT709 } from '../../../programs/video-colours.ts'
import { makeBed } from '../../music/music-bed.ts'
import { hitLoudness } from '../hit-loudness.ts'

const TIMEOUT_MS = 10 * 60_000
const MAKING = 'Making the Reel of the pictures'
const LOUDNESS = { loudness: -14, maxTruePeak: -1 }
const SOUND = argv`-c:a aac -b:a 192k -ar 48000 -ac 2`
const { width, height, pictureHeight, fadeSeconds, framesPerSecond } = PICTURE_REEL

/** A picture in the middle of a blurred, darker copy of itself. */
const STILL_GRAPH = [
  '[0:v]split=2[back][front]',
  `[back]${fillFrame(width, height)},gblur=sigma=40,eq=brightness=-0.18[backdrop]`,
  `[front]scale=${width}:${pictureHeight}:force_original_aspect_ratio=decrease[fitted]`,
  '[backdrop][fitted]overlay=(W-w)/2:(H-h)/2,format=rgb24[frame]',
].join(';')

export type PictureReelJob = {
  readonly ffmpeg: FfmpegPrograms
  readonly pictures: readonly string[]
  readonly track: string
  readonly output: string
  readonly signal: AbortSignal
  readonly report?: (progress: StepProgress) => void
}

/** Makes an upright video of pictures that fade into one another over a track. */
export function makePictureReel(
  job: PictureReelJob,
): Promise<{ readonly seconds: number; readonly bytes: number }> {
  const { ffmpeg, pictures, track, output, signal } = job
  const { slots, seconds } = pictureReelTimes(pictures.length)
  const options = { signal, timeoutMs: TIMEOUT_MS }

  return inScratchFolder('vellora-reel-', async scratch => {
    const stillFile = (index: number) => join(scratch, `still-${index + 1}.png`)
    for (const [index, picture] of pictures.entries()) {
      const args = argv`-y -loglevel error ${mediaInput(picture)} -filter_complex ${STILL_GRAPH} -map [frame] -frames:v 1 ${stillFile(index)}`
      await runToEnd('Drawing a picture of the Reel', ffmpeg.ffmpeg, args, options)
    }
    const bed = join(scratch, 'bed.wav')
    await makeBed({ ffmpeg, track, seconds, output: bed, signal })

    const reel = join(scratch, 'reel.mp4')
    const stills = slots.flatMap(
      ({ start, end }, index) =>
        argv`-loop 1 -framerate ${framesPerSecond} -t ${milliseconds(end - start)} ${mediaInput(stillFile(index))}`,
    )
    const args = argv`-y -loglevel error ${stills} ${mediaInput(bed)} -filter_complex ${slideshowGraph(slots)}
      -map [video] -map ${slots.length}:a -r ${framesPerSecond} -c:v libx264 -preset veryfast -crf 20 -pix_fmt yuv420p
      ${BT709_TAGS} ${SOUND} -t ${seconds} -movflags +faststart ${reel}`
    await runToEnd(MAKING, ffmpeg.ffmpeg, args, {
      ...options,
      progress: ffmpegProgress(job.report, seconds, MAKING),
    })
    await hitLoudness({ ffmpeg, seconds, ...LOUDNESS, encoding: SOUND, output: reel }, options)
    await copyFile(reel, output)
    return { seconds, bytes: (await stat(output)).size }
  })
}

function slideshowGraph(slots: ReelTimes['slots']): string {
  const joinedUpTo = (index: number) => {
    if (index === 0) return 's0'
    return index === slots.length - 1 ? 'video' : `x${index}`
  }
  const fades = slots.slice(1).map(({ start }, before) => {
    const fade = `xfade=transition=fade:duration=${fadeSeconds}:offset=${start}`
    return `[${joinedUpTo(before)}][s${before + 1}]${fade}[${joinedUpTo(before + 1)}]`
  })
  return [
    ...slots.map((_, index) => `[${index}:v]${TO_BT709},setsar=1[s${index}]`),
    ...(fades.length > 0 ? fades : ['[s0]null[video]']),
  ].join(';')
}
