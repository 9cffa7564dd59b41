import { withFootageCut } from '@vellora/examples/footage-line/own-line-prompt.ts'
import { withOwnSubject } from '@vellora/examples/own-subject.ts'
import { type PostBrief, withBrief } from '@vellora/examples/post-brief.ts'
import { withPictureCount } from '@vellora/examples/swipe-pictures/swipe-pictures-words.ts'
import { swipePicturesCount } from '@vellora/records/compositions/pictures/swipe-pictures.ts'
import { UPLOADED_VIDEO_ACTION } from '@vellora/records/footage/uploaded/uploaded-video.ts'
import { asOnChart, footageCutOnChart } from '@vellora/records/steps/chart-answers.ts'
import { drawsInOwnColours, inOwnColours } from '@vellora/records/steps/own-colours.ts'
import type { StepExecutor } from '../../runner/run-types.ts'
import type { RunnerOptions } from './runner-options.ts'

type BriefSources = Pick<
  RunnerOptions,
  'about' | 'ai' | 'pipeline' | 'post' | 'recipe' | 'remember' | 'takeIdea' | 'takeTheme'
>

/** The AI of a Post's steps. Whatever a step asks it, it is told what the Pipeline wants of the Post today. */
export function toldItsBrief(options: BriefSources): StepExecutor {
  return async (step, context) =>
    options.ai(withBrief(step, await briefNow(options, context.signal)), context)
}

/** Runs steps whose prompts tell of this Post's Pipeline, whichever one their Recipe was written for. */
export function aboutItsPipeline({ about }: Pick<BriefSources, 'about'>, run: StepExecutor): StepExecutor {
  return async (step, context) => {
    const now = step.prompt === undefined ? undefined : await about()
    const counted = now?.pictures ? withPictureCount(step, swipePicturesCount(now.pictures)) : step
    return run(now ? withOwnSubject(counted, now) : step, context)
  }
}

/** Runs steps that draw, or plan what is painted, in the Pipeline's own colours. */
export function inItsColours({ pipeline }: Pick<BriefSources, 'pipeline'>, run: StepExecutor): StepExecutor {
  return (step, context) => run(inOwnColours(step, pipeline.look.colours), context)
}

/** Runs steps as the Member chose on the Recipe's chart. */
export function asItsChartSays(
  { recipe: { blueprint } }: Pick<BriefSources, 'recipe'>,
  run: StepExecutor,
): StepExecutor {
  return (step, context) =>
    run(withFootageCut(asOnChart(step, blueprint), footageCutOnChart(blueprint)), context)
}

/** The Pipeline's look as far as this Recipe can keep to it. */
export function lookKeptTo({ pipeline: { look }, recipe }: Pick<BriefSources, 'pipeline' | 'recipe'>) {
  return drawsInOwnColours(recipe.steps) ? look : { ...look, colours: [] }
}

/** Asked for by every step anew: a Post keeps its idea and its theme, and all else may change while it waits. */
async function briefNow(options: BriefSources, signal: AbortSignal): Promise<PostBrief> {
  const { wordsToAvoid, quoteMemory } = options.pipeline.rules
  const [about, past, idea, theme] = await Promise.all([
    options.about(),
    quoteMemory > 0 ? options.remember(signal) : undefined,
    ...(isGiven(options) ? [] : [options.takeIdea(signal), options.takeTheme(signal)]),
  ])
  const restingQuotes = past?.scripts.slice(-quoteMemory).map(({ quote }) => quote) ?? []
  return { about, idea, theme, ...lookKeptTo(options), wordsToAvoid, restingQuotes }
}

/** Whether the Post is a video that somebody chose for it, and so is about what that shows. */
function isGiven({ post, recipe }: BriefSources): boolean {
  return (
    post.clip !== undefined || recipe.steps.some(({ settings }) => settings.action === UPLOADED_VIDEO_ACTION)
  )
}
