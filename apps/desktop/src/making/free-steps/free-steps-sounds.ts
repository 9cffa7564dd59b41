/*
 * Measures the sound files that earlier steps left in the Post's folder and returns what is wrong
 * with them, marked with the step that made each. Steps without a usable sound file are passed
 * over silently, while a failed measurement goes to the log.
 */
import { type FreeStepsFound, soundMadeBy } from '@vellora/records/builds/free-steps.ts'
import { judgeSound } from '@vellora/records/checks/step-measures.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { messageOf } from '../../base/error-message.ts'
import { isFileOnDisk } from '../../files/is-file.ts'
import type { FfmpegPrograms } from '../../programs/find-ffmpeg.ts'
import { inPostFolder } from '../../runner/run-step.ts'
import type { RunGate } from '../../runner/run-types.ts'
import { measureSound } from '../../steps/checks/measures.ts'

const SOUND_FILE = /\.(?:mp3|wav|m4a|aac|flac|ogg|opus)$/i

type SoundFinding = NonNullable<FreeStepsFound['measures']>[number]

/** Finds silence and clipping in the voices and music that the steps have made. */
export async function soundsMadeBefore(
  steps: readonly Step[],
  { folder, signal }: Pick<RunGate, 'folder' | 'signal'>,
  ffmpeg: FfmpegPrograms,
  log: (line: string) => void,
): Promise<readonly SoundFinding[]> {
  const findings: SoundFinding[] = []
  for (const step of steps) {
    const kind = soundMadeBy(step)
    const file = inPostFolder(folder, step.writes)
    // The disk is asked last, after the two cheap tests. A step that has not run yet has no file
    // and is no finding.
    if (!kind || !SOUND_FILE.test(file) || !(await isFileOnDisk(file))) continue
    // The try sits inside the loop, so one unreadable file doesn't end the measuring of the
    // others.
    try {
      const sound = await measureSound(ffmpeg, file, kind, signal)
      findings.push(...judgeSound(sound, kind).map(finding => ({ ...finding, step: step.id })))
    } catch (error) {
      log(`The ${kind} made by step "${step.id}" could not be measured: ${messageOf(error)}`)
    }
  }
  return findings
}
