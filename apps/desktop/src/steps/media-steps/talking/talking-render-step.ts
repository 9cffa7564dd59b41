import { mkdir } from 'node:fs/promises'
import { basename, dirname, join } from 'node:path'
import { WORDS_PLACES } from '@vellora/records/compositions/pictures/picture-settings.ts'
import { mediaInput } from '@vellora/records/core/media-input.ts'
import { isNumber, isString } from '@vellora/records/core/parsed.ts'
import { asSentence, sentence } from '@vellora/records/core/sentence.ts'
import {
  type TalkingCaptions,
  talkingCaptionsAss,
  talkingCoverSecond,
} from '@vellora/records/drawing/talking-captions.ts'
import { TALKING_FILES } from '@vellora/records/footage/talking/talking.ts'
import { placeTalkingPictures } from '@vellora/records/footage/talking/talking-picture-places.ts'
import {
  DEFAULT_TALKING_STYLE,
  readTalkingStyle,
  talkingFontOf,
} from '@vellora/records/footage/talking/talking-style.ts'
import { PermanentStepFailure } from '../../../base/permanent-step-failure.ts'
import { isFile } from '../../../files/is-file.ts'
import { remove } from '../../../files/move-and-remove.ts'
import { emptyFolder } from '../../../files/work-folders.ts'
import { writeWhole } from '../../../files/write-atomically.ts'
import type { MusicTrack } from '../../../library-cache/library-cache.ts'
import { argv } from '../../../programs/argv.ts'
import { ffmpegProgress } from '../../../programs/ffmpeg-progress.ts'
import type { FfmpegPrograms } from '../../../programs/find-ffmpeg.ts'
import { runToEnd } from '../../../programs/run-to-end.ts'
import { inPostFolder } from '../../../runner/run-step.ts'
import type { StepContext, StepExecutor } from '../../../runner/run-types.ts'
import { readEditedPlan } from '../../ai-steps/talking-cut-step.ts'
import { readClipWords } from '../../ai-steps/talking-plan-step.ts'
import { type MusicTracks, pickMusicTrack } from '../../music/pick-music-track.ts'
import { takeFrame } from '../../pictures/cover-frames.ts'
import { writeCoverMoment } from '../../pictures/cover-moment.ts'
import { mixSound, mixVoiceOnly, type SoundMixJob } from '../sound-mix.ts'
import { subtitlesFilter } from '../subtitles-filter.ts'
import { probeVideo } from '../uploaded/chosen-video.ts'
import { NO_METADATA } from '../uploaded/fit-upright.ts'
import { captionFonts } from './caption-fonts.ts'
import { talkingPictureGraph } from './talking-picture-graph.ts'
import { readFace, readTimeline, withFiles } from './talking-render-inputs.ts'

export type TalkingRenderDeps = Pick<SoundMixJob, 'evenMusic'> & {
  readonly ffmpeg: FfmpegPrograms
  readonly shippedFonts?: string | undefined
  readonly musicTracks?: MusicTracks | undefined
}

type Drawing = {
  readonly cut: string
  readonly pictures: ReturnType<typeof withFiles>
  readonly subtitles: string
  readonly fps: number
  readonly seconds: number
  readonly picture: string
}

const DRAWING = 'Drawing the captions and the 3D pictures'
const DRAW_TIMEOUT_MS = 30 * 60_000
const USUAL_FPS = 30

