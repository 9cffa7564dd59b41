/** A Post that is made after every control of the builder was changed, and what its AI and its drawing were given. */
import { execFile } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { withTool } from '@vellora/examples/example-recipes.ts'
import { addIdea } from '@vellora/online-service/domain/ideas.ts'
import { saveLesson } from '@vellora/online-service/domain/lessons.ts'
import { saveLooks } from '@vellora/online-service/domain/pipeline-looks.ts'
import { pipelines } from '@vellora/online-service/domain/pipelines.ts'
import { movePost } from '@vellora/online-service/domain/posts/post-moves.ts'
import { addPost } from '@vellora/online-service/domain/posts/post-slots.ts'
import {
  postChannels,
  posts,
  type SentPost,
  stepResults,
} from '@vellora/online-service/domain/posts/posts.ts'
import { passPublishing } from '@vellora/online-service/domain/posts/publishing.ts'
import { takeTheme } from '@vellora/online-service/domain/themes.ts'
import { DEFAULT_FIX_CAP, receiptStepsOf } from '@vellora/records/checks/fixes/fix-cap.ts'
import { DAY_MS } from '@vellora/records/core/calendar-days.ts'
import { valueRead } from '@vellora/records/core/parsed.ts'
import { sumOf } from '@vellora/records/core/sums.ts'
import { addSpent, type SpentByTool } from '@vellora/records/costs/spent-by-tool.ts'
import { type ApprovedTotals, approvedTotals } from '@vellora/records/making/paid/cost-approval.ts'
import { EXAMPLE_BLUEPRINTS } from '@vellora/records/pipelines/recipe/example-blueprints.ts'
import { partChoices } from '@vellora/records/planning/compose/part-choices.ts'
import { chooseInRecipe } from '@vellora/records/planning/compose/recipe-choices.ts'
import { DEFAULT_PIPELINE_FORMAT, FORMAT_PLATFORMS } from '@vellora/records/posts/pipeline-format.ts'
import type { ExampleId } from '@vellora/records/recipes/examples.ts'
import type { Recipe } from '@vellora/records/recipes/recipe.ts'
import type { TextStyle } from '@vellora/records/text-style/text-style.ts'
import { spentLines } from '../../src/renderer/logic/costs.ts'
import { withStepTuning } from '../../src/renderer/logic/pipelines/recipe-steps.ts'
import { type AiCall, aiCalls } from '../stand-ins/ai/calls.ts'
import { type MadePost, makeExample } from './made-post.ts'
import type { ExamplePipeline } from './set-up.ts'
import type { Studio } from './studio.ts'

