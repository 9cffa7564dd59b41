import { inScratchFolder } from '../files/work-folders.ts'
import type { FfmpegPrograms } from '../programs/find-ffmpeg.ts'
import { measureReferenceVideo } from '../steps/media-steps/reference-measures.ts'
import type { MeasureReel } from './build-run.ts'

/** Measures a try's video as a video that the Member likes is measured. */
export function measureTryReel(ffmpeg: () => FfmpegPrograms): MeasureReel {
  return (file, signal) =>
    inScratchFolder('vellora-rhythm-', async scratch => {
      const answer = await measureReferenceVideo({ file, ffmpeg: ffmpeg(), scratch, signal })
      return 'measured' in answer ? answer.measured : undefined
    })
}
