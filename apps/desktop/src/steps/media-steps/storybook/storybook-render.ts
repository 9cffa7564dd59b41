/*
 * Carries a storybook render from its settings to a checked video with its captions file. Inputs
 * are read and checked first, then files of an earlier run are cleared, and the costly work runs
 * inside `inRenderStep`. There the plates are covered, the props measured and the picture drawn,
 * after which sound and word cloud go in during one encoding. Mixing, shrinking and checking work
 * on the same partial file, one after the other. The captions are written last, once the video has
 * passed its check.
 */
import { dirname, join } from 'node:path'
import {
  CAPTIONS_FILE,
  captionsFile,
  wordCloudFile,
} from '@vellora/records/checks/captions/shown-captions.ts'
import { parseReelLayout } from '@vellora/records/compositions/reel/reel-layout.ts'
import type { ReelProps } from '@vellora/records/compositions/reel/reel-props.ts'
import {
  parseStorybookRender,
  type StorybookRenderSettings,
} from '@vellora/records/compositions/reel/storybook-render.ts'
import { wordCloudBlocks } from '@vellora/records/compositions/word-cloud/word-cloud.ts'
import { asSentence, sentence } from '@vellora/records/core/sentence.ts'
import { sumOf } from '@vellora/records/core/sums.ts'
import { DRAWING_COVER } from '@vellora/records/drawing/drawing-files.ts'
import { coverAt, coverBlocks, readCoverScript } from '@vellora/records/drawing/storybook-cover.ts'
import { coverMomentName } from '@vellora/records/making/step-files.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { parseWordTimings } from '@vellora/records/timings/word-timings.ts'
import { moveOver, remove } from '../../../files/move-and-remove.ts'
import { writeWhole } from '../../../files/write-atomically.ts'
import type { FfmpegPrograms } from '../../../programs/find-ffmpeg.ts'
import { stoppedError } from '../../../programs/program-failures.ts'
import { readJsonFile } from '../../../runner/read-json-file.ts'
import { inPostFolder } from '../../../runner/run-step.ts'
import type { StepContext, StepExecutor } from '../../../runner/run-types.ts'
import { readMade, settingsOf, writeJson } from '../../../runner/step-io.ts'
import { inParts } from '../../../runner/step-progress.ts'
import { checkVideo, ShortSound } from '../../drawing/finished-video.ts'
import { inRenderStep, KeptWorkFailure, type RenderWork } from '../../drawing/render-step.ts'
import { type Drawer, drawingWith } from '../../drawing/video-code.ts'
import { storybookVideoFromEnvironment } from '../../drawing/video-code-sources.ts'
import { mixSound, type SoundMixJob } from '../sound-mix.ts'
import { ffmpegShrink, keepUnderLimit, pictureBitsPerSecondUnder } from '../upload/size-limit.ts'
import { createLengthNotes, shrunkNote } from './render-notes.ts'
import { checkPicturesRead, checkPlates, coverPlates } from './storybook-plates.ts'
import { reelProps } from './storybook-props.ts'
import { makeWordCloud, prepareWordCloud, type ReelSources, type WordCloudBurn } from './word-cloud.ts'
import type { WordCloudFonts } from './word-cloud-fonts.ts'

type StorybookRenderDeps = Partial<Drawer> &
  Pick<SoundMixJob, 'evenMusic'> & {
    readonly ffmpeg: FfmpegPrograms
    readonly fonts: WordCloudFonts
  }

/**
 * `cloud` is undefined for each caption style but the word cloud, and then nothing is burned in.
 */
type Making = Pick<StorybookRenderDeps, 'ffmpeg' | 'evenMusic'> & {
  readonly render: StorybookRenderSettings
  readonly props: ReelProps
  readonly cloud: Awaited<ReturnType<typeof prepareWordCloud>> | undefined
  readonly context: StepContext
}

const RENDER_TIMEOUT_MS = 30 * 60_000
/**
 * Set aside for the sound when the size limit is turned into a bit rate for the picture.
 */