/** Draws the captions and the 3D pictures over the cut, and sets its voice over quiet music. */
export function talkingRenderStep(deps: TalkingRenderDeps): StepExecutor {
  const { ffmpeg, shippedFonts, musicTracks, evenMusic } = deps
  return async ({ id, settings }, context) => {
    const { inputs, output, signal } = context
    const [cut, timelineFile, wordsFile, planFile, ...others] = inputs
    // A Recipe without 3D pictures brings no folder of them.
    const [facesFile, picturesFolder] = others.toReversed()
    const { loudness, truePeak } = settings
    const failure = (problem: string) =>
      new PermanentStepFailure(sentence('Step "{id}" {problem}', { id, problem: asSentence(problem) }))
    if (!cut || !timelineFile || !wordsFile || !planFile || !facesFile) {
      throw failure(
        'reads the cut, its timeline, what was said, the edit plan, the 3D pictures and where the face is.',
      )
    }
    if (!shippedFonts) {
      throw failure(
        "sets the captions in Vellora's own fonts, and this computer was not told where they are.",
      )
    }
    if (!isNumber(loudness) || !isNumber(truePeak)) {
      throw failure("needs settings.loudness and settings.truePeak, the Pipeline's publisher numbers.")
    }
    const asked = readTalkingStyle(settings.style)
    const style = asked.ok ? asked.value : DEFAULT_TALKING_STYLE
    const timeline = await readTimeline(timelineFile)
    const { key, hook, topics } = await readEditedPlan(
      planFile,
      await readClipWords(wordsFile),
      context.fixes,
    )
    const { video } = await probeVideo(ffmpeg.ffprobe, cut, signal)
    const face = await readFace(facesFile, video)

    const work = join(dirname(output), 'work')
    await emptyFolder(work)
    const { fonts, fontsDir } = await captionFonts(talkingFontOf(style), shippedFonts, work)
    const captions = join(dirname(output), 'captions.ass')
    const brand = isString(settings.brand) ? settings.brand : undefined
    const { look, show, entrance } = style
    const place = WORDS_PLACES.find(known => known === settings.place)
    const design = { look, show, entrance, own: style, fonts, brand, face, place }
    const shown: TalkingCaptions = { ...timeline, key, hook, ...design }
    await writeWhole(captions, talkingCaptionsAss(shown))

    const { seconds } = timeline
    const pictures =
      picturesFolder === undefined || style.pictures === 'off'
        ? []
        : withFiles(placeTalkingPictures(topics, timeline, style.move, face), picturesFolder)
    const subtitles = subtitlesFilter({ captions, fontsDir })
    const picture = join(work, 'picture.mp4')
    await draw(ffmpeg, { cut, pictures, subtitles, fps: video?.fps || USUAL_FPS, seconds, picture }, context)

    const track = style.music ? await pickedTrack(musicTracks, context) : undefined
    const progress = context.reportProgress
    const mix = {
      ffmpeg,
      picture,
      voice: cut,
      seconds,
      loudness,
      maxTruePeak: truePeak,
      output,
      signal,
      progress,
    }
    await (track ? mixSound({ ...mix, music: track.file, evenMusic, work }) : mixVoiceOnly(mix))
    if (track) await context.recordAssets([{ id: track.id, name: track.name }])
    await takeCover(ffmpeg, talkingCoverSecond(shown), context)
    await remove(work)
  }
}

/** In place of the clip's first cover, which has no words and whose moment the cut has moved. */
async function takeCover(
  { ffmpeg }: FfmpegPrograms,
  second: number | undefined,
  { postFolder, output, signal }: StepContext,
): Promise<void> {
  if (second === undefined) return
  const cover = inPostFolder(postFolder, TALKING_FILES.cover)
  await mkdir(dirname(cover), { recursive: true })
  await takeFrame(ffmpeg, output, second, cover, signal)
  await writeCoverMoment(cover, second)
}

async function draw(
  { ffmpeg }: FfmpegPrograms,
  { cut, pictures, subtitles, fps, seconds, picture }: Drawing,
  { signal, reportProgress }: StepContext,
): Promise<void> {
  const length = seconds.toFixed(3)
  const stills = pictures.flatMap(
    ({ file }) => argv`-loop 1 -framerate ${fps} -t ${length} ${mediaInput(file)}`,
  )
  const args = argv`-y -v error ${mediaInput(cut)} ${stills} -filter_complex ${talkingPictureGraph(pictures, subtitles)}
    -map [v] -an -t ${length} -c:v libx264 -crf 20 -preset medium -pix_fmt yuv420p ${NO_METADATA} -movflags +faststart ${picture}`
  const progress = ffmpegProgress(reportProgress, seconds, DRAWING)
  await runToEnd(DRAWING, ffmpeg, args, { signal, timeoutMs: DRAW_TIMEOUT_MS, progress })
}

async function pickedTrack(
  musicTracks: MusicTracks | undefined,
  { postFolder, signal }: StepContext,
): Promise<MusicTrack | undefined> {
  const tracks = (await musicTracks?.(signal)) ?? []
  const picked = pickMusicTrack(tracks, { mood: '', lane: '', seed: basename(postFolder) })
  return picked.ok && isFile(picked.value.file) ? picked.value : undefined
}
