/*
 * Judges a finished storybook Reel by five Checks and writes them as one report. The step first
 * reads the files around the video and measures it, then gathers this in one Reel object that the
 * Checks share. Plan findings come from the reading itself; picture, sound, rules and look follow
 * in that order. The sound Check has to come before the look, which takes from it the lined-up
 * words and whether the word timings can be at fault. Findings are collected rather than thrown,
 * so one failed Check does not keep the later ones from running.
 */
import { join } from 'node:path'
import type { AiAccount } from '@vellora/records/accounts/ai-accounts.ts'
import { captionsBlame, checkCaptions } from '@vellora/records/checks/captions/caption-checks.ts'
import { parseShownCaptions } from '@vellora/records/checks/captions/shown-captions.ts'
import { checkOutcome, checksReport } from '@vellora/records/checks/checks.ts'
import { shotMoments } from '@vellora/records/checks/look/look-frames.ts'
import { withPipelineLook } from '@vellora/records/checks/look/look-settings.ts'
import {
  checkPipelineRules,
  type PostTextRules,
  readPostText,
} from '@vellora/records/checks/pipeline-rules.ts'
import {
  type ChecksStepSettings,
  parseChecksStep,
} from '@vellora/records/checks/steps/storybook-checks-step.ts'
import {
  checkLoudness,
  checkVideoFacts,
  SILENCE_LUFS,
  type VideoFacts,
} from '@vellora/records/checks/video-facts.ts'
import { fieldsOf, isString, recordsIn, valueRead } from '@vellora/records/core/parsed.ts'
import { sentence } from '@vellora/records/core/sentence.ts'
import type { RulesLook } from '@vellora/records/pipelines/pipeline-rules-look.ts'
import { readAgentCaptions } from '@vellora/records/posts/captions/agent-captions.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { PermanentStepFailure } from '../../../base/permanent-step-failure.ts'
import type { FfmpegPrograms } from '../../../programs/find-ffmpeg.ts'
import { stoppedError } from '../../../programs/program-failures.ts'
import { readJsonFile } from '../../../runner/read-json-file.ts'
import { inPostFolder } from '../../../runner/run-step.ts'
import type { StepContext, StepExecutor } from '../../../runner/run-types.ts'
import { readMade, settingsOf, usable, writeJson } from '../../../runner/step-io.ts'
import { readLibraryPlates } from '../../media-steps/library-pictures-step.ts'
import { removeEarlierLook } from '../ask-for-look.ts'
import { checkProgress } from '../checks-progress.ts'
import { hearVideo } from '../hear-video.ts'
import { measureVideo } from '../measure-video.ts'
import { lookAtVideo } from './look-at-video.ts'
import { holesIn, linedUp, listenToHoles } from './narration-holes.ts'
import { planAndSources } from './plan-and-sources.ts'
import { watchedPicture } from './watched-picture.ts'

type ChecksStepDeps = {
  readonly ffmpeg: FfmpegPrograms
  readonly rules: PostTextRules
  readonly pipelineLook: RulesLook['look']
  readonly ai: StepExecutor
  readonly account: AiAccount
}

/** A finished Reel with all that it is judged by. */
type Reel = Awaited<ReturnType<typeof readReel>> & {
  readonly ffmpeg: FfmpegPrograms
  readonly facts: VideoFacts
  readonly signal: AbortSignal
  readonly starting: (part: keyof typeof CHECK_PARTS) => void
}

/**
 * The parts of the work as checkProgress is told of them, each with the number of the Check it
 * belongs to. The weights add up to 25, of which the agent's look has 9 and hearing the video 6.
 * The keys are also the only names that `starting` accepts.
 */
const CHECK_PARTS = {
  plan: { check: 1, what: 'the plan and the pictures it names', weight: 1 },
  facts: { check: 2, what: "the video's size, frame rate and length", weight: 1 },
  black: { check: 2, what: 'looking for black frames', weight: 2 },
  loudness: { check: 3, what: 'measuring the loudness', weight: 1 },
  hear: { check: 3, what: 'hearing the video again', weight: 6 },
  gaps: { check: 3, what: 'listening to the words the transcript is missing', weight: 1 },
  rules: { check: 4, what: "the Pipeline's rules", weight: 1 },
  sheets: { check: 5, what: 'making sheets of frames', weight: 3 },
  look: { check: 5, what: 'the agent is looking at the video', weight: 9 },
}