const SOUND_BITS_PER_SECOND = 160_000
const SUBTITLES_FILE = 'captions.ass'
/**
 * The name under which a video whose sound is too short is kept in the work folder.
 */
const SOUND_SHORT_FILE = 'sound-short.mp4'

/** Draws a storybook Reel from its layout and plates, burns its word cloud in and puts the voice and music under it. */
export function storybookRender(deps: StorybookRenderDeps): StepExecutor {
  return async (step, context) => {
    const { ffmpeg, fonts, evenMusic } = deps
    const { postFolder, signal } = context
    const sources = await readSources(step, postFolder)
    const { render, layout, script } = sources
    const plates = { plates: inPostFolder(postFolder, render.inputs.plates), ffmpeg, signal }
    // Comes before the word cloud is prepared and FFmpeg decodes the plates, so a wrong name fails
    // early.
    await checkPlates(layout, plates.plates)
    const cloud =
      render.captionStyle === 'word_cloud'
        ? await prepareWordCloud(step, sources, { fonts, ffmpeg: ffmpeg.ffmpeg, signal })
        : undefined
    const drawer = drawingWith('storybook', deps, storybookVideoFromEnvironment)
    // A stop that came during the preparation takes effect here, before files of an earlier run
    // are removed.
    if (signal.aborted) throw stoppedError()
    await checkPicturesRead(layout, plates)
    // Waits until the checks above have passed, so a failed one leaves the earlier files in place.
    // Without a script no cover moment is chosen, and without a word cloud no subtitles are
    // written, so old ones would pass for results of this run.
    await removeLeftovers(step, context, [
      ...(script === undefined ? [DRAWING_COVER, coverMomentName(DRAWING_COVER)] : []),
      ...(cloud ? [] : [SUBTITLES_FILE]),
    ])

    const frames = sumOf(layout.shots.map(shot => shot.frames))
    // The blocks from which the moment of the cover is chosen: those of the word cloud if there is
    // one, else those of the layout.
    const blocks = cloud ? wordCloudBlocks(cloud.input) : coverBlocks(layout, render.fps)
    const coverSeconds = script === undefined ? undefined : coverAt(blocks, readCoverScript(script))
    await inRenderStep(
      { step, context, ffmpeg, drawer, frames, expected: render, coverSeconds },
      async work => {
        const { folder, publicFolder } = work
        const covered = await coverPlates(layout, {
          ...plates,
          publicFolder,
          work: folder,
          feather: render.coverFeather,
        })
        // Covered plates exist in the public folder alone, so both the layout and the folder are
        // swapped here. The light is thus measured on the pictures that will be shown, with their
        // marks painted over.
        const props = await reelProps({ ...sources, layout: covered }, { ...plates, plates: publicFolder })
        const burn = await makeVideo({ render, props, cloud, ffmpeg, evenMusic, context }, work)
        // Follows `makeVideo`, so a video that fails its check gets no captions file.
        await writeCaptions(dirname(context.output), props, burn)
      },
    )
  }
}

async function readSources(step: Step, postFolder: string): Promise<ReelSources> {
  const render = settingsOf(step, parseStorybookRender)
  const { layout, timings, script } = render.inputs
  return {
    render,
    layout: await readMade(postFolder, layout, 'the layout', parseReelLayout),
    words: await readMade(postFolder, timings, 'the word timings', parseWordTimings),
    script: script && (await readJsonFile(inPostFolder(postFolder, script), 'the script')),
  }
}

/** Only in the step's own folder: elsewhere, files of these names are another step's. */
async function removeLeftovers(
  { id }: Step,
  { postFolder, output }: StepContext,
  names: readonly string[],
): Promise<void> {
  const folder = join(postFolder, id)
  if (dirname(output) !== folder) return
  for (const name of names) await remove(join(folder, name))
}

/**
 * Returns what was burned in, or undefined without a word cloud, since the captions file is
 * written from it.
 */
