import { mkdir } from 'node:fs/promises'
import { dirname } from 'node:path'
import { mediaInput } from '@vellora/records/core/media-input.ts'
import { isNumber, valueRead } from '@vellora/records/core/parsed.ts'
import { readLaunchFilmBrief } from '@vellora/records/launch-film/brief.ts'
import {
  type FilmEnd,
  LAUNCH_FILM_FADE,
  launchFilmChecksReport,
} from '@vellora/records/launch-film/film-checks.ts'
import { parseLaunchFilmChecks } from '@vellora/records/launch-film/film-checks-settings.ts'
import {
  FRAMES_EVERY_SECONDS,
  frameMoments,
  launchFilmContents,
} from '@vellora/records/launch-film/film-contents.ts'
import { readLaunchFilmScreens } from '@vellora/records/launch-film/screens.ts'
import { readLaunchFilmSelfCheck, readLaunchFilmSound } from '@vellora/records/launch-film/step-reports.ts'
import { tryReadJson } from '../../files/json-file.ts'
import { discard, moveOver } from '../../files/move-and-remove.ts'
import { argv } from '../../programs/argv.ts'
import type { FfmpegPrograms } from '../../programs/find-ffmpeg.ts'
import { decodesAsPicture } from '../../programs/probe-media.ts'
import { runToEnd } from '../../programs/run-to-end.ts'
import { TO_JPEG_COLOURS } from '../../programs/video-colours.ts'
import { inPostFolder } from '../../runner/run-step.ts'
import type { StepExecutor } from '../../runner/run-types.ts'
import { settingsOf, writeJson } from '../../runner/step-io.ts'
import { measureVideo, volumeOver } from './measure-video.ts'
import type { VideoChecksDeps } from './post-kind-checks-steps.ts'

/** The stretch that a film's end is compared with, as shares of its length. */
const BODY = { from: 0.1, to: 0.8 }
const SHEET = { columns: 6, width: 480, height: 270 }
const SHEET_TIMEOUT_MS = 10 * 60_000

/** Judges a launch film, and writes its frames sheet and the list of what is in it. */
export function launchFilmChecksStep({ ffmpeg, rules }: VideoChecksDeps): StepExecutor {
  return async (step, { postFolder, output, signal }) => {
    const checks = settingsOf(step, parseLaunchFilmChecks)
    const { inputs, outputs } = checks
    const optional = (path: string) => tryReadJson(inPostFolder(postFolder, path))
    const video = inPostFolder(postFolder, inputs.video)
    const facts = await measureVideo(ffmpeg, video, signal)
    const brief = await optional(inputs.brief)
    const selfCheck = readLaunchFilmSelfCheck(await optional(inputs.selfCheck))
    const hasSound = facts.readable && facts.loudness !== undefined
    const end = hasSound ? await filmEnd(ffmpeg, video, facts.seconds, signal) : undefined
    const report = launchFilmChecksReport({ facts, end, checks, brief, pipelineRules: rules, selfCheck })

    const moments = facts.readable ? frameMoments(facts.seconds) : []
    const sheet = inPostFolder(postFolder, outputs.sheet)
    const hasSheet =
      moments.length > 0 && (await framesSheet(ffmpeg.ffmpeg, video, sheet, moments.length, signal))
    const frames = hasSheet ? moments : []
    const lines = launchFilmContents({
      facts,
      brief: valueRead(readLaunchFilmBrief(brief)),
      screens: readLaunchFilmScreens(await optional(inputs.screens)),
      sound: readLaunchFilmSound(await optional(inputs.sound)),
      selfCheck,
      frames: frames.length,
    })
    await writeJson(inPostFolder(postFolder, outputs.contents), { lines, frames })
    await writeJson(output, report)
  }
}

/** How loud a film's body and its last moment are, if both can be told. */
async function filmEnd(
  ffmpeg: FfmpegPrograms,
  video: string,
  seconds: number,
  signal: AbortSignal,
): Promise<FilmEnd | undefined> {
  const bodyDb = await volumeOver(ffmpeg, video, seconds * BODY.from, seconds * BODY.to, signal)
  const tailDb = await volumeOver(ffmpeg, video, seconds - LAUNCH_FILM_FADE.tailSeconds, seconds, signal)
  return isNumber(bodyDb) && tailDb !== undefined ? { bodyDb, tailDb } : undefined
}

/** Resolves to whether the sheet was made. An earlier one is replaced only by one that decodes. */
async function framesSheet(
  ffmpeg: string,
  video: string,
  sheet: string,
  frames: number,
  signal: AbortSignal,
): Promise<boolean> {
  const partial = `${sheet}.partial.jpg`
  // Rounding up takes the frame at each listed moment; by default it would be the one 1.4 s later.
  const filter = [
    `fps=1/${FRAMES_EVERY_SECONDS}:round=up`,
    `scale=${SHEET.width}:${SHEET.height}`,
    TO_JPEG_COLOURS,
    `tile=${SHEET.columns}x${Math.ceil(frames / SHEET.columns)}`,
  ].join(',')
  const args = argv`-y -v error ${mediaInput(video)} -an -vf ${filter} -frames:v 1 -q:v 3 ${partial}`
  try {
    await mkdir(dirname(sheet), { recursive: true })
    await runToEnd('Making the frames sheet', ffmpeg, args, { signal, timeoutMs: SHEET_TIMEOUT_MS })
    if (!(await decodesAsPicture(ffmpeg, partial, { signal }))) return false
    await moveOver(partial, sheet)
    return true
  } finally {
    await discard(partial)
  }
}
