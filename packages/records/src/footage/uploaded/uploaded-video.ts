import { joinedWithAnd } from '../../core/joined-words.ts'
import { isBoolean, isOneOf, isText } from '../../core/parsed.ts'
import { optional, type Read, readerOf } from '../../core/shape.ts'
import { t } from '../../core/words.ts'
import type { Recipe } from '../../recipes/recipe.ts'

export const UPLOADED_VIDEO_ACTION = 'uploaded_video'
export const UPLOADED_WORDS_ACTION = 'uploaded_words'
export const UPLOADED_CHECKS_ACTION = 'uploaded_checks'
/** What the `uploaded` setting of the AI step holds that writes an uploaded video's words. */
export const UPLOADED_TEXT_MARK = 'words'

/** The ids of the steps that make a Post from a finished video; they are their folders. */
export const UPLOADED_STEPS = {
  video: 'clip',
  transcript: 'clip_words',
  words: 'clip_text',
  checks: 'clip_checks',
  upload: 'clip_upload',
} as const
export const UPLOADED_FOLDERS = Object.values(UPLOADED_STEPS)

export const UPLOADED_FILES = {
  info: 'clip/clip.json',
  video: 'clip/final.mp4',
  cover: 'clip/cover.jpg',
  coverMoment: 'clip/cover.json',
  sheet: 'clip/sheet.jpg',
  frames: 'clip/frames',
  words: 'clip_words/words.json',
  transcript: 'clip_words/transcript.txt',
  text: 'clip_text/text.json',
  report: 'clip_checks/report.json',
  upload: 'clip_upload/upload.json',
} as const

/** The steps whose results nobody has to judge when a Post is made by hand. */
export const UPLOADED_AUTO_OK: readonly string[] = [UPLOADED_STEPS.video, UPLOADED_STEPS.transcript]

export const UPLOADABLE_VIDEO_EXTENSIONS = ['mp4', 'mov', 'm4v'] as const

/** An English text for `t`. */
export const NOT_A_VIDEO_WORDS = `Vellora takes a finished video as an ${UPLOADABLE_VIDEO_EXTENSIONS.join(', ').toUpperCase()} file. Export yours as an MP4 and choose it again.`

/** The video that a person chose: where it lies on this Computer, and its name. */
export const readUploadedChoice = readerOf({
  source: isText,
  name: isText,
  /** In place of what the Pipeline says. */
  aiMadeLabel: optional(isBoolean),
})
export type UploadedChoice = Read<typeof readUploadedChoice>

export function isUploadableVideo(fileName: string): boolean {
  const dot = fileName.lastIndexOf('.')
  return dot > 0 && isOneOf(UPLOADABLE_VIDEO_EXTENSIONS, fileName.slice(dot + 1).toLowerCase())
}

export function isUploadedStep(id: string): boolean {
  return isOneOf(UPLOADED_FOLDERS, id)
}

/** The ids in a Pipeline's own Recipe that the steps for an uploaded video need. */
export function uploadedStepIdsTaken({ steps }: Pick<Recipe, 'steps'>): readonly string[] {
  return steps.map(({ id }) => id).filter(isUploadedStep)
}

export function uploadedStepIdsTakenWords(ids: readonly string[]): string {
  const isOne = ids.length === 1
  return t(
    "This Pipeline's Recipe already has {steps} named {list}, which the steps for an uploaded video use for their own, so a video cannot be uploaded for this Post. Rename {which} in the Recipe, or make the Post from its steps.",
    {
      steps: isOne ? t('a step') : t('steps'),
      list: joinedWithAnd(ids.map(id => `"${id}"`)),
      which: isOne ? t('that step') : t('those steps'),
    },
  )
}