/** The five Checks of a storybook Reel, written as one report. */
export function checksStep({ ffmpeg, rules, pipelineLook, ai, account }: ChecksStepDeps): StepExecutor {
  return async (step, context) => {
    const { signal } = context
    const settings = settingsOf(step, parseChecksStep)
    // The account is tested before any file is read or measured, so the wrong one costs no work.
    // The failure is a permanent one, since running the step again with the same account would end
    // here again.
    if (account !== 'claude') {
      throw new PermanentStepFailure(
        sentence(
          'Step "{id}" shows the AI sheets of frames of the finished video, and only Claude can look at one: Vellora does not pass pictures to Codex yet. Make this Post with Claude as the AI Account.',
          { id: step.id },
        ),
      )
    }
    if (signal.aborted) throw stoppedError()
    const starting = checkProgress(CHECK_PARTS, context.reportProgress)
    starting('plan')
    const read = await readReel(step, settings, context)
    // Runs once the Reel's files have been read, and before lookAtVideo makes new sheets. A step
    // that fails in readReel therefore never gets as far as removing the earlier look.
    await removeEarlierLook(context)
    const facts = await measureVideo(ffmpeg, read.video, signal, starting)
    const reel: Reel = { ...read, ffmpeg, facts, signal, starting }
    const { plan, post } = reel
    const { fps } = settings.rules

    const picture = await checkPicture(reel, settings)
    const { findings: sound, words, timingsCanChange } = await checkSound(reel, settings)
    starting('rules')
    const broken = checkPipelineRules(post, rules, [])
    // The Pipeline's own look settings are combined with the step's here, so lookAtVideo gets one
    // finished set. The `look` placed after `...reel` is this combined one.
    const look = withPipelineLook(settings.look, pipelineLook)
    const seen = await lookAtVideo(step, context, { ...reel, look, ai, fps, words, timingsCanChange })

    // The place in this list is the Check's number: plan is 1, picture 2, sound 3, rules 4 and
    // look 5. Changing the order would put findings under the wrong Check and its fixes.
    const outcomes = [plan.findings, picture, sound, broken, seen].map((findings, index) =>
      checkOutcome(index + 1, findings, settings.fixIn),
    )
    // An unreadable video has no length to place the shots in, so the report gets no moments for
    // it.
    const shots = facts.readable ? shotMoments(plan.shotFrames, fps, facts.seconds) : []
    await writeJson(context.output, checksReport(outcomes, [], shots))
  }
}

async function readReel(step: Step, { inputs, rules }: ChecksStepSettings, { postFolder }: StepContext) {
  // Paths are looked up by the name of the input, so a misspelt name is a type error. Each is
  // resolved in the Post's folder.
  const path = (input: keyof typeof inputs) => inPostFolder(postFolder, inputs[input])
  const plates = path('plates')
  const plan = await planAndSources({ layout: path('layout'), timings: path('timings'), plates }, rules)
  const captions = await readMade(postFolder, inputs.captions, 'the captions', parseShownCaptions)
  const script = await readJsonFile(path('script'), 'the script')
  const text = usable(
    readPostText(script),
    sentence('The script ({script}) cannot be checked against the rules:', { script: inputs.script }),
  )
  // These two fields are read leniently, unlike the text above: an author that is not a string
  // becomes an empty one, and captions that cannot be read become an empty object. Neither stops
  // the step.
  const { author, captions: written } = fieldsOf(script)
  const visual = await readJsonFile(path('visual'), 'the visual script')
  return {
    video: path('video'),
    work: join(postFolder, step.id, 'work'),
    plates,
    plan,
    captions,
    post: {
      ...text,
      author: isString(author) ? author : '',
      captions: valueRead(readAgentCaptions(written)) ?? {},
    },
    shots: recordsIn(fieldsOf(visual).shots),
  }
}

async function checkPicture(reel: Reel, { rules }: ChecksStepSettings) {
  const { facts } = reel
  const findings = checkVideoFacts(facts, rules)
  // Black frames can only be looked for in a video that opens. The early return keeps the findings
  // about the unreadable file, and it also narrows `facts` for the call below.
  if (!facts.readable) return findings
  // A result from readLibraryPlates means that the plates came from the library and were not
  // painted for this Reel. watchedPicture is told so through `standIns`.
  const standIns = (await readLibraryPlates(reel.plates)) !== undefined
  return [...findings, ...(await watchedPicture({ ...reel, facts, rules, standIns }))]
}

/** Check 3, and what the look has to know of the voice. */
async function checkSound(reel: Reel, { rules, transcriber, tolerance }: ChecksStepSettings) {
  const { facts, captions, plan, post, starting } = reel
  const { words: voice, narrationEnd } = plan
  const narration = { text: post.narration, seconds: narrationEnd }
  const measured = facts.readable ? facts.loudness : undefined
  // Becomes undefined for an unreadable video, for one without a measured loudness and for one at
  // or below SILENCE_LUFS. That one value then turns off both the transcription and the measuring
  // of holes.
  const loudness = measured !== undefined && measured > SILENCE_LUFS ? measured : undefined
  // The video is heard again only to compare it with the captions on screen, so without drawn
  // captions the slowest part of this Check is left out.
  const isHeard = loudness !== undefined && captions.drawn
  if (isHeard) starting('hear')
  const heard = isHeard ? await hearVideo({ ...reel, transcriber }) : undefined

  const { missingRun } = tolerance
  // Without a second hearing, only the voice's own timings are searched for holes. With it, a run
  // missing from either list counts, and holesIn drops the doubles.
  const found = holesIn(heard ? [voice, heard] : [voice], narration)
  // listenToHoles measures only holes of at least `missingRun` words, so this part is announced
  // only if there is one. With a `missingRun` of 3, holes of one and two words pass without it.
  if (found.some(({ words }) => words.length >= missingRun)) starting('gaps')
  const holes = await listenToHoles(found, { ...reel, loudness, missingRun })
  const options = { tolerance, narrationEnd, voice, script: [post.narration], holes }
  // The two lists are lined up separately: the heard words, with the spelling "heard", are
  // compared with the captions, and the voice's words, with the spelling "narration", go on to the
  // look. Quiet holes stay unfilled in both, so words that were not spoken are not made up.
  // checkLoudness gets the full `facts`, so a silent video is still judged there.
  return {
    findings: [
      ...checkLoudness(facts, rules),
      ...checkCaptions(heard && linedUp(heard, narration, holes, 'heard'), captions, rules, options),
    ],
    words: linedUp(voice, narration, holes, 'narration'),
    timingsCanChange: captionsBlame(options) === 'timings',
  }
}
