import { copyFile, mkdir, writeFile } from 'node:fs/promises'
import { basename, dirname, join } from 'node:path'
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { sentence } from '@vellora/records/core/sentence.ts'
import { LAUNCH_FILM, LAUNCH_FILM_FILES } from '@vellora/records/launch-film/launch-film.ts'
import { remove } from '../../files/move-and-remove.ts'
import { type FfmpegPrograms, findFfmpeg } from '../../programs/find-ffmpeg.ts'
import { probeMedia } from '../../programs/probe-media.ts'
import { stoppedError } from '../../programs/program-failures.ts'
import { showStepStatus } from '../../programs/step-status.ts'
import { inPostFolder } from '../../runner/run-step.ts'
import type { StepExecutor } from '../../runner/run-types.ts'
import { EarlierAnswerFailed } from '../../runner/step-failures.ts'
import { drawingBrowser } from '../drawing/drawing-browser.ts'
import { takeCover } from '../drawing/finished-video.ts'
import { renderWithHyperframes } from '../drawing/hyperframes-render.ts'
import type { MusicTracks } from '../music/pick-music-track.ts'
import { writeCoverMoment } from '../pictures/cover-moment.ts'
import { buildOutput } from './building-folder.ts'
import { drawnPage, type FilmInputs, readFilmInputs } from './film-inputs.ts'
import { withShippedGsap } from './shipped-gsap.ts'
import { LAUNCH_FILM_SOUND_FILES, makeLaunchFilmSound } from './sound/launch-film-sound.ts'

const COVER_BEFORE_END_SECONDS = 2.5
const PAGE_FILE = 'index.html'

const PURPOSE = { withoutPage: 'no film to draw', planIsFor: "lay the film's sound" }

type RenderOptions = {
  readonly ffmpeg?: FfmpegPrograms
  readonly browser?: string
  readonly musicTracks?: MusicTracks
  readonly renderTimeoutMs?: number
}

/** Draws the page that passed the self-check, lays the sound under it, and takes the cover from the lockup. */
export function launchFilmRender(options: RenderOptions = {}): StepExecutor {
  return async (step, { postFolder, output, signal, reportProgress, recordNote, recordAssets }) => {
    const fps = Number(fieldsOf(step.settings.video).fps)
    const inputs = await readFilmInputs(step, postFolder, fps, PURPOSE)
    const { ffmpeg = findFfmpeg(), browser = drawingBrowser(), renderTimeoutMs: timeoutMs } = options
    if (signal.aborted) throw stoppedError()

    await buildOutput(output, async folder => {
      const project = join(folder, 'page')
      const picture = join(folder, 'drawn.partial.mp4')
      await writeProject(project, inputs)
      showStepStatus('Drawing the film. This takes a while.')
      await renderWithHyperframes({
        ffmpeg,
        browser,
        project,
        output: picture,
        isForeign: true,
        fps,
        signal,
        timeoutMs,
        onProgress: reportProgress,
      }).finally(() => showStepStatus(null))
      const seconds = await drawnLength(ffmpeg, picture, signal)

      await makeLaunchFilmSound({
        ffmpeg,
        picture,
        folder,
        plan: inputs.plan,
        musicTracks: await options.musicTracks?.(signal),
        seed: basename(postFolder),
        signal,
        recordNote,
        recordAssets,
      })
      await remove(picture)

      const cover = join(folder, 'cover.jpg')
      const coverAt = Math.max(0, seconds - COVER_BEFORE_END_SECONDS)
      await takeCover(ffmpeg.ffmpeg, join(folder, LAUNCH_FILM_SOUND_FILES.video), cover, coverAt, signal)
      await writeCoverMoment(cover, coverAt)
      await remove(project)
    })
  }
}

async function writeProject(project: string, inputs: FilmInputs): Promise<void> {
  await mkdir(project)
  await writeFile(
    join(project, PAGE_FILE),
    await withShippedGsap(drawnPage(inputs.page, inputs).html, project),
  )
  for (const [path, file] of inputs.files) {
    const copy = inPostFolder(project, path)
    await mkdir(dirname(copy), { recursive: true })
    await copyFile(file, copy)
  }
}

async function drawnLength({ ffprobe }: FfmpegPrograms, film: string, signal: AbortSignal): Promise<number> {
  const { video } = await probeMedia(ffprobe, film, { signal })
  if (!video) throw new Error('The film that was drawn has no picture.')
  const { width, height } = LAUNCH_FILM
  if (video.width === width && video.height === height) return video.seconds
  throw new EarlierAnswerFailed(
    sentence(
      "The film was drawn at {size} and a launch film is {wanted}. The page's root has to say {width} and {height}. Make the Build step again.",
      { size: `${video.width}×${video.height}`, wanted: `${width}×${height}`, width, height },
    ),
    LAUNCH_FILM_FILES.page,
  )
}