/** What the controls are set to. None of it is in a Recipe or an Example by itself. */
export const SHAPE = {
  name: 'While the town sleeps',
  goal: 'Whatever rises overnight, told to those who get up first.',
  idea: 'The oven is older than the baker.',
  lesson: 'Say who swept the floor.',
  pictures: 4,
  rules: { themes: ['salt', 'marmalade'], themeRest: 1, quoteMemory: 5, wordsToAvoid: ['gluten'] },
  look: {
    captions: 'Dry, and never over two lines.',
    voice: 'Like somebody reading to a cat.',
    colours: ['#102a6b', '#ffd400', '#ff7a00'],
  },
  platforms: {
    aiMadeLabel: false,
    addMusic: false,
    tiktokPrivacy: 'SELF_ONLY',
    youtubePrivacy: 'unlisted',
    youtubeMadeForKids: true,
    instagramTrialReels: true,
  },
  voice: 'kokoro',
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

/** What is answered wherever the Recipe's chart offers it. */
const CHART_ANSWERS: readonly string[] = ['bottom', 'start', 'slow']

export type AskedStep = Pick<AiCall, 'prompt' | 'args' | 'answer'> & {
  /** Stands in the prompts of this step alone. */
  readonly does: string
}

export type ShapedPost = {
  /** What each AI step of the Recipe was asked, and with which arguments. Empty for one that was not asked. */
  readonly asked: readonly AskedStep[]
  /** What the drawing of its video was given, as JSON. */
  readonly drawn: string
  readonly pictures: number
  /** What the painter of its plates was told. */
  readonly painted: readonly string[]
  /** What each platform was given once the Post was approved. */
  readonly sent: () => readonly SentPost[]
  /** The colour at the edge of its picture or cover, as #rrggbb. */
  readonly ground: () => Promise<string>
  readonly money: {
    /** The most that the receipt says of the Post, by tool. */
    readonly agreed: ApprovedTotals
    /** What the tools themselves charged. */
    readonly charged: SpentByTool
    /** What the Post's sheet says of its Version. */
    readonly shown: string
    /** The calls that the tools got. */
    readonly calls: readonly string[]
  }
  /** How far down its picture the middle of its words stands, as a share of the height. */
  readonly wordsAt: () => Promise<number>
}

/** Makes a Post whose Recipe was written for another Pipeline, with every control changed. */
export async function makeShaped(
  studio: Studio,
  { recipe, ...example }: ExamplePipeline,
): Promise<{ readonly made: MadePost; readonly shaped: ShapedPost }> {
  const notes = join(studio.aiFolder, '..', 'drawings.jsonl')
  studio.environment.VELLORA_TEST_DRAWINGS = notes
  studio.environment.NODE_OPTIONS = `--import=${import.meta.resolve('./note-drawings.js')}`
  const writers = recipe.steps.filter(({ kind }) => kind === 'ai').map(({ id }) => id)
  const does = (id: string) => `${SHAPE.step.does}, in ${id}.`
  const tuned = writers.reduce(
    (now, id) => withStepTuning(now, id, { ...SHAPE.step, does: does(id) }),
    recipe,
  )
  const voiced = withTool(tuned, recipe, example.example, 'voice', SHAPE.voice)
  const platforms = FORMAT_PLATFORMS[example.pipeline.format ?? DEFAULT_PIPELINE_FORMAT]
  const charted = { ...example, platforms, recipe: onChart(example.example, voiced) }
  const made = await makeExample(studio, charted, postId => shape(studio, postId))
  const picture = made.files.get('picture-1.jpg') ?? made.files.get('cover.jpg') ?? ''

  const calls = aiCalls(studio.aiFolder)
  return {
    made,
    shaped: {
      asked: writers.map(does).map(words => {
        const call = calls.find(({ prompt }) => prompt.includes(words))
        return { prompt: '', args: [], ...call, does: words }
      }),
      drawn: existsSync(notes) ? readFileSync(notes, 'utf8') : '',
      pictures: [...made.files.keys()].filter(name => name.startsWith('picture-')).length,
      painted: studio.paidTools.sales().flatMap(({ tool, prompt }) => (tool === 'higgsfield' ? prompt : [])),
      sent: () => publish(studio, made),
      ground: () => edgeColour(picture),
      wordsAt: () => wordsAt(picture),
      money: moneyOf(studio, charted.recipe, made),
    },
  }
}

function publish({ service }: Studio, { postId, version }: MadePost): readonly SentPost[] {
  const inside = service.inside()
  const waiting = inside.store.find(posts, { id: postId, state: 'needs_approval' })
  if (waiting) movePost(inside, waiting, 'scheduled', { publishAt: version.createdAt })
  passPublishing(inside)
  return inside.store.list(postChannels, { postId }).flatMap(({ sent }) => sent ?? [])
}

function moneyOf({ paidTools }: Studio, { steps }: Recipe, { version }: MadePost): ShapedPost['money'] {
  const sales = paidTools.sales().filter(({ outcome }) => outcome === 'completed')
  return {
    agreed: approvedTotals(receiptStepsOf({ steps, fixCap: DEFAULT_FIX_CAP })),
    charged: sales.reduce<SpentByTool>((sum, { tool, credits }) => addSpent(sum, tool, credits), {}),
    shown: spentLines(version.extras.spent ?? {}).join(),
    calls: paidTools.calls,
  }
}

/** The Recipe with the answers that are told apart from what its Example does by itself. */
function onChart(example: ExampleId, recipe: Recipe): Recipe {
  const start = recipe.blueprint ?? EXAMPLE_BLUEPRINTS[example]
  let now = recipe
  for (const { id } of start.parts) {
    const { steps, blueprint = start } = now
    const offered = partChoices(blueprint, id, now)?.choices ?? []
    const answer = offered.find(choice => CHART_ANSWERS.includes(choice.id))
    if (answer) now = valueRead(chooseInRecipe({ steps, blueprint }, id, answer.id)) ?? now
  }
  return now
}

function shape(studio: Studio, postId: string): void {
  const service = studio.service.inside()
  const { store } = service
  const pipelineId = studio.post(postId)?.pipelineId ?? ''
  const { name, goal, pictures, rules, look, platforms } = SHAPE
  store.change(pipelines, { id: pipelineId }, { name, goal, picturesFrom: pictures, picturesTo: pictures })
  saveLooks(store, pipelineId, { rulesLook: { rules, look, ...platforms }, textStyle: TEXT_STYLE })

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
    computerId: null,
    savedAt: '',
  })
  addIdea(service, { pipelineId, text: SHAPE.idea, addedBy: null })
  saveLesson(service, pipelineId, { key: 'floor', text: SHAPE.lesson, origin: 'added' })
}

async function edgeColour(picture: string): Promise<string> {
  return `#${(await pixels(picture, 'crop=8:8:4:4,scale=1:1', 'rgb24')).toString('hex')}`
}

async function wordsAt(picture: string): Promise<number> {
  const rows = [...(await pixels(picture, 'scale=1:100:flags=area', 'gray'))]
  const ink = rows.map(row => Math.abs(row - (rows[0] ?? 0)))
  return sumOf(ink.map((much, row) => much * row)) / sumOf(ink) / rows.length
}

async function pixels(picture: string, filter: string, format: string): Promise<Buffer> {
  const args = ['-v', 'error', '-i', picture, '-vf', filter, '-frames:v', '1']
  const { stdout } = await promisify(execFile)(
    'ffmpeg',
    [...args, '-f', 'rawvideo', '-pix_fmt', format, '-'],
    {
      encoding: 'buffer',
    },
  )
  return stdout
}
