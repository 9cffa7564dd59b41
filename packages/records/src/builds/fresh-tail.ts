import { type Blueprint, isPaged, isSilentVideo } from '../blueprint/blueprint.ts'
import { PICTURES_MANIFEST_FILE } from '../compositions/pictures/made-pictures.ts'
import { type PictureRatio, pictureRatioOf } from '../compositions/pictures/post-pictures.ts'
import {
  DRAWING_COVER,
  DRAWN_BLUEPRINT,
  drawingFolderOf,
  picturesFolderOf,
} from '../drawing/drawing-files.ts'
import { UPLOADED_CHECKS_ACTION } from '../footage/uploaded/uploaded-video.ts'
import type { Recipe, Step } from '../recipes/recipe.ts'
import { isGeneralDrawing } from '../steps/fresh-steps.ts'
import { isUploadAction, UPLOAD_ACTION, uploadReads } from '../steps/upload-step.ts'

/** What the AI step is told that writes the title, the captions and the hashtags. */
type WordsAsked = { readonly prompt: string; readonly schema: Readonly<Record<string, unknown>> }

/** What the steps at the end of a freshly built Recipe need; the Examples give it. */
export type FreshTail = {
  readonly words: WordsAsked
  /** What the finished video is measured by. */
  readonly numbers: Readonly<Record<string, unknown>>
  /** What a Recipe ends with instead that draws pictures. */
  readonly pictures: {
    readonly words: WordsAsked
    readonly steps: (drawn: DrawnPictures) => readonly Step[]
  }
}

export type DrawnPictures = {
  readonly ratio: PictureRatio
  /** The list of the pictures, and the Post's words. */
  readonly files: { readonly pictures: string; readonly words: string }
  /** The steps that drew the pictures, and that wrote what is on them. */
  readonly owners: { readonly pictures: string; readonly words: string }
}

const WORDS = { id: 'post_words', writes: 'post_words/words.json' } as const

/** Whether a Recipe sends its Post by itself. */
export function handsPostIn(steps: readonly Pick<Step, 'kind' | 'settings'>[]): boolean {
  return steps.some(({ kind, settings }) => kind === 'built_in' && isUploadAction(settings.action))
}

/** A Recipe that ends with its Drawing, with the Checks, the words and the upload after it. Throws for another. */
export function withFreshTail<Made extends Recipe>(recipe: Made, tail: FreshTail): Made {
  const { steps, blueprint } = recipe
  if (handsPostIn(steps)) return recipe
  const drawing = steps.at(-1)
  if (!drawing || !isGeneralDrawing(drawing)) {
    throw new Error('Only a Recipe that ends with its Drawing is given the Checks, the Words and the Upload.')
  }
  const ending =
    blueprint && isPaged(blueprint)
      ? picturesTail(drawing, steps, blueprint, tail)
      : videoTail(drawing.writes, wordsName(steps), blueprint, tail)
  return { ...recipe, steps: [...steps, ...ending] }
}

/** The step that writes what is on the screen is often called Words, too. */
function wordsName(steps: readonly Step[]): string {
  return steps.some(({ name }) => name.trim().toLowerCase() === 'words') ? 'Captions' : 'Words'
}

function videoTail(
  video: string,
  name: string,
  blueprint: Blueprint | undefined,
  { words, numbers }: FreshTail,
): readonly Step[] {
  const inputs = {
    report: 'post_checks/report.json',
    video,
    cover: `${drawingFolderOf(video)}/${DRAWING_COVER}`,
    words: WORDS.writes,
  }
  return [
    {
      id: 'post_checks',
      name: 'Checks',
      kind: 'check',
      does: "Checks the finished video's length, size and sound. Free.",
      settings: {
        action: UPLOADED_CHECKS_ACTION,
        numbers: { ...numbers, ...frameNumbers(blueprint) },
        ...(blueprint && isSilentVideo(blueprint) && { silent: true }),
      },
      reads: [video],
      writes: inputs.report,
    },
    wordsStep(video, name, 'video', words),
    {
      id: 'post_upload',
      name: 'Upload',
      kind: 'built_in',
      does: 'Sends the video and its cover to the online service, and the Post waits for your approval. Free.',
      settings: { action: UPLOAD_ACTION, inputs },
      reads: uploadReads(inputs),
      writes: 'post_upload/upload.json',
    },
  ]
}

/** The Checks look at the words beside the pictures, too, so these are written before them. */
function picturesTail(
  { id, writes }: Step,
  steps: readonly Step[],
  { size }: Blueprint,
  { pictures: { words, steps: ending } }: FreshTail,
): readonly Step[] {
  const writer = steps.findLast(({ kind }) => kind === 'ai')?.id ?? WORDS.id
  return [
    wordsStep(writes, wordsName(steps), 'pictures', words),
    ...ending({
      ratio: pictureRatioOf(...size) ?? '4:5',
      files: { pictures: `${picturesFolderOf(writes)}/${PICTURES_MANIFEST_FILE}`, words: WORDS.writes },
      owners: { pictures: id, words: writer },
    }),
  ]
}

function wordsStep(video: string, name: string, shows: string, { prompt, schema }: WordsAsked): Step {
  const verb = shows === 'video' ? 'shows' : 'show'
  return {
    ...WORDS,
    name,
    kind: 'ai',
    does: `Writes the title and each platform's caption and hashtags from what the ${shows} ${verb}. Your AI Account does it.`,
    settings: { uploaded: 'words', schema },
    prompt,
    reads: [`${drawingFolderOf(video)}/${DRAWN_BLUEPRINT}`],
  }
}

/** A wide video is held to its own size. */
function frameNumbers(blueprint: Blueprint | undefined): Readonly<Record<string, number>> {
  const [width, height] = blueprint?.size ?? [0, 0]
  return width > height ? { W: width, H: height, ...(blueprint?.fps && { FPS: blueprint.fps }) } : {}
}
