import type { Blueprint } from '@vellora/records/blueprint/blueprint.ts'
import type { ReadResult } from '@vellora/records/core/parsed.ts'
import { sentence } from '@vellora/records/core/sentence.ts'
import { readCutList } from '@vellora/records/steps/cut-list.ts'
import { parseCutFootageStep } from '@vellora/records/steps/fresh-steps.ts'
import type { FfmpegPrograms } from '../../../programs/find-ffmpeg.ts'
import { runToEnd } from '../../../programs/run-to-end.ts'
import { readJsonFile } from '../../../runner/read-json-file.ts'
import { inPostFolder } from '../../../runner/run-step.ts'
import type { StepExecutor } from '../../../runner/run-types.ts'
import { ReadAnswerRefused } from '../../../runner/step-failures.ts'
import { cutArguments } from './cut-arguments.ts'
import { footageIn } from './footage-files.ts'
import { framedOnSubject } from './framed-on-subject.ts'
import { freshValue, stepSentences } from './fresh-problems.ts'

const CUT_TIMEOUT_MS = 30 * 60_000

/**
 * Cuts the Member's footage into one clip of the Blueprint's size, by cuts in the step's settings or in an AI's cut
 * list.
 */
export function cutFootageStep(ffmpeg: FfmpegPrograms, blueprint?: Pick<Blueprint, 'size'>): StepExecutor {
  const size = blueprint && { width: blueprint.size[0], height: blueprint.size[1] }
  return async (step, { postFolder, output, signal }) => {
    const settings = freshValue(step, parseCutFootageStep(step))

    /** An AI that wrote the cuts is asked again, with the problems. */
    function accepted<Value>(read: ReadResult<Value>): Value {
      if (read.ok || 'cuts' in settings) return freshValue(step, read)
      const { cutList } = settings
      const lead = sentence('cannot cut by {file}:', { file: cutList })
      throw new ReadAnswerRefused(stepSentences(step, read.problems, lead), cutList, read.problems)
    }

    const cuts =
      'cuts' in settings
        ? settings.cuts
        : accepted(
            readCutList(await readJsonFile(inPostFolder(postFolder, settings.cutList), 'the cut list')),
          )
    const footage = await footageIn(inPostFolder(postFolder, settings.footage), ffmpeg, signal)
    const args = accepted(
      cutArguments(await framedOnSubject(cuts, footage, ffmpeg, signal, size), footage, output, size),
    )
    await runToEnd('FFmpeg', ffmpeg.ffmpeg, args, { signal, timeoutMs: CUT_TIMEOUT_MS })
  }
}
