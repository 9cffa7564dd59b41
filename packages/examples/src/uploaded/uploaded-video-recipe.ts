/*
 * Builds the Recipe for a video that somebody finished themselves, so it has no steps that plan or
 * draw. The video is taken in and listened to, an AI step writes the Post's words, and the checks
 * and the upload follow. Whether the AI can see pictures changes that one AI step: its prompt and
 * the files it reads are both made from canLook.
 */
import { UPLOADED_FORMAT } from '@vellora/records/footage/uploaded/uploaded-fit.ts'
import {
  UPLOADED_CHECKS_ACTION,
  UPLOADED_FILES,
  UPLOADED_STEPS,
  UPLOADED_TEXT_MARK,
  UPLOADED_VIDEO_ACTION,
  UPLOADED_WORDS_ACTION,
} from '@vellora/records/footage/uploaded/uploaded-video.ts'
import type { Recipe } from '@vellora/records/recipes/recipe.ts'
import { UPLOAD_ACTION, uploadReads } from '@vellora/records/steps/upload-step.ts'
import { type SampleFileReader, sampleFields } from '../example-project.ts'
import { type UploadedAbout, uploadedTextPrompt, uploadedTextSchema } from './words-prompts.ts'

/** What makes a Post of a video that somebody finished themselves. */
export function uploadedVideoRecipe(
  files: SampleFileReader,
  {
    canLook,
    about,
  }: {
    /** Whether the AI can be shown pictures. */
    readonly canLook: boolean
    /**
     * Goes to the prompt of the words step alone; the other steps are the same whoever the video
     * is for.
     */
    readonly about: UploadedAbout
  },
): Recipe {
  // The listening step writes words and the AI step writes text. The sheet holds the frames to
  // look at and is read only when canLook is true, since an AI without sight could do nothing with
  // it.
  const { info, video, cover, sheet, words, transcript, text, report, upload } = UPLOADED_FILES
  // These two are used just for the sentence that describes the checks. Changing them here would
  // not change what is measured, as the checks step is given the publisher numbers and not these.
  const { minFps, maxFps } = UPLOADED_FORMAT
  // The Post's words go in under the name words, though their path is called text here. The upload
  // step takes its inputs and its reads from this one object, so neither can name a file that the
  // other lacks.
  const uploaded = { report, video, cover, words: text }
  // Each step reads what an earlier one has written, so the listening comes before the words, and
  // the checks before the upload, which sends their report along.
  return {
    steps: [
      {
        id: UPLOADED_STEPS.video,
        name: 'Your video',
        kind: 'built_in',
        does: 'Takes your finished video into the Post (one that is not 9:16 is fitted upright first: a taller one is trimmed a little, any other is put over a blurred copy of itself), reads its length, size and sound, and takes the frames the agent looks at',
        settings: { action: UPLOADED_VIDEO_ACTION },
        reads: [],
        writes: info,
      },
      {
        id: UPLOADED_STEPS.transcript,
        name: 'What was said',
        kind: 'built_in',
        does: 'Listens to the video and writes what is said in it',
        settings: { action: UPLOADED_WORDS_ACTION, model: 'small' },
        reads: [video],
        writes: words,
      },
      {
        id: UPLOADED_STEPS.words,
        name: 'Words',
        kind: 'ai',
        does: 'Reads what is said in the video and looks at its frames, and writes the title, the description and the caption and hashtags of every platform',
        prompt: uploadedTextPrompt({ canLook, about }),
        settings: { uploaded: UPLOADED_TEXT_MARK, schema: uploadedTextSchema() },
        reads: [transcript, ...(canLook ? [sheet] : [])],
        writes: text,
      },
      {
        id: UPLOADED_STEPS.checks,
        name: 'Checks',
        kind: 'check',
        does: `Checks that the video is upright 9:16 at ${minFps} to ${maxFps} frames a second, and its length, file size and sound against the Pipeline's publisher numbers; the Checks that need steps nobody made here do not apply`,
        settings: {
          action: UPLOADED_CHECKS_ACTION,
          numbers: sampleFields(files, 'publisher/measured-checks.json'),
        },
        reads: [video],
        writes: report,
      },
      {
        id: UPLOADED_STEPS.upload,
        name: 'Upload',
        kind: 'built_in',
        does: 'Sends the video and its cover to the online service; the agent picks the cover from frames of the video, and the Post is Scheduled once the service has confirmed the files',
        settings: { action: UPLOAD_ACTION, inputs: uploaded },
        reads: uploadReads(uploaded),
        writes: upload,
      },
    ],
  }
}
