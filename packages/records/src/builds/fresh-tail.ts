import { DRAWING_COVER, DRAWN_BLUEPRINT } from '../drawing/drawing-files.ts'
import { UPLOADED_CHECKS_ACTION } from '../footage/uploaded/uploaded-video.ts'
import type { Recipe, Step } from '../recipes/recipe.ts'
import { GENERAL_DRAWING_ACTION } from '../steps/fresh-steps.ts'
import { isUploadAction, UPLOAD_ACTION, uploadReads } from '../steps/upload-step.ts'

/** What the steps at the end of a freshly built Recipe need; the Examples give it. */
export type FreshTail = {
  /** The AI step that writes the title, the captions and the hashtags. */
  readonly words: { readonly prompt: string; readonly schema: Readonly<Record<string, unknown>> }
  /** What the finished video is measured by. */
  readonly numbers: Readonly<Record<string, unknown>>
}

/** Whether a Recipe sends its Post by itself. */
export function handsPostIn(steps: readonly Pick<Step, 'kind' | 'settings'>[]): boolean {
  return steps.some(({ kind, settings }) => kind === 'built_in' && isUploadAction(settings.action))
}

/** A Recipe that ends with its Drawing, with the Checks, the words and the upload after it. Throws for another. */
export function withFreshTail<Made extends Recipe>(recipe: Made, tail: FreshTail): Made {
  if (handsPostIn(recipe.steps)) return recipe
  const drawing = recipe.steps.at(-1)
  if (drawing?.kind !== 'built_in' || drawing.settings.action !== GENERAL_DRAWING_ACTION) {
    throw new Error('Only a Recipe that ends with its Drawing is given the Checks, the Words and the Upload.')
  }
  return { ...recipe, steps: [...recipe.steps, ...tailSteps(drawing.writes, tail, wordsName(recipe.steps))] }
}

/** The step that writes what is on the screen is often called Words, too. */
function wordsName(steps: readonly Step[]): string {
  return steps.some(({ name }) => name.trim().toLowerCase() === 'words') ? 'Captions' : 'Words'
}

function tailSteps(video: string, { words, numbers }: FreshTail, name: string): readonly Step[] {
  const folder = video.includes('/') ? video.slice(0, video.lastIndexOf('/')) : video
  const inputs = {
    report: 'post_checks/report.json',
    video,
    cover: `${folder}/${DRAWING_COVER}`,
    words: 'post_words/words.json',
  }
  return [
    {
      id: 'post_checks',
      name: 'Checks',
      kind: 'check',
      does: "Checks the finished video's length, size and sound. Free.",
      settings: { action: UPLOADED_CHECKS_ACTION, numbers: { ...numbers } },
      reads: [video],
      writes: inputs.report,
    },
    {
      id: 'post_words',
      name,
      kind: 'ai',
      does: "Writes the title and each platform's caption and hashtags from what the video shows. Your AI Account does it.",
      settings: { uploaded: 'words', schema: words.schema },
      prompt: words.prompt,
      reads: [`${folder}/${DRAWN_BLUEPRINT}`],
      writes: inputs.words,
    },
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
