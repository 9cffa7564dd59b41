/*
 * Builds an upright slideshow video with FFmpeg from a list of pictures and a music track. Each
 * picture first becomes a still of the full frame, padded with its own edge colour or laid over a
 * blurred copy. The stills are then joined side by side, a window slides along that row, and a
 * music bed of the same length is added. All of this happens in a scratch folder, and only the
 * finished video, with its loudness corrected, is copied to the output.
 */
import { copyFile, stat } from 'node:fs/promises'
import { join } from 'node:path'
import {
  PICTURE_REEL,
  pictureReelTimes,
  type ReelTimes,
} from '@vellora/records/compositions/pictures/picture-reel.ts'
import { mediaInput } from '@vellora/records/core/media-input.ts'
import type { StepProgress } from '@vellora/records/making/making-progress.ts'
import { inScratchFolder } from '../../../files/work-folders.ts'
import { argv } from '../../../programs/argv.ts'
import { ffmpegProgress } from '../../../programs/ffmpeg-progress.ts'
import { fillFrame } from '../../../programs/fill-frame.ts'
import type { FfmpegPrograms } from '../../../programs/find-ffmpeg.ts'
import { STEADY_AAC } from '../../../programs/loudness.ts'
import type { ProgramRunOptions } from '../../../programs/run-program.ts'
import { runToEnd } from '../../../programs/run-to-end.ts'
import { BT709_TAGS, TO_BT709 } from '../../../programs/video-colours.ts'
import { makeBed } from '../../music/music-bed.ts'
import { hitLoudness } from '../hit-loudness.ts'

/**
 * Holds for each FFmpeg run that gets these options, not for the whole Reel.
 */
const TIMEOUT_MS = 10 * 60_000
const MAKING = 'Making the Reel of the pictures'
const LOUDNESS = { loudness: -14, maxTruePeak: -1 }
/**
 * Used for the first encoding and again for the loudness correction, so both write the same kind
 * of sound.
 */
const SOUND = argv`${STEADY_AAC} -b:a 192k -ar 48000 -ac 2`
const { width, height, pictureHeight, swipeSeconds, framesPerSecond } = PICTURE_REEL

/** A picture is looked at in so small a size to see whether its edge is plain. */
const EDGE = { width: 36, height: 45, spread: 6 }

export type PictureReelJob = {
  readonly ffmpeg: FfmpegPrograms
  readonly pictures: readonly string[]
  /** The words on each picture. */
  readonly says: readonly string[]
  readonly track: string
  readonly output: string
  readonly signal: AbortSignal
  readonly report?: (progress: StepProgress) => void
}

/** Makes an upright video of pictures that are swiped past over a track. */
export function makePictureReel(
  job: PictureReelJob,
): Promise<{ readonly seconds: number; readonly bytes: number }> {
  const { ffmpeg, pictures, says, track, output, signal } = job
  // The words are passed along with the number of pictures because they have a part in the timing.
  // `seconds` then sets the length of bed, picture and progress alike.
  const { slots, seconds } = pictureReelTimes(pictures.length, says)
  const options = { signal, timeoutMs: TIMEOUT_MS }

  return inScratchFolder('vellora-reel-', async scratch => {
    const stillFile = (index: number) => join(scratch, `still-${index + 1}.png`)
    // The stills are drawn one at a time. All come out at the full frame's size, which the later
    // side-by-side join needs, as it takes only inputs of equal height.
    for (const [index, picture] of pictures.entries()) {
      const graph = stillGraph(await plainEdge(ffmpeg.ffmpeg, picture, options))
      const args = argv`-y -loglevel error ${mediaInput(picture)} -filter_complex ${graph} -map [frame] -frames:v 1 ${stillFile(index)}`
      await runToEnd('Drawing a picture of the Reel', ffmpeg.ffmpeg, args, options)
    }
    const bed = join(scratch, 'bed.wav')
    await makeBed({ ffmpeg, track, seconds, output: bed, signal })

    const reel = join(scratch, 'reel.mp4')
    // One input for each still, in slot order, with the bed after them. With four pictures the
    // stills are inputs 0 to 3 and the bed is input 4, which is why the sound is mapped from
    // `slots.length`.
    const stills = slots.flatMap(
      (_, index) => argv`-framerate ${framesPerSecond} ${mediaInput(stillFile(index))}`,
    )
    const args = argv`-y -loglevel error ${stills} ${mediaInput(bed)} -filter_complex ${slideshowGraph(slots, seconds)}
      -map [video] -map ${slots.length}:a -r ${framesPerSecond} -c:v libx264 -preset veryfast -crf 20 -pix_fmt yuv420p
      ${BT709_TAGS} ${SOUND} -t ${seconds} -movflags +faststart ${reel}`
    await runToEnd(MAKING, ffmpeg.ffmpeg, args, {
      ...options,
      progress: ffmpegProgress(job.report, seconds, MAKING),
    })
    // Works on the scratch file before the copy, so the output never holds a Reel at the wrong
    // loudness.
    await hitLoudness({ ffmpeg, seconds, ...LOUDNESS, encoding: SOUND, output: reel }, options)
    await copyFile(reel, output)
    return { seconds, bytes: (await stat(output)).size }
  })
}

