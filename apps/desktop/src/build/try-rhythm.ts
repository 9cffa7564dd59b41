import { inScratchFolder } from '../files/work-folders.ts'
import { measureReferenceVideo } from '../runner/media-steps/reference-measures.ts'
import type { FfmpegPrograms } from '../runner/programs/find-ffmpeg.ts'
import type { MeasureReel } from './build-run.ts'

/** Measures a try's video as a video that the Member likes is measured. */
export function measureTryReel(ffmpeg: () => FfmpegPrograms): MeasureReel {
  return (file, signal) =>
    inScratchFolder('vellora-rhythm-', async scratch => {
      const answer = await measureReferenceVideo({ file, ffmpeg: ffmpeg(), scratch, signal })
      return 'measured' in answer ? answer.measured : undefined
    })
}
