/*
 * Judges a Post of pictures by five Checks and writes one report. It reads the manifest and the
 * words, then the picture files, measures a video if there is one, and leaves the AI's look for
 * last because it needs files that can be shown. Faults in the Post are collected as findings and
 * do not stop the run. An Account that cannot look, or a manifest and settings that disagree about
 * a video, makes the step fail instead.
 */
import { dirname, join } from 'node:path'
import { checksReport } from '@vellora/records/checks/checks.ts'
import { checkPictureLookAtUnreadable } from '@vellora/records/checks/picture-look.ts'
import {
  checkPictureFacts,
  checkPictureRules,
  checkPictureSources,
  checkPictureText,
  pictureOutcome,
} from '@vellora/records/checks/steps/picture-and-story-checks.ts'
import {
  type PictureChecksSettings,
  parsePictureChecksStep,
} from '@vellora/records/checks/steps/picture-checks-step.ts'
import { checkStoryVideoFacts } from '@vellora/records/checks/steps/story-video-checks.ts'
import { readVersionWords } from '@vellora/records/checks/words/version-words.ts'
import { type MadePictures, parseMadePictures } from '@vellora/records/compositions/pictures/made-pictures.ts'
import { sentence } from '@vellora/records/core/sentence.ts'
import { sumOf } from '@vellora/records/core/sums.ts'
import type { RulesLook } from '@vellora/records/pipelines/pipeline-rules-look.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { stoppedError } from '../../programs/program-failures.ts'
import { inPostFolder } from '../../runner/run-step.ts'
import type { StepExecutor } from '../../runner/run-types.ts'
import { readMade, settingsOf, writeJson } from '../../runner/step-io.ts'
import { removeEarlierLook } from './ask-for-look.ts'
import { checkProgress } from './checks-progress.ts'
import { lookAtPictures } from './look-at-pictures.ts'
import { measureVideo } from './measure-video.ts'
import { readPictureFile, readVideoFile } from './picture-files.ts'
import type { VideoChecksDeps } from './post-kind-checks-steps.ts'

/**
 * Listed in the order in which they run. Each weight is a share of the progress, and `sheets` and
 * `look` both count as Check 5.
 */
const PARTS = {
  files: { check: 1, what: 'the pictures and their files', weight: 1 },
  video: { check: 2, what: 'the video', weight: 3 },
  text: { check: 3, what: 'the words on the pictures', weight: 1 },
  rules: { check: 4, what: "the Pipeline's rules", weight: 1 },
  sheets: { check: 5, what: 'making the pictures smaller for the agent', weight: 2 },
  look: { check: 5, what: 'the agent is looking at the pictures', weight: 8 },
}

export type PictureChecksDeps = VideoChecksDeps & {
  readonly pipelineLook: RulesLook['look']
  readonly ai: StepExecutor
  readonly account: 'claude' | 'codex'
}

