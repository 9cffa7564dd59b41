import { parseLibraryMusicStep } from '@vellora/records/steps/library-steps.ts'
import type { FfmpegPrograms } from '../../programs/find-ffmpeg.ts'
import type { StepExecutor } from '../../runner/run-types.ts'
import { settingsOf } from '../../runner/step-io.ts'
import { bedSeconds, briefOf } from '../music/bed-inputs.ts'
import { makeFreeBed } from '../music/free-bed.ts'
import type { MusicTracks } from '../music/pick-music-track.ts'

export type LibraryMusicDeps = { readonly ffmpeg: FfmpegPrograms; readonly musicTracks?: MusicTracks }

/** Makes the bed under a voice from a Music Folder track, or else Vellora's own. */
export function libraryMusicStep({ ffmpeg, musicTracks }: LibraryMusicDeps): StepExecutor {
  return async (step, context) => {
    const { tailSeconds } = settingsOf(step, parseLibraryMusicStep)
    const brief = await briefOf(step.id, context)
    const seconds = await bedSeconds(step.id, context, ffmpeg, tailSeconds)
    await makeFreeBed({
      ...context,
      stepId: step.id,
      why: "this Recipe makes its music from the Page's Library",
      musicTracks: await musicTracks?.(context.signal),
      brief,
      ffmpeg,
      seconds,
    })
  }
}