async function makeVideo(
  { render, props, cloud, ffmpeg, evenMusic, context }: Making,
  { folder: work, draw, partial }: RenderWork,
): Promise<WordCloudBurn | undefined> {
  const { postFolder, signal } = context
  const { inputs, loudness, maxTruePeak, maxMegabytes: megabytes } = render
  // The shares of the progress add up to 1: drawing takes 80 %, mixing 12 % and shrinking 8 %.
  const [drawing, mixing, shrinking] = inParts(context.reportProgress, [0.8, 0.12, 0.08])
  // 300 frames at 30 a second give 10 s. This length, not that of the voice, rules the mix and the
  // size budget.
  const seconds = props.frames / props.fps
  const budget = { megabytes, seconds, soundBitsPerSecond: SOUND_BITS_PER_SECOND }
  // May be undefined. Drawing then gets no ceiling, and a burn falls back on the one in the mix.
  const maxBitsPerSecond = pictureBitsPerSecondUnder(budget)
  const picture = await draw({
    composition: 'Reel',
    props,
    timeoutMs: RENDER_TIMEOUT_MS,
    report: drawing,
    // With a word cloud the picture is encoded again, and that run keeps to the limit.
    ...(!cloud && maxBitsPerSecond !== undefined && { maxBitsPerSecond }),
  })
  // Prepares the burn from the drawn picture but does not draw it yet: the filter goes to
  // `mixSound`, which saves an encoding.
  const burn = cloud && (await makeWordCloud(cloud, { ffmpeg: ffmpeg.ffmpeg, picture, work, signal }))

  const voice = inPostFolder(postFolder, inputs.voice)
  const music = inputs.music && inPostFolder(postFolder, inputs.music)
  // Collected all along, though it is used only if the sound proves too short: the message then
  // shows at which file the length was lost.
  const lengths = createLengthNotes(ffmpeg.ffprobe, signal)
  await lengths.note('the voice', voice)
  if (music) await lengths.note('the music', music)
  await lengths.note('the picture Remotion drew', picture)
  // `passed` adds the bed, the mix and the loudness passes to the notes in the order they are
  // made. Without music the mix lays a silent bed.
  await mixSound({
    ffmpeg,
    picture,
    voice,
    music,
    evenMusic,
    seconds,
    loudness,
    maxTruePeak,
    work,
    output: partial,
    burn: burn && { filter: burn.filter, maxBitsPerSecond },
    progress: mixing,
    passed: lengths.note,
    signal,
  })

  const shrink = ffmpegShrink(ffmpeg.ffmpeg)
  // Works on the partial file itself, so what follows sees the smaller video if one was made.
  const size = await keepUnderLimit({ ...budget, file: partial, work, shrink, progress: shrinking, signal })
  if (size.done !== 'fits') await context.recordNote(shrunkNote(size, megabytes, seconds))
  // A video that was too long to shrink is unchanged, so its length has been noted already.
  if (size.done === 'smaller') await lengths.note('the video made smaller', partial)

  await checkVideo(ffmpeg.ffprobe, partial, render, signal).catch(async (error: unknown) => {
    // Other failures of the check go on as they are; only a short sound keeps its work for a
    // closer look.
    if (!(error instanceof ShortSound)) throw error
    // Moved next to the bed and the other working files, so the one folder named in the message
    // holds everything needed to compare lengths.
    await moveOver(partial, join(work, SOUND_SHORT_FILE))
    throw new KeptWorkFailure(
      sentence(
        '{problem} How long each came out: {lengths}. The files are kept in {folder} (the video as {video}) until the Post is made again.',
        {
          problem: asSentence(error.wording),
          lengths: lengths.text(),
          folder: work,
          video: SOUND_SHORT_FILE,
        },
      ),
    )
  })
  return burn
}

async function writeCaptions(
  folder: string,
  { captions, fps }: ReelProps,
  burn: WordCloudBurn | undefined,
): Promise<void> {
  // With a word cloud both files come from the burn, so they agree with what was drawn. Otherwise
  // the captions come from the props, whose frame rate goes along with them.
  if (burn) await writeWhole(join(folder, SUBTITLES_FILE), burn.ass)
  await writeJson(
    join(folder, CAPTIONS_FILE),
    burn ? wordCloudFile(burn.captions) : captionsFile(captions, fps, true),
  )
}
