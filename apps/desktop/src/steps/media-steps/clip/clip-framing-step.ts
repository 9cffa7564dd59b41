import { copyFile, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { wordCloudFontName } from '@vellora/records/compositions/word-cloud/word-cloud-widths.ts'
import { milliseconds, roundTo2 } from '@vellora/records/core/rounding.ts'
import { asSentence, sentence } from '@vellora/records/core/sentence.ts'
import { clipAss, clipSubtitleLines } from '@vellora/records/drawing/clip-subtitles.ts'
import type { Clip } from '@vellora/records/footage/clip/clip.ts'
import { CLIP_FRAME, clipFraming, facecamFromFaces } from '@vellora/records/footage/clip/clip-framing.ts'
import {
  CLIP_FRAMING_WORDS,
  type ClipFramingRecord,
  type ClipFramingSettings,
  readClipFramingSettings,
} from '@vellora/records/footage/clip/clip-recipe.ts'
import { PLAIN_EMOJI_FONT } from '@vellora/records/text-style/emoji-font.ts'
import { parseWordTimings } from '@vellora/records/timings/word-timings.ts'
import { PermanentStepFailure } from '../../../base/permanent-step-failure.ts'
import { WordedError } from '../../../base/worded-error.ts'
import { discard, moveOver } from '../../../files/move-and-remove.ts'
import { emptyFolder } from '../../../files/work-folders.ts'
import { FirstUseDownloadError } from '../../../first-use/download-failures.ts'
import { leaveOutEditList } from '../../../programs/edit-list.ts'
import { ffmpegProgress } from '../../../programs/ffmpeg-progress.ts'
import type { FfmpegPrograms } from '../../../programs/find-ffmpeg.ts'
import { measureLoudness } from '../../../programs/loudness.ts'
import { isRefusal, orUnreadable } from '../../../programs/program-failures.ts'
import { runToEnd } from '../../../programs/run-to-end.ts'
import { showStepStatus } from '../../../programs/step-status.ts'
import { readJsonFile } from '../../../runner/read-json-file.ts'
import type { StepContext, StepExecutor } from '../../../runner/run-types.ts'
import { settingsOf, usable, writeJson } from '../../../runner/step-io.ts'
import { takeFrame } from '../../pictures/cover-frames.ts'
import { writeCoverMoment } from '../../pictures/cover-moment.ts'
import { lookForFaces } from '../../pictures/face-finder.ts'
import {
  gatherWordCloudFonts,
  missingWordCloudFonts,
  type WordCloudFonts,
} from '../storybook/word-cloud-fonts.ts'
import { drawsSubtitles, subtitlesFilter } from '../subtitles-filter.ts'
import { probeVideo, type VideoPicture } from '../uploaded/chosen-video.ts'
import {
  CLIP_SOUND_BITS,
  type ClipGraph,
  clipFramingArguments,
  clipSoundChain,
  clipVideoCeiling,
} from './clip-graph.ts'
import { settleLoudness } from './clip-loudness.ts'
import { hasPicture } from './clip-take-step.ts'

export type ClipFramingDeps = {
  readonly ffmpeg: FfmpegPrograms
  readonly clip: Clip | undefined
  readonly fonts: WordCloudFonts
}

type FramingJob = Pick<StepContext, 'signal' | 'reportProgress'> & {
  readonly ffmpeg: string
  readonly source: string
  readonly video: string
  readonly picture: VideoPicture
  readonly hasSound: boolean
  readonly settings: ClipFramingSettings
}

const SUBTITLES_FONT = 'arial-black'
const MEASURE_TIMEOUT_MS = 10 * 60_000
const FRAMING_TIMEOUT_MS = 60 * 60_000
const CLIP_FRAMING_LINE =
  "Framing your Clip upright: its picture is made again, with the words and the Creator's name burned in, and that takes a few minutes."

/** Makes a Clip an upright video with its words and its Creator's name burned in. */
export function clipFramingStep({ ffmpeg: programs, clip, fonts }: ClipFramingDeps): StepExecutor {
  return async (step, { inputs: [source, saidFile], output, signal, reportProgress }) => {
    const settings = settingsOf(step, () => readClipFramingSettings(step.settings))
    if (!clip) {
      throw new PermanentStepFailure(
        sentence(
          'Step "{id}" frames a Clip, and this Post was not made from one: nothing tells it whose video this is or where the camera is.',
          { id: step.id },
        ),
      )
    }
    if (source === undefined || saidFile === undefined) {
      throw new PermanentStepFailure(
        sentence(`Step "{id}" reads the Clip's video and what was said in it, and reads {value}.`, {
          id: step.id,
          value: asSentence(source === undefined ? 'nothing' : 'one file'),
        }),
      )
    }
    const { ffmpeg, ffprobe } = programs
    const folder = dirname(output)
    await emptyFolder(folder)
    const { picture, hasSound } = await probeClip(ffprobe, source, signal)
    const words = usable(
      parseWordTimings(await readJsonFile(saidFile, 'what was said in the Clip')),
      sentence('Step "{id}": what was said in the Clip cannot be used:', { id: step.id }),
    )
    await checkDrawsSubtitles(ffmpeg, fonts, signal)

    const video = join(folder, 'final.mp4')
    const job = { ffmpeg, source, video, picture, hasSound, settings, signal, reportProgress }
    const { framing, looked } = await findFraming(job, clip)
    const { width, height, fps, seconds } = picture
    const work = join(folder, 'work')
    try {
      const files = { captions: join(work, 'subtitles.ass'), fontsDir: join(work, 'fonts') }
      const font = { name: wordCloudFontName(SUBTITLES_FONT), bold: false }
      await gatherWordCloudFonts(fonts, files.fontsDir, [SUBTITLES_FONT])
      if (fonts.shipped) {
        const { file } = PLAIN_EMOJI_FONT
        await copyFile(join(fonts.shipped, file), join(files.fontsDir, file))
      }
      await writeFile(
        files.captions,
        clipAss({ words, credit: clip.credit, framing, size: picture, seconds, font }),
      )
      await frame(job, { framing, picture, subtitles: subtitlesFilter(files) })
    } finally {
      await discard(work)
    }
    await takeCover(job, ffprobe)

    await writeJson(output, {
      kind: framing.kind,
      words: CLIP_FRAMING_WORDS[framing.kind],
      from: { width, height, fps: roundTo2(fps) },
      ...(framing.kind !== 'fitted' && {
        camera: framing.camera,
        game: framing.game,
        ...(framing.cover && { cover: framing.cover }),
      }),
      ...(looked && { looked }),
      subtitles: clipSubtitleLines(words, seconds).length,
    } satisfies ClipFramingRecord)
  }
}

async function probeClip(ffprobe: string, source: string, signal: AbortSignal) {
  const facts = await orUnreadable(signal, () => probeVideo(ffprobe, source, signal))
  if (!facts) {
    throw new PermanentStepFailure(
      "Vellora's copy of the Clip's video cannot be read as a video, so it cannot be framed.",
    )
  }
  if (!hasPicture(facts.video)) {
    throw new PermanentStepFailure("The Clip's video has no picture or no length, so it cannot be framed.")
  }
  return { picture: facts.video, hasSound: facts.audio !== undefined }
}

async function checkDrawsSubtitles(
  ffmpeg: string,
  fonts: WordCloudFonts,
  signal: AbortSignal,
): Promise<void> {
  if ((await missingWordCloudFonts(fonts, [SUBTITLES_FONT])).length > 0) {
    throw new PermanentStepFailure(
      "The font for the Clip's subtitles, Arial Black (ariblk.ttf), is not on this computer. Without it the words would be set in some other font, so Vellora stops before it draws. Put the file in this computer's fonts folder, or set VELLORA_WORD_CLOUD_FONTS to a folder that has it. Then make the Post again.",
    )
  }
  if (await drawsSubtitles(ffmpeg, signal)) return
  throw new PermanentStepFailure(
    sentence(
      `The FFmpeg on this computer ({ffmpeg}) cannot draw the Clip's subtitles: it has no "subtitles" filter, because it was built without libass. Install an FFmpeg built with libass and put it first on the PATH. Then make the Post again.`,
      { ffmpeg },
    ),
  )
}

/** The camera is looked for only when Snipwell gave no box. */
async function findFraming({ ffmpeg, source, picture, signal }: FramingJob, { facecam }: Clip) {
  if (facecam) return { framing: clipFraming(picture, facecam), looked: undefined }
  const frames = await lookForFaces({
    ffmpeg,
    video: source,
    size: picture,
    seconds: picture.seconds,
    signal,
  }).catch((error: unknown) => {
    if (hasNoFaceFinder(error)) return []
    throw error
  })
  const saw = frames.filter(({ faces }) => faces.length > 0).length
  return {
    framing: clipFraming(picture, facecamFromFaces(frames), true),
    looked: frames.length > 0 ? { frames: frames.length, saw } : undefined,
  }
}

/** Some computers, such as a Mac with an Intel processor, can't have one. */
function hasNoFaceFinder(error: unknown): boolean {
  const cause = error instanceof Error ? error.cause : undefined
  return cause instanceof FirstUseDownloadError && cause.kind === 'other-system'
}

async function frame(job: FramingJob, graph: ClipGraph): Promise<void> {
  const { ffmpeg, source, video, picture, hasSound, settings, signal } = job
  const measuring = { signal, timeoutMs: MEASURE_TIMEOUT_MS }
  const gain = hasSound ? settings.loudness - (await measureLoudness(ffmpeg, source, measuring)).lufs : 0
  const sound = hasSound ? clipSoundChain(Number.isFinite(gain) ? gain : 0, settings.truePeak) : undefined
  const partial = join(dirname(video), 'final.partial.mp4')
  const ceiling = clipVideoCeiling(picture.seconds, settings.maxMegabytes, CLIP_SOUND_BITS)
  const args = clipFramingArguments(source, partial, ceiling, { ...graph, sound })
  const progress = ffmpegProgress(job.reportProgress, picture.seconds, CLIP_FRAMING_LINE)
  showStepStatus(CLIP_FRAMING_LINE)
  try {
    await runToEnd('FFmpeg framing the Clip', ffmpeg, args, {
      signal,
      timeoutMs: FRAMING_TIMEOUT_MS,
      progress,
    })
  } catch (error) {
    if (!isRefusal(error, signal)) throw error
    throw new PermanentStepFailure(
      sentence('Vellora could not frame the Clip: {said}', { said: asSentence(error.wording) }),
      { cause: error },
    )
  } finally {
    showStepStatus(null)
  }
  await moveOver(partial, video)
  if (hasSound) await settleLoudness(ffmpeg, video, settings, measuring)
  await leaveOutEditList(ffmpeg, video, measuring)
}

async function takeCover({ ffmpeg, video, signal }: FramingJob, ffprobe: string): Promise<void> {
  const { width = 0, height = 0, seconds = 0 } = (await probeVideo(ffprobe, video, signal)).video ?? {}
  if (width !== CLIP_FRAME.width || height !== CLIP_FRAME.height) {
    throw new WordedError(
      sentence('The framed video is {size}, and 1080×1920 was expected.', { size: `${width}×${height}` }),
    )
  }
  const cover = join(dirname(video), 'cover.jpg')
  const moment = milliseconds(seconds / 2)
  await takeFrame(ffmpeg, video, moment, cover, signal)
  await writeCoverMoment(cover, moment)
}
