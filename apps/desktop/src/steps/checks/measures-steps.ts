/*
 * Builds the two steps that measure newly made sound or video by code and write a report of
 * findings. Each one reads its settings, measures its first input, judges the numbers and writes
 * JSON to the step's output. A file that cannot be opened becomes a single must-fix finding, so
 * the report is written in that case too.
 */
import type { SoundKind } from '@vellora/records/checks/code-measures.ts'
import {
  judgeCuts,
  judgePicture,
  judgeSound,
  type MeasureFinding,
  measuresReport,
} from '@vellora/records/checks/step-measures.ts'
import {
  parsePictureMeasuresStep,
  parseSoundMeasuresStep,
  readCutGrid,
} from '@vellora/records/checks/steps/measures-steps.ts'
import type { FfmpegPrograms } from '../../programs/find-ffmpeg.ts'
import { orUnreadable } from '../../programs/program-failures.ts'
import { readJsonFile } from '../../runner/read-json-file.ts'
import type { StepExecutor } from '../../runner/run-types.ts'
import { atStep, settingsOf, usable, writeJson } from '../../runner/step-io.ts'
import { measurePicture, measureSound } from './measures.ts'

/** Measures the voice or music that was just made for silence and clipping. */
export function soundMeasuresStep(ffmpeg: FfmpegPrograms): StepExecutor {
  return async (step, { inputs: [file = ''], output, signal }) => {
    const { sound } = settingsOf(step, parseSoundMeasuresStep)
    const measured = await orUnreadable(signal, () => measureSound(ffmpeg, file, sound, signal))
    await writeJson(
      output,
      measuresReport(measured ? judgeSound(measured, sound) : [unreadableFinding(sound)]),
    )
  }
}

/** Measures the video that was just made for a black, frozen or blurred picture, and for cuts off the beat. */
export function pictureMeasuresStep(ffmpeg: FfmpegPrograms): StepExecutor {
  return async (step, { inputs: [file = '', gridFile = ''], output, signal }) => {
    const { rules, cuts } = settingsOf(step, parsePictureMeasuresStep)
    // The second input is needed only when the settings hold `cuts`; without them `gridFile` may
    // be missing and is never read.
    const grid = cuts && usable(readCutGrid(await readJsonFile(gridFile, 'the Beat grid')), atStep(step.id))
    const measured = await orUnreadable(signal, () => measurePicture(ffmpeg, file, signal))
    // Catches only a file that could not be read. The string `noPicture` is truthy, so it passes
    // on to `judgePicture`.
    if (!measured) return writeJson(output, measuresReport([unreadableFinding('video')]))

    // Cuts are judged only with settings, a grid and a picture to go by. The frame rate is the
    // measured one, spread last so that it wins over any in the settings.
    const offBeat =
      cuts && grid && measured !== 'noPicture'
        ? judgeCuts(measured.cuts, grid, { ...cuts, fps: measured.fps })
        : []
    await writeJson(output, measuresReport([...judgePicture(measured, rules), ...offBeat]))
  }
}

function unreadableFinding(what: SoundKind | 'video'): MeasureFinding {
  // Nothing was measured, so the finding goes under a fixed measure: `black` for a video,
  // `silence` for a voice or music.
  return {
    measure: what === 'video' ? 'black' : 'silence',
    kind: 'must-fix',
    problem: `The ${what} cannot be opened (it may be damaged or cut short).`,
    fix: `Make the ${what} again.`,
  }
}
