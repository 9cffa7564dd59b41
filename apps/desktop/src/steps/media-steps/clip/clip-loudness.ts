import { dirname, join } from 'node:path'
import { mediaInput } from '@vellora/records/core/media-input.ts'
import type { ClipFramingSettings } from '@vellora/records/footage/clip/clip-recipe.ts'
import { moveOver } from '../../../files/move-and-remove.ts'
import { argv } from '../../../programs/argv.ts'
import { measureLoudness, STEADY_AAC } from '../../../programs/loudness.ts'
import type { ProgramRunOptions } from '../../../programs/run-program.ts'
import { runToEnd } from '../../../programs/run-to-end.ts'
import { CLIP_SOUND_BITS, clipSoundChain } from './clip-graph.ts'

const LOUDNESS_WITHIN = 0.5
const LOUDNESS_ROUNDS = 2

/** The limiter takes some of a gain back, so the framed file is measured and corrected, its picture untouched. */
export async function settleLoudness(
  ffmpeg: string,
  file: string,
  { loudness, truePeak }: Pick<ClipFramingSettings, 'loudness' | 'truePeak'>,
  options: ProgramRunOptions,
): Promise<void> {
  const louder = join(dirname(file), 'final.louder.partial.mp4')
  for (let round = 0; round < LOUDNESS_ROUNDS; round++) {
    const { lufs, peak } = await measureLoudness(ffmpeg, file, options)
    if (!Number.isFinite(lufs) || (Math.abs(lufs - loudness) <= LOUDNESS_WITHIN && peak <= truePeak)) return
    const args = argv`-y -v error ${mediaInput(file)} -map 0:v:0 -map 0:a:0 -c:v copy
      -af ${clipSoundChain(loudness - lufs, truePeak)} ${STEADY_AAC} -b:a ${CLIP_SOUND_BITS} -movflags +faststart ${louder}`
    await runToEnd("FFmpeg setting the Clip's loudness", ffmpeg, args, options)
    await moveOver(louder, file)
  }
}
