import { basename } from 'node:path'
import { isPositive } from '@vellora/records/core/parsed.ts'
import { sentence } from '@vellora/records/core/sentence.ts'
import {
  type MusicBrief,
  musicSeconds,
  readMusicBrief,
} from '@vellora/records/steps/tools/elevenlabs-music.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import type { FfmpegPrograms } from '../../programs/find-ffmpeg.ts'
import { probeMedia } from '../../programs/probe-media.ts'
import { readJsonFile } from '../../runner/read-json-file.ts'
import type { StepPlace } from '../../runner/run-types.ts'
import { atStep, usable } from '../../runner/step-io.ts'

// A step that makes the music under a voice reads two files: the brief, then the voice.

export async function briefOf(stepId: string, { inputs: [brief = ''] }: StepPlace): Promise<MusicBrief> {
  return usable(readMusicBrief(await readJsonFile(brief, 'the brief')), atStep(stepId))
}

/** How long the music has to be: the voice, and a tail after it. */
export async function bedSeconds(
  stepId: string,
  { inputs: [, voice = ''], signal }: StepPlace,
  { ffprobe }: FfmpegPrograms,
  tailSeconds: number,
): Promise<number> {
  const { audio } = await probeMedia(ffprobe, voice, { signal })
  if (audio && isPositive(audio.seconds)) return musicSeconds(audio.seconds, tailSeconds)
  throw new PermanentStepFailure(
    sentence(
      'Step "{id}": {file} has no sound with a length, so the music cannot be made as long as the voice.',
      { id: stepId, file: basename(voice) },
    ),
  )
}