/** The colour around a picture, as FFmpeg writes it; `undefined` where the edge is not of one colour. */
async function plainEdge(
  ffmpeg: string,
  picture: string,
  options: ProgramRunOptions,
): Promise<string | undefined> {
  // Averages the picture down to 36 by 45 pixels, so fine grain at the edge hardly counts. The raw
  // output has three bytes a pixel, 4860 in all.
  const filter = `format=rgb24,scale=${EDGE.width}:${EDGE.height}:flags=area`
  const args = argv`-v error ${mediaInput(picture)} -frames:v 1 -vf ${filter} -f rawvideo -`
  const { stdout } = await runToEnd("Looking at a picture's edge", ffmpeg, args, options)
  // Keeps the places of the outermost pixels, row by row: 36 at the top, 36 at the bottom and 43
  // on each side, 158 together.
  const edge = Array.from({ length: EDGE.width * EDGE.height }, (_, place) => place).filter(place => {
    const [x, y] = [place % EDGE.width, Math.floor(place / EDGE.width)]
    return x === 0 || y === 0 || x === EDGE.width - 1 || y === EDGE.height - 1
  })
  // Red, green and blue are judged separately. Levels from 250 to 255 differ by 5 and pass; 240 to
  // 250 differ by 10, and the edge is not plain.
  const isPlain = [0, 1, 2].every(channel => {
    const levels = edge.map(place => stdout.readUInt8(3 * place + channel))
    return Math.max(...levels) - Math.min(...levels) <= EDGE.spread
  })
  // The first three bytes are the top left pixel, which may stand for the whole edge once it is
  // known to be plain. White gives `0xffffff`.
  return isPlain ? `0x${stdout.toString('hex', 0, 3)}` : undefined
}

/** A picture with a plain edge goes on in its colour; another lies on a blurred, darker copy of itself. */
function stillGraph(edge: string | undefined): string {
  // Shrinks or enlarges the picture to fit within the picture area without changing its
  // proportions; padding or backdrop fills the rest of the frame.
  const fitted = `scale=${width}:${pictureHeight}:force_original_aspect_ratio=decrease,format=rgb24`
  if (edge) return `[0:v]${fitted},pad=${width}:${height}:(ow-iw)/2:(oh-ih)/2:${edge}[frame]`
  return [
    '[0:v]split=2[back][front]',
    `[back]${fillFrame(width, height)},gblur=sigma=40,eq=brightness=-0.18[backdrop]`,
    `[front]${fitted}[fitted]`,
    '[backdrop][fitted]overlay=(W-w)/2:(H-h)/2,format=rgb24[frame]',
  ].join(';')
}

/** The pictures stand in a row, along which the frame moves: where one faded into another, two texts lay on each other. */
function slideshowGraph(slots: ReelTimes['slots'], seconds: number): string {
  const inputs = slots.map((_, index) => `[${index}:v]`).join('')
  // `hstack` refuses fewer than two inputs, so a single picture passes through `null` instead.
  const row = slots.length > 1 ? `${inputs}hstack=inputs=${slots.length}` : `${inputs}null`
  // Each swipe rises from 0 to 1 from the start of its slot and stays there, slow at both ends: a
  // quarter of the way in time it is at about 0.16, halfway at 0.5. The first picture needs none.
  // All terms can share variable 0, because each sets it before reading it.
  const swipes = slots
    .slice(1)
    .map(({ start }) => `(st(0,clip((t-${start})/${swipeSeconds},0,1));ld(0)*ld(0)*(3-2*ld(0)))`)
  // The sum counts the pictures already passed: after two swipes it is 2, and the window stands
  // two frame widths along the row.
  const x = ['0', ...swipes].join('+')
  // The row is a single frame, so `tpad` has to hold it for the whole length before `crop` can
  // move over it. The quotes keep the commas inside the expression from ending the filter.
  return [
    `${row},format=rgb24,tpad=stop_mode=clone:stop_duration=${seconds}`,
    `crop=${width}:${height}:'${width}*(${x})':0,${TO_BT709},setsar=1[video]`,
  ].join(',')
}
