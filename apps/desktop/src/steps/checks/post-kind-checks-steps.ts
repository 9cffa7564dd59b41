/*
 * Builds the executors that check finished Posts of several kinds: Clips, uploaded videos,
 * kinetic, lyric and motion promo videos. Each factory takes its dependencies once and returns a
 * function that parses the step's settings, measures the video, reads the words or plan that go
 * with it and writes one JSON report. The Clip and uploaded kinds take their files from the
 * positional inputs and share numbersOf and checkUploadedVideo; the other three find theirs
 * through paths in the parsed settings. The executors keep no state between runs.
 */
import {
  checkPipelineRules,
  type PostText,
  type PostTextRules,
} from '@vellora/records/checks/pipeline-rules.ts'
import { clipChecksReport } from '@vellora/records/checks/steps/clip-checks.ts'
import { kineticChecksReport, parseKineticChecks } from '@vellora/records/checks/steps/kinetic-checks.ts'
import { lyricChecksReport, parseLyricChecks } from '@vellora/records/checks/steps/lyric-checks.ts'
import {
  motionPromoChecksReport,
  parseMotionPromoChecks,
} from '@vellora/records/checks/steps/motion-promo-checks.ts'
import { pictureText } from '@vellora/records/checks/steps/picture-and-story-checks.ts'
import {
  checkUploadedVideo,
  readUploadedRules,
  uploadedChecksReport,
} from '@vellora/records/checks/steps/uploaded-checks.ts'
import { readVersionWords, type VersionWords } from '@vellora/records/checks/words/version-words.ts'
import { asSentence, sentence } from '@vellora/records/core/sentence.ts'
import type { Clip } from '@vellora/records/footage/clip/clip.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { tryReadJson } from '../../files/json-file.ts'
import type { FfmpegPrograms } from '../../programs/find-ffmpeg.ts'
import { readJsonFile } from '../../runner/read-json-file.ts'
import { inPostFolder } from '../../runner/run-step.ts'
import type { StepExecutor } from '../../runner/run-types.ts'
import { settingsOf, usable, writeJson } from '../../runner/step-io.ts'
import { measureVideo } from './measure-video.ts'

// These Check steps measure the finished video and hold the Post's words to the Pipeline's rules. None asks an AI.

const LYRIC_TIMINGS = 'timings/lyrics.json'

export type VideoChecksDeps = { readonly ffmpeg: FfmpegPrograms; readonly rules: PostTextRules }

export type ClipChecksDeps = VideoChecksDeps & {
  /** The Clip that the Post was made from. */
  readonly clip?: { readonly credit: Pick<Clip['credit'], 'creator'> } | undefined
}

/**
 * A missing Clip is reported when the step runs, not when it is built, so a recipe can be put
 * together without one. Settings, Clip and inputs are all settled before the video is measured, so
 * a step that cannot succeed fails before the slow work.
 */
export function clipChecksStep({ ffmpeg, rules, clip }: ClipChecksDeps): StepExecutor {
  return async (step, { inputs: [video, wordsFile], output, signal }) => {
    const numbers = numbersOf(step)
    if (!clip) {
      throw new PermanentStepFailure(
        sentence(
          'Step "{id}" holds a Clip Post to the Credit rule, and this Post was not made from a Clip: there is no Creator to name.',
          { id: step.id },
        ),
      )
    }
    // The inputs count by position: the video first, the words second. With only the video the
    // message says "one file", and with neither it says "nothing".
    if (video === undefined || wordsFile === undefined) {
      throw new PermanentStepFailure(
        sentence(`Step "{id}" reads the framed video and the Post's words, and reads {value}.`, {
          id: step.id,
          value: asSentence(video === undefined ? 'nothing' : 'one file'),
        }),
      )
    }
    const facts = await measureVideo(ffmpeg, video, signal)
    const words = usable(
      readVersionWords(await readJsonFile(wordsFile, "the Post's words")),
      sentence(`Step "{id}": the Post's words cannot be read:`, { id: step.id }),
    )
    // The Creator's name is added in a new object, because `rules` is shared by each run of this
    // executor and must not keep one Clip's credit.
    const wordFindings = checkPipelineRules(clipText(words), { ...rules, credit: clip.credit.creator }, [])
    await writeJson(output, clipChecksReport(checkUploadedVideo(facts, numbers), wordFindings))
  }
}

