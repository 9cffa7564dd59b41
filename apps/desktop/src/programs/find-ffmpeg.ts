import { asSentence, sentence } from '@vellora/records/core/sentence.ts'
import { PermanentStepFailure } from '../base/permanent-step-failure.ts'
import { isFile, isFileOnDisk } from '../files/is-file.ts'
import { type FoundOnPath, findOnPath, findOnPathSync } from './find-program.ts'

export type FfmpegPrograms = { readonly ffmpeg: string; readonly ffprobe: string }

/** The pair that Vellora's installer brought along, if any. */
let shipped: FfmpegPrograms | undefined

export function useInstallerFfmpeg(programs: FfmpegPrograms | undefined): void {
  shipped = programs
}

export function findFfmpeg(path = process.env.PATH): FfmpegPrograms {
  if (shipped && isFile(shipped.ffmpeg) && isFile(shipped.ffprobe)) return shipped
  const ffmpeg = foundOrMissing(findOnPathSync('ffmpeg', { path }))
  return { ffmpeg, ffprobe: foundOrMissing(findOnPathSync('ffprobe', { path })) }
}

/** Like `findFfmpeg`, without blocking: for the main process, which a slow disk must not hold up. */
export async function findFfmpegAsync(path = process.env.PATH): Promise<FfmpegPrograms> {
  if (shipped && (await isFileOnDisk(shipped.ffmpeg)) && (await isFileOnDisk(shipped.ffprobe))) return shipped
  const ffmpeg = foundOrMissing(await findOnPath('ffmpeg', { path }))
  return { ffmpeg, ffprobe: foundOrMissing(await findOnPath('ffprobe', { path })) }
}

/** Looks for the programs when one is first asked for: most steps made by hand need none. */
export function lazyFfmpeg(path = process.env.PATH): FfmpegPrograms {
  let found: FfmpegPrograms | undefined
  const programs = () => {
    found ??= findFfmpeg(path)
    return found
  }
  return {
    get ffmpeg() {
      return programs().ffmpeg
    },
    get ffprobe() {
      return programs().ffprobe
    },
  }
}

export function missingFfmpeg(problem: string): PermanentStepFailure {
  return new PermanentStepFailure(
    shipped
      ? sentence(
          'The FFmpeg that comes with Vellora is missing from this computer, and {problem} Installing Vellora again puts it back.',
          { problem: asSentence(problem) },
        )
      : sentence(
          'FFmpeg is needed to put the sound on the video, and {problem} Install FFmpeg (it comes with ffprobe) and add it to the PATH.',
          { problem: asSentence(problem) },
        ),
  )
}

function foundOrMissing(found: FoundOnPath): string {
  if (!found.ok) throw missingFfmpeg(found.problem)
  return found.file
}
