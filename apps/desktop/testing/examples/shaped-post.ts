/** A Post that is made after every control of the builder was changed, and what its AI and its drawing were given. */
import { execFile } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { addIdea } from '@vellora/online-service/store/ideas.ts'
import { saveLooks } from '@vellora/online-service/store/pipeline-looks.ts'
import { pipelines } from '@vellora/online-service/store/pipelines.ts'
import { addPost } from '@vellora/online-service/store/posts/post-slots.ts'
import { stepResults } from '@vellora/online-service/store/posts/posts.ts'
import { takeTheme } from '@vellora/online-service/store/themes.ts'
import { DAY_MS } from '@vellora/records/core/calendar-days.ts'
import { DEFAULT_RULES_LOOK } from '@vellora/records/pipelines/pipeline-rules-look.ts'
import type { TextStyle } from '@vellora/records/text-style/text-style.ts'
import { withStepTuning } from '../../src/renderer/logic/pipelines/recipe-steps.ts'
import { aiCalls } from '../stand-ins/ai/calls.ts'
import { type MadePost, makeExample } from './made-post.ts'
import type { ExamplePipeline } from './set-up.ts'
import type { Studio } from './studio.ts'

/** What the controls are set to. None of it is in a Recipe or an Example by itself. */
export const SHAPE = {
  name: 'While the town sleeps',
  goal: 'Whatever rises overnight, told to those who get up first.',
  idea: 'The oven is older than the baker.',
  rules: { themes: ['salt', 'marmalade'], themeRest: 1, quoteMemory: 5, wordsToAvoid: ['gluten'] },
  look: {
    captions: 'Dry, and never over two lines.',
    voice: 'Like somebody reading to a cat.',
    colours: ['#102a6b', '#ffd400', '#ff7a00'],
  },
  step: { does: 'Writes as a sailor would', model: 'haiku', effort: 'low' },
} as const
/** What the Post before it took, and so is not to come again. */
export const PAST = { theme: 'salt', quote: 'A past quote that has to rest.' }

export const TEXT_STYLE: TextStyle = {
  font: 'anton',
  animations: ['slam', 'pop'],
  colour: '#fff0aa',
  size: 'big',
  look: 'outline',
  capitals: true,
  box: { x: 0.5, y: 0.62, width: 0.6, height: 0.2 },
}

export type ShapedPost = {
  /** What each AI step of the Recipe was asked, and with which arguments. Empty for one that was not asked. */
  readonly asked: readonly { readonly prompt: string; readonly args: readonly string[] }[]
  /** What the drawing of its video was given, as JSON. */
  readonly drawn: string
  /** The colour at the edge of its picture or cover, as #rrggbb. */
  readonly ground: () => Promise<string>
}

/** Makes a Post whose Recipe was written for another Pipeline, with every control changed. */
export async function makeShaped(
  studio: Studio,
  { recipe, ...example }: ExamplePipeline,
): Promise<{ readonly made: MadePost; readonly shaped: ShapedPost }> {
  const notes = join(studio.aiFolder, '..', 'drawings.jsonl')
  studio.environment.VELLORA_TEST_DRAWINGS = notes
  studio.environment.NODE_OPTIONS = `--import=${import.meta.resolve('./note-drawings.ts')}`
  const writers = recipe.steps.filter(({ kind }) => kind === 'ai').map(({ id }) => id)
  const does = (id: string) => `${SHAPE.step.does}, in ${id}.`
  const tuned = writers.reduce(
    (now, id) => withStepTuning(now, id, { ...SHAPE.step, does: does(id) }),
    recipe,
  )
  const made = await makeExample(studio, { ...example, recipe: tuned }, postId => shape(studio, postId))

  const calls = aiCalls(studio.aiFolder)
  return {
    made,
    shaped: {
      asked: writers.map(
        id => calls.find(({ prompt }) => prompt.includes(does(id))) ?? { prompt: '', args: [] },
      ),
      drawn: existsSync(notes) ? readFileSync(notes, 'utf8') : '',
      ground: () => edgeColour(made.files.get('picture-1.jpg') ?? made.files.get('cover.jpg') ?? ''),
    },
  }
}

function shape(studio: Studio, postId: string): void {
  const service = studio.service.inside()
  const { store } = service
  const pipelineId = studio.post(postId)?.pipelineId ?? ''
  const { name, goal, rules, look } = SHAPE
  store.change(pipelines, { id: pipelineId }, { name, goal })
  saveLooks(store, pipelineId, { rulesLook: { ...DEFAULT_RULES_LOOK, rules, look }, textStyle: TEXT_STYLE })

  const pipeline = store.find(pipelines, { id: pipelineId })
  if (!pipeline) throw new Error('The Post has no Pipeline.')
  const past = addPost(service, pipeline, { slotAt: new Date(service.now() + 2 * DAY_MS).toISOString() })
  takeTheme(service, past)
  const text = { lane: 'none', theme: PAST.theme, quote: PAST.quote }
  const result = {
    state: 'done',
    attempts: 1,
    creditsUsed: 0,
    error: null,
    files: [],
    assets: [],
    text,
  } as const
  store.insert(stepResults, {
    postId: past.id,
    version: 1,
    stepId: 'words',
    position: 0,
    result: { ...result, position: 0 },
    savedAt: '',
  })
  addIdea(service, { pipelineId, text: SHAPE.idea, addedBy: null })
}

async function edgeColour(picture: string): Promise<string> {
  const args = ['-v', 'error', '-i', picture, '-vf', 'crop=8:8:4:4,scale=1:1', '-frames:v', '1']
  const { stdout } = await promisify(execFile)(
    'ffmpeg',
    [...args, '-f', 'rawvideo', '-pix_fmt', 'rgb24', '-'],
    {
      encoding: 'buffer',
    },
  )
  return `#${stdout.toString('hex')}`
}