export function uploadedChecksStep({ ffmpeg }: Pick<VideoChecksDeps, 'ffmpeg'>): StepExecutor {
  return async (step, { inputs: [video], output, signal }) => {
    // Only a literal `true` makes the video silent; a missing setting or the string "true" does
    // not. The flag is spread last, so it wins over a field of the same name in the numbers.
    const rules = { ...numbersOf(step), isSilent: step.settings.silent === true }
    if (video === undefined)
      throw new PermanentStepFailure(
        sentence('Step "{id}" reads the video, and reads nothing.', { id: step.id }),
      )
    const facts = await measureVideo(ffmpeg, video, signal)
    await writeJson(output, uploadedChecksReport(checkUploadedVideo(facts, rules), step.id))
  }
}

export function kineticChecksStep({ ffmpeg, rules }: VideoChecksDeps): StepExecutor {
  return async (step, { postFolder, output, signal }) => {
    // The settings are parsed first because they name the files: both the video and the beat sheet
    // are looked up in the Post's folder through `checks.inputs`.
    const checks = settingsOf(step, parseKineticChecks)
    const facts = await measureVideo(ffmpeg, inPostFolder(postFolder, checks.inputs.video), signal)
    const sheet = await readJsonFile(inPostFolder(postFolder, checks.inputs.sheet), 'the beat sheet')
    await writeJson(output, kineticChecksReport(facts, checks, sheet, rules))
  }
}

export function lyricChecksStep({ ffmpeg, rules }: VideoChecksDeps): StepExecutor {
  return async (step, { postFolder, output, signal }) => {
    const checks = settingsOf(step, parseLyricChecks)
    const facts = await measureVideo(ffmpeg, inPostFolder(postFolder, checks.inputs.video), signal)
    const plan = await readJsonFile(inPostFolder(postFolder, checks.inputs.plan), 'the line plan')
    // The timings count only if the step lists them among its reads. Without that, `lyrics` stays
    // undefined even when the file is in the folder, so a leftover file cannot change the report.
    const lyrics = step.reads.includes(LYRIC_TIMINGS)
      ? await tryReadJson(inPostFolder(postFolder, LYRIC_TIMINGS))
      : undefined
    await writeJson(output, lyricChecksReport({ facts, checks, plan, lyrics, pipelineRules: rules }))
  }
}

export function motionPromoChecksStep({ ffmpeg, rules }: VideoChecksDeps): StepExecutor {
  return async (step, { postFolder, output, signal }) => {
    const checks = settingsOf(step, parseMotionPromoChecks)
    const facts = await measureVideo(ffmpeg, inPostFolder(postFolder, checks.inputs.video), signal)
    // The script goes on as tryReadJson returns it. It is not passed through usable here, so
    // judging its content is left to the report.
    const script = await tryReadJson(inPostFolder(postFolder, checks.inputs.script))
    await writeJson(output, motionPromoChecksReport({ facts, checks, script, pipelineRules: rules }))
  }
}

/**
 * Parses only the `numbers` part of the settings. Going through settingsOf gives Clip and uploaded
 * steps the same handling of settings as the other kinds.
 */
function numbersOf(step: Step) {
  return settingsOf(step, ({ settings }) => readUploadedRules(settings.numbers))
}

/** A Clip has no quote, and its YouTube description stands for the narration. */
function clipText(words: VersionWords): PostText {
  // With an empty list of pictures, the text from pictureText comes from the words alone. The
  // description is then set twice, as itself and as the narration, so the rules get the same text
  // in both places.
  const { description } = words
  return { ...pictureText({ pictures: [] }, words), narration: description, description }
}
