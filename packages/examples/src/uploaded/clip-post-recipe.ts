/*
 * Builds the Recipe that makes a Post of a Clip that was handed over finished. The Clip is taken
 * in and listened to, then framed upright with its words over it; an AI step writes the Post's
 * words from the transcript, and the checks and the upload close the Recipe. The publisher numbers
 * are read once and used by the framing and by the checks.
 */
import { CLIP_CHECKS_ACTION } from '@vellora/records/checks/steps/clip-checks.ts'
import {
  CLIP_FILES,
  CLIP_FRAMING_ACTION,
  CLIP_STEPS,
  CLIP_TAKE_ACTION,
  CLIP_TEXT_MARK,
} from '@vellora/records/footage/clip/clip-recipe.ts'
import {
  UPLOADED_TEXT_MARK,
  UPLOADED_WORDS_ACTION,
} from '@vellora/records/footage/uploaded/uploaded-video.ts'
import type { Recipe } from '@vellora/records/recipes/recipe.ts'
import { UPLOAD_ACTION, uploadReads } from '@vellora/records/steps/upload-step.ts'
import { type PipelineAbout, type SampleFileReader, sampleFields } from '../example-project.ts'
import { clipTextPrompt, uploadedTextSchema } from './words-prompts.ts'

/** A moment of a stream may be far shorter than a Reel that tells a story. */
const CLIP_MIN_SECONDS = 3

/** What makes a Post of a Clip that Snipwell handed over. */
export function clipPostRecipe(files: SampleFileReader, about: Pick<PipelineAbout, 'name'>): Recipe {
  // Two names are easily mixed up: words is what the listening step writes and the framing reads,
  // and text is what the AI writes for the Post.
  const { info, clip, words, transcript, framing, video, cover, text, report, upload } = CLIP_FILES
  // The framing gets its loudness, peak and size limit from here, and the checks get all the
  // fields. In the checks MIN_SECONDS is set after the spread, so the 3 seconds for a Clip win
  // over the number in the file, and a Clip of 4 seconds is long enough.
  const numbers = sampleFields(files, 'publisher/measured-checks.json')
  // Serves as the inputs of the upload step and as the source of its reads, so a file added here
  // reaches both.
  const uploaded = { report, video, cover, words: text }
  return {
    steps: [
      {
        id: CLIP_STEPS.clip,
        name: 'Clip',
        kind: 'built_in',
        does: 'Takes the Clip that Snipwell handed over.',
        settings: { action: CLIP_TAKE_ACTION },
        reads: [],
        writes: info,
      },
      {
        id: CLIP_STEPS.transcript,
        name: 'What was said',
        kind: 'built_in',
        does: 'Listens to the video and writes what is said in it.',
        settings: { action: UPLOADED_WORDS_ACTION, model: 'small' },
        reads: [clip],
        writes: words,
      },
      {
        id: CLIP_STEPS.framing,
        name: 'Framing',
        kind: 'built_in',
        does: 'Frames the Clip upright and writes what is said over it.',
        settings: {
          action: CLIP_FRAMING_ACTION,
          loudness: numbers.LOUDNESS,
          truePeak: numbers.MAX_TRUE_PEAK,
          maxMegabytes: numbers.MAX_MB,
        },
        reads: [clip, words],
        writes: framing,
      },
      {
        id: CLIP_STEPS.words,
        name: 'Words',
        kind: 'ai',
        does: "Writes a Clip Post's words, told what Snipwell knew of the Clip, and puts the Creator's Credit under every caption.",
        prompt: clipTextPrompt({ about }),
        settings: { clip: CLIP_TEXT_MARK, uploaded: UPLOADED_TEXT_MARK, schema: uploadedTextSchema() },
        reads: [transcript],
        writes: text,
      },
      {
        id: CLIP_STEPS.checks,
        name: 'Checks',
        kind: 'check',
        does: 'Holds a Clip Post to the rules, the Credit among them.',
        settings: { action: CLIP_CHECKS_ACTION, numbers: { ...numbers, MIN_SECONDS: CLIP_MIN_SECONDS } },
        reads: [video, text],
        writes: report,
      },
      {
        id: CLIP_STEPS.upload,
        name: 'Upload',
        kind: 'built_in',
        does: 'Sends the video and its cover to the online service.',
        settings: { action: UPLOAD_ACTION, inputs: uploaded },
        reads: uploadReads(uploaded),
        writes: upload,
      },
    ],
  }
}
