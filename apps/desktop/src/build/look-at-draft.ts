import { copyFile, mkdir, readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { THE_LOOK_EARLIER } from '@vellora/records/builds/build-folder.ts'
import {
  afterFix,
  type EarlierLook,
  judgeTheLook,
  type LookFix,
  type LookJudgement,
  lookKept,
  readEarlierLooks,
} from '@vellora/records/builds/look-judgement.ts'
import { theLookPrompt } from '@vellora/records/builds/look-prompt.ts'
import {
  type LookedAt,
  THE_LOOK_MODEL,
  theLookSchema,
  theLookShown,
} from '@vellora/records/builds/look-shown.ts'
import { readStoryboard, STORYBOARD_FILE } from '@vellora/records/drawing/storyboard.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { readIfThere } from '../files/read-if-there.ts'
import type { StepContext, StepExecutor } from '../runner/run-types.ts'
import { usable, writeJson } from '../runner/step-io.ts'
import { idsOf, removeAll } from './post-folders.ts'

const ANSWER_FILE = 'answer.json'

export type DraftLook = Omit<LookedAt, 'stills' | 'earlier'> & {
  readonly step: Pick<Step, 'id' | 'name'>
  /** Its `postFolder` keeps the earlier looks. */
  readonly context: StepContext
  readonly ai: StepExecutor
  /** The folder of the stills. */
  readonly storyboard: string
  /** The Look's own folder, which is made anew. */
  readonly folder: string
}

/** Has the AI judge a draft by its stills, and adds the verdict to the earlier looks. */
export async function lookAtDraft(look: DraftLook): Promise<LookJudgement> {
  const { step, context, ai, storyboard, folder } = look
  const { stills } = usable(readStoryboard(await readJson(join(storyboard, STORYBOARD_FILE))))
  const earlier = await readEarlier(context.postFolder)
  const parts = idsOf(look.blueprint.parts)

  // The AI works in a folder of the stills alone, so that it cannot see how the draft was made.
  const shown = join(folder, 'shown')
  const files = [...new Set(stills.map(({ file }) => file))]
  await removeAll(folder)
  await mkdir(shown, { recursive: true })
  await Promise.all(files.map(file => copyFile(join(storyboard, file), join(shown, file))))

  const output = join(folder, ANSWER_FILE)
  await ai(
    {
      ...step,
      kind: 'ai',
      prompt: theLookPrompt(theLookShown({ ...look, stills, earlier }), shown),
      model: THE_LOOK_MODEL,
      settings: { schema: theLookSchema(parts) },
      reads: [],
      writes: `${step.id}/${ANSWER_FILE}`,
    },
    { ...context, postFolder: shown, inputs: files.map(file => join(shown, file)), output, note: undefined },
  )

  const judgement = judgeTheLook(await readJson(output), parts, earlier)
  await writeJson(join(folder, 'look.json'), judgement)
  await writeEarlier(context.postFolder, [...earlier, lookKept(judgement, parts)])
  return judgement
}

export async function recordLookFix(folder: string, fix: LookFix): Promise<void> {
  const earlier = await readEarlier(folder)
  if (earlier.length > 0) await writeEarlier(folder, afterFix(earlier, fix))
}

async function readEarlier(folder: string): Promise<readonly EarlierLook[]> {
  const written = await readIfThere(join(folder, THE_LOOK_EARLIER))
  if (!written) return []
  const looks = readEarlierLooks(JSON.parse(written.toString()))
  return usable(looks, `The earlier looks (${THE_LOOK_EARLIER}) cannot be read:`)
}

function writeEarlier(folder: string, earlier: readonly EarlierLook[]): Promise<void> {
  return writeJson(join(folder, THE_LOOK_EARLIER), earlier)
}

async function readJson(file: string): Promise<unknown> {
  return JSON.parse(await readFile(file, 'utf8'))
}
