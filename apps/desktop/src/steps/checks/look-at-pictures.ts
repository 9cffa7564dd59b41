/*
 * Has an AI judge the finished pictures of a Post and turns its verdicts into findings. The points
 * to judge are settled first, from the step's settings, the Pipeline's look and the checked
 * lessons. Then FFmpeg makes the sheets, and the prompt is filled with both. One list of points
 * feeds the prompt, the answer's schema and the reading of the verdicts, so a change to it must be
 * made before all three. `starting` is called before the sheets and again before the AI is asked.
 */
import { dirname, join } from 'node:path'
import { fillPictureLook } from '@vellora/examples/picture-look.ts'
import type { Finding } from '@vellora/records/checks/checks.ts'
import { fixHistory } from '@vellora/records/checks/fixes/fix-notes.ts'
import {
  checkPictureLook,
  checkPictureLookAtUnreadable,
  pictureLookPoints,
  pictureLookSchema,
  withPictureLook,
} from '@vellora/records/checks/picture-look.ts'
import type { PictureChecksSettings } from '@vellora/records/checks/steps/picture-checks-step.ts'
import type { VersionWords } from '@vellora/records/checks/words/version-words.ts'
import { lessonPointSentences, withCheckedLessons } from '@vellora/records/lessons/checked-lessons.ts'
import type { RulesLook } from '@vellora/records/pipelines/pipeline-rules-look.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { orUnreadable } from '../../programs/program-failures.ts'
import type { StepContext, StepExecutor } from '../../runner/run-types.ts'
import { askForLook, LOOK_FOLDER } from './ask-for-look.ts'
import { makePictureSheets, makeVideoFrames, type ShownSheet } from './picture-sheets.ts'

export type PicturesToLookAt = {
  readonly settings: PictureChecksSettings
  readonly pipelineLook: RulesLook['look']
  readonly ai: StepExecutor
  readonly ffmpeg: string
  readonly pictures: readonly { readonly path: string; readonly says: string }[]
  readonly video: { readonly path: string; readonly seconds: number } | undefined
  readonly words: VersionWords
  readonly starting: (part: 'sheets' | 'look') => void
}

/** Check 5 of a picture Post: the Member's AI looks at the pictures and judges them point by point. */
export async function lookAtPictures(
  step: Step,
  context: StepContext,
  looked: PicturesToLookAt,
): Promise<readonly Finding[]> {
  const { settings, pictures, words, starting } = looked
  // The context may offer no lessons at all, and the look then goes on with an empty list.
  const lessons = (await context.checkedLessons?.()) ?? []
  // A Story has none, and its prompt no place for them.
  const seesCaptions = settings.prompt.includes('{caption')
  // Spread last, so that the blank captions win over the Pipeline's own. When the prompt does hold
  // `{caption`, spreading `false` adds nothing and the Pipeline's captions stay.
  const pipelineLook = { ...looked.pipelineLook, ...(!seesCaptions && { captions: '' }) }
  const ownPoints = withPictureLook(pictureLookPoints(settings.look, pictures.length), pipelineLook)
  const points = withCheckedLessons(ownPoints, lessons)

  starting('sheets')
  // An empty-handed result means that the files could not be read. The check then ends with its
  // own findings, and the AI is never asked.
  const files = await orUnreadable(context.signal, () => sheetsOf(looked, context))
  if (!files) return checkPictureLookAtUnreadable()

  const prompt = fillPictureLook(settings.prompt, points, {
    ...words,
    files,
    count: pictures.length,
    says: pictures.map(({ says }) => says),
    history: fixHistory(context.fixes, 'Post'),
  })
  starting('look')
  const sheets = files.map(({ path }) => path)
  return askForLook(looked.ai, step, context, {
    prompt,
    schema: pictureLookSchema(points),
    sheets,
    read: verdicts => checkPictureLook(verdicts, points, lessonPointSentences(lessons)),
  })
}

async function sheetsOf(
  { settings, ffmpeg, pictures, video }: PicturesToLookAt,
  { output, signal }: StepContext,
): Promise<readonly ShownSheet[]> {
  // The sheets lie in a folder beside the step's output, and the video's frames one folder deeper,
  // so that the two makers do not write into the same place.
  const folder = join(dirname(output), LOOK_FOLDER)
  const paths = pictures.map(({ path }) => path)
  const sheets = await makePictureSheets({
    pictures: paths,
    ratio: settings.rules.ratio,
    folder,
    ffmpeg,
    signal,
  })
  if (!video) return sheets
  const { path, seconds } = video
  // With a video the still gets a new description in place of its own, because it is the closing
  // frame and cover. It stays ahead of the video's frames in the list that the AI is given.
  return [
    ...sheets.map(sheet => ({
      ...sheet,
      shows: "the frame the video ends on, which is also the Story's cover",
    })),
    ...(await makeVideoFrames({ video: path, seconds, folder: join(folder, 'video'), ffmpeg, signal })),
  ]
}
