/*
 * Builds the Recipe of a Story, as a picture or as a short video. Either way it has four steps: an
 * AI step writes the words, a built-in step draws them, the checks judge the result, and the
 * upload sends it. The kind picks the last three steps, while the words step and the drawing
 * settings are shared, so both kinds look alike. The step ids come from STORY_STEPS, which also
 * names the owners that the checks refer to.
 */
import { STORY_VIDEO_RULES } from '@vellora/records/checks/steps/story-video-checks.ts'
import { PICTURE_SIZES } from '@vellora/records/compositions/pictures/post-pictures.ts'
import { QUOTE_PICTURE_ACTION } from '@vellora/records/compositions/pictures/quote-picture.ts'
import { STORY_STEPS, STORY_VIDEO_ACTION } from '@vellora/records/compositions/story-video.ts'
import type { StoryKind } from '@vellora/records/posts/pipeline-format.ts'
import type { Recipe, Step } from '@vellora/records/recipes/recipe.ts'
import { EXAMPLE_PICTURE_UPLOAD_INPUTS } from '@vellora/records/steps/upload-pictures-step.ts'
import { EXAMPLE_UPLOAD_INPUTS, UPLOAD_ACTION, uploadReads } from '@vellora/records/steps/upload-step.ts'
import type { PipelineAbout } from '../example-project.ts'
import { pictureChecksStep, pictureUploadStep } from '../picture-steps.ts'
import { QUOTE_LOOKS } from '../quote-picture/quote-looks.ts'
import { storyLookPoints, storyLookPrompt } from './story-look.ts'
import { storyPrompt, storySchema } from './story-words.ts'

/**
 * The length of a video when the caller gives none. It has to lie between minSeconds and
 * maxSeconds of STORY_VIDEO_RULES, which the checks are given as their limits.
 */
const VIDEO_SECONDS = 8
/**
 * The words step writes this file and either drawing step reads it. The checks and the upload of a
 * picture Story take their paths from EXAMPLE_PICTURE_UPLOAD_INPUTS instead, so its words path has
 * to name the same file.
 */
const WORDS = EXAMPLE_UPLOAD_INPUTS.story.words

/** What sets the words on a Story; a picture and a video are set alike. */
const DRAWING = {
  inputs: { quote: WORDS },
  ...PICTURE_SIZES['9:16'],
  safe: { x: 90, y: 250, width: 900, height: 1420 },
  quote: { maxSize: 140, minSize: 60, lineHeight: 1.18 },
  author: { ratio: 0.42, minSize: 42 },
  looks: QUOTE_LOOKS,
}

/** A few words on a coloured picture that fills the phone, or coming up on a short video. */
export function storyRecipe({
  about,
  kind = 'picture',
  seconds = VIDEO_SECONDS,
}: {
  readonly about?: PipelineAbout
  readonly kind?: StoryKind
  /** How long a video Story runs. */
  readonly seconds?: number
} = {}): Recipe {
  // This step reads no file, so it can run first; its answer has the same shape for both kinds,
  // and only the prompt is told which one is made.
  const words: Step = {
    id: STORY_STEPS.story,
    name: 'Story',
    kind: 'ai',
    does: "Chooses the words of the Story, who said them and how it is coloured, and writes the Post's title (a Story has no caption or hashtags)",
    prompt: storyPrompt(kind, about),
    settings: { schema: storySchema() },
    reads: [],
    writes: WORDS,
  }
  // With "as const" the ratio keeps the literal type '9:16' and does not widen to string. It has
  // to name the same shape as the size in DRAWING.
  const checks = {
    prompt: storyLookPrompt(kind, about),
    ratio: '9:16',
    look: storyLookPoints(kind),
  } as const
  // The seconds reach only the video steps, so a picture Story ignores them. Called with no
  // arguments, the function gives a picture Story, as the kind defaults to 'picture'.
  return { steps: [words, ...(kind === 'video' ? videoSteps(checks, seconds) : pictureSteps(checks))] }
}

/**
 * Taken from the parameter of pictureChecksStep itself, so a change to these fields there shows up
 * here when the types are checked.
 */
type StoryChecks = Pick<Parameters<typeof pictureChecksStep>[0], 'prompt' | 'ratio' | 'look'>

function pictureSteps(checks: StoryChecks): readonly Step[] {
  // One record gives the checks and the upload their paths, so the files that are judged are the
  // files that are sent.
  const files = EXAMPLE_PICTURE_UPLOAD_INPUTS.story
  return [
    {
      id: STORY_STEPS.picture,
      name: 'Picture',
      kind: 'built_in',
      does: 'Sets the words large on a coloured 9:16 picture, in the serif Vellora ships, with a rule and the author under it, and keeps the words inside the safe area',
      settings: { action: QUOTE_PICTURE_ACTION, ...DRAWING },
      reads: [WORDS],
      writes: STORY_STEPS.picture,
    },
    pictureChecksStep({
      ...checks,
      does: "Holds the picture to its shape, size and file limit, its words to the safe area and a size that reads, the words to the Pipeline's rules, and has the agent look at the picture and its words",
      inputs: files,
      owners: { pictures: STORY_STEPS.picture, words: STORY_STEPS.story },
    }),
    pictureUploadStep(
      "Sends the picture and the Checks' report to the online service, which checks it is a JPEG and keeps it with the Post's words; the Post waits for approval once the service has confirmed it",
      files,
    ),
  ]
}

function videoSteps(checks: StoryChecks, seconds: number): readonly Step[] {
  // The same limits go into the text of the checks step and into its settings, so what the step
  // says it does cannot drift from what it is given.
  const { fps, minSeconds, maxSeconds, maxMegabytes } = STORY_VIDEO_RULES
  // The upload step gets these inputs and also lists its reads from them through uploadReads, so
  // the two stay in step. The checks are given 'video/pictures.json' written out in full, not
  // built from STORY_STEPS.video, so a change to one calls for a look at the other.
  const inputs = EXAMPLE_UPLOAD_INPUTS.story
  return [
    {
      id: STORY_STEPS.video,
      name: 'Video',
      kind: 'built_in',
      does: `Sets the words large on a coloured 9:16 video, in the serif Vellora ships, fading in line by line and held at the end, ${seconds} s long, and keeps them inside the safe area; the frame it ends on is the Story's cover`,
      settings: { action: STORY_VIDEO_ACTION, ...DRAWING, seconds },
      reads: [WORDS],
      writes: STORY_STEPS.video,
    },
    pictureChecksStep({
      ...checks,
      does: `Holds the video and the frame it ends on to their shape, size, length (${minSeconds} to ${maxSeconds} s) and file limits, the words to the safe area and a size that reads, the words to the Pipeline's rules, and has the agent look at frames of the Story and its words`,
      video: { FPS: fps, MIN_SECONDS: minSeconds, MAX_SECONDS: maxSeconds, VIDEO_MAX_MB: maxMegabytes },
      inputs: { pictures: 'video/pictures.json', words: WORDS },
      owners: { pictures: STORY_STEPS.video, words: STORY_STEPS.story },
    }),
    {
      id: STORY_STEPS.upload,
      name: 'Upload',
      kind: 'built_in',
      does: "Sends the video and the frame it ends on (its cover) and the Checks' report to the online service; the Post waits for approval once the service has confirmed the files",
      settings: { action: UPLOAD_ACTION, inputs, cover: 'given' },
      reads: uploadReads(inputs),
      writes: 'upload/upload.json',
    },
  ]
}