/** Judges a picture Post, or a Story with its video, by the five Checks. */
export function pictureChecksStep(deps: PictureChecksDeps): StepExecutor {
  const { ffmpeg, pipelineLook, ai } = deps
  return async (step, context) => {
    const { postFolder, output, signal } = context
    const settings = settingsOf(step, parsePictureChecksStep)
    const { rules, inputs, fixIn } = settings
    // Refused before any file is read, so that a wrong Account costs no measuring.
    if (deps.account !== 'claude') throw onlyClaudeLooks(step)
    if (signal.aborted) throw stoppedError()
    const starting = checkProgress(PARTS, context.reportProgress)

    starting('files')
    const made = await readMade(
      postFolder,
      inputs.pictures,
      "the pictures' manifest",
      parseMadePictures,
      'checked',
    )
    const words = await readMade(postFolder, inputs.words, "the Post's words", readVersionWords, 'checked')
    assertVideoAgrees(step, settings, made)
    // Called ahead of the choice whether the AI looks, so it also happens when the pictures cannot
    // be shown and no new look is made.
    await removeEarlierLook(context)
    // File names in the manifest are relative to the manifest's own folder: `picture-1.jpg` named
    // in `picture/pictures.json` is `picture/picture-1.jpg` in the Post.
    const beside = (file: string) => join(dirname(inPostFolder(postFolder, inputs.pictures)), file)
    const pictures = made.pictures.map(({ file, says = '' }) => ({ path: beside(file), says }))
    // `Promise.all` keeps the order of the manifest, so each entry of `files` has the same place
    // as its picture.
    const files = await Promise.all(pictures.map(({ path }) => readPictureFile(path)))
    await context.recordSize({
      unit: 'bytes',
      count: sumOf(files.map(file => (file.there ? file.bytes : 0))),
    })

    const videoPath = made.video && beside(made.video.file)
    const videoFile = videoPath ? await readVideoFile(videoPath) : undefined
    // A video that is gone is not measured and leaves Check 2 without video findings; Check 1
    // reports it. One that is cut short is measured, comes back as unreadable and fails Check 2 as
    // well. Only the `facts` part moves the progress, since the later parts belong to the same
    // Check.
    const facts =
      videoPath && videoFile?.there
        ? await measureVideo(ffmpeg, videoPath, signal, part => part === 'facts' && starting('video'))
        : undefined
    const video = videoPath && facts?.readable ? { path: videoPath, seconds: facts.seconds } : undefined
    const videoFindings = facts && rules.video ? checkStoryVideoFacts(facts, rules.video) : []

    starting('text')
    const textFindings = checkPictureText(made, rules)
    starting('rules')
    const ruleFindings = checkPictureRules(made, words, deps.rules)
    // One bad file is enough to skip the AI. For a Story the video must be readable too, even when
    // its still picture is fine; a Post without a video passes that half at once.
    const canBeSeen = files.every(file => file.there && file.jpeg) && (!made.video || video)
    const looked = { settings, pipelineLook, ai, ffmpeg: ffmpeg.ffmpeg, pictures, video, words, starting }
    const lookFindings = canBeSeen
      ? await lookAtPictures(step, context, looked)
      : checkPictureLookAtUnreadable()

    // The place in this list is the number of the Check, index 0 being Check 1, so the order must
    // match `PARTS`. Whether the Post has a video goes by the manifest, not by whether the file
    // could be read.
    const outcomes = [
      checkPictureSources(made, files, videoFile),
      [...checkPictureFacts(files, rules), ...videoFindings],
      textFindings,
      ruleFindings,
      lookFindings,
    ].map((findings, index) => pictureOutcome(index + 1, findings, fixIn, made.video !== undefined))
    await writeJson(output, checksReport(outcomes))
  }
}

function onlyClaudeLooks({ id }: Step): PermanentStepFailure {
  return new PermanentStepFailure(
    sentence(
      'Step "{id}" shows the AI the pictures of the Post, and only Claude can look at one: Vellora does not pass pictures to Codex yet. Make this Post with Claude as the AI Account.',
      { id },
    ),
  )
}

/** The step has numbers for a video exactly when the Post has one. */
function assertVideoAgrees({ id }: Step, { rules, inputs }: PictureChecksSettings, made: MadePictures): void {
  // Without numbers `videoFindings` would be empty, and the video would go unjudged in Check 2
  // without a word.
  if (made.video && !rules.video) {
    throw new PermanentStepFailure(
      sentence(
        "The pictures' manifest ({pictures}) names a video, but the Checks step ({id}) has no video numbers in measured (FPS, MIN_SECONDS, MAX_SECONDS, VIDEO_MAX_MB) to hold it to.",
        { pictures: inputs.pictures, id },
      ),
    )
  }
  // The opposite case: with no video named nothing is measured, so the Story's numbers would never
  // be applied.
  if (rules.video && !made.video) {
    throw new PermanentStepFailure(
      sentence(
        "The Checks step ({id}) holds a video to a Story's numbers, but the pictures' manifest ({pictures}) names no video.",
        { id, pictures: inputs.pictures },
      ),
    )
  }
}
