import { dirname, join } from 'node:path'
import { clamp } from '@vellora/records/core/clamp.ts'
import { mediaInput } from '@vellora/records/core/media-input.ts'
import { isWording, sentence } from '@vellora/records/core/sentence.ts'
import { TALKING_FILES, type TalkingPlan } from '@vellora/records/footage/talking/talking.ts'
import { editTalkingPlan, talkingEditsOf } from '@vellora/records/footage/talking/talking-edits.ts'
import { type KeptRecord, talkingKept } from '@vellora/records/footage/talking/talking-kept.ts'
import { readTalkingPlan } from '@vellora/records/footage/talking/talking-plan.ts'
import {
  talkingSpelled,
  talkingTimeline,
  talkingVoiceStarts,
} from '@vellora/records/footage/talking/talking-timeline.ts'
import { UPLOADED_FORMAT } from '@vellora/records/footage/uploaded/uploaded-fit.ts'
import type { HeardWord } from '@vellora/records/timings/word-timings.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { tryReadJson } from '../../files/json-file.ts'
import { argv } from '../../programs/argv.ts'
import { usualColours } from '../../programs/fill-frame.ts'
import type { FfmpegPrograms } from '../../programs/find-ffmpeg.ts'
import { probeMedia } from '../../programs/probe-media.ts'
import { runToEnd } from '../../programs/run-to-end.ts'
import { readJsonFile } from '../../runner/read-json-file.ts'
import { inPostFolder } from '../../runner/run-step.ts'
import type { StepContext, StepExecutor } from '../../runner/run-types.ts'
import { usable, writeJson } from '../../runner/step-io.ts'
import { CUT_TIMEOUT_MS, cutFilterGraph, quietStretches } from './talking-cut-sound.ts'
import { readClipWords } from './talking-plan-step.ts'

/** Cuts a clip to its edit plan, and writes beside the cut what is said when, and what was kept. */
export function talkingCutStep({ ffmpeg }: { readonly ffmpeg: FfmpegPrograms }): StepExecutor {
  return async ({ id }, context) => {
    const { inputs, output, postFolder, signal, fixes, recordNote } = context
    const [clip, wordsFile, planFile] = inputs
    if (clip === undefined || wordsFile === undefined || planFile === undefined) {
      throw new PermanentStepFailure(
        sentence('Step "{id}" reads the clip, what was said in it and the edit plan.', { id }),
      )
    }
    const heard = await readClipWords(wordsFile)
    const plan = await readEditedPlan(planFile, heard, fixes, recordNote)
    const quiet = await quietStretches(ffmpeg, clip, signal)
    const words = talkingVoiceStarts(talkingSpelled(heard, plan), quiet)
    const timeline = talkingTimeline(words, plan, quiet)
    if (timeline.pieces.length === 0) {
      throw new PermanentStepFailure('The edit plan keeps no words, so there is nothing to cut.')
    }
    await writeJson(join(dirname(output), 'timeline.json'), timeline)
    const passedOver = await tryReadJson(inPostFolder(postFolder, TALKING_FILES.passedOver))
    await writeJson(join(dirname(output), 'kept.json'), {
      ...talkingKept(words, plan, quiet),
      ...(isWording(passedOver) && { passedOver }),
    } satisfies KeptRecord)
    const { video } = await probeMedia(ffmpeg.ffprobe, clip, { signal, timeoutMs: CUT_TIMEOUT_MS })
    // A phone's uneven, slow or slow-motion rate becomes one that a Post may have.
    const fps = clamp(video?.fps ?? 0, UPLOADED_FORMAT.minFps, UPLOADED_FORMAT.maxFps)
    const args = argv`-y -v error ${mediaInput(clip)} -filter_complex ${cutFilterGraph(timeline.pieces, fps, usualColours(video))} -map [v] -map [a]
      -c:v libx264 -crf 18 -preset medium -pix_fmt yuv420p -c:a aac -b:a 192k -movflags +faststart ${output}`
    await runToEnd('Cutting the clip', ffmpeg.ffmpeg, args, { signal, timeoutMs: CUT_TIMEOUT_MS })
  }
}

/** The AI's plan with the changes that the Member asked for in Redos. */
export async function readEditedPlan(
  planFile: string,
  words: readonly HeardWord[],
  fixes: StepContext['fixes'],
  recordNote?: StepContext['recordNote'],
): Promise<TalkingPlan> {
  const read = readTalkingPlan(await readJsonFile(planFile, 'the edit plan'), words)
  const planned = usable(read, 'The edit plan cannot be used:')
  const { plan, refused } = editTalkingPlan(planned, words, talkingEditsOf(fixes))
  if (refused.length > 0) {
    const changes = refused.length === 1 ? 'One change' : `${refused.length} changes`
    const problems = refused.flatMap(edit => edit.problems).join(' ')
    await recordNote?.(`${changes} to what Vellora kept could not be made: ${problems}`)
  }
  return plan
}
