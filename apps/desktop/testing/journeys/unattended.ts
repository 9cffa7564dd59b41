/*
 * Plans Posts that cost something and can be made with nobody at the window. An AI step writes a
 * sentence, a paid voice step takes it up, and the steps of the quote picture follow.
 * planSpokenQuote puts a Pipeline with these steps into the online service, and homeLists waits
 * until the window shows a Post in a given state.
 */
import { bundledExampleRecipes } from '@vellora/examples/bundled-recipes.ts'
import type { Service } from '@vellora/online-service/base/service-context.ts'
import { pages } from '@vellora/online-service/domain/pages.ts'
import type { Pipeline } from '@vellora/online-service/domain/pipelines.ts'
import { type Post, posts } from '@vellora/online-service/domain/posts/posts.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { planPost } from '../examples/plan-post.ts'
import type { Vellora } from './launcher/launch.ts'
import { until } from './launcher/until.ts'

const ABOUT = { name: 'Spoken quotes', goal: 'A sentence about good bread that is worth a second look.' }
const SCRIPT = 'script/script.json'

/**
 * Ten minutes.
 */
export const MAKING_MS = 600_000

export const SCRIPT_STEP: Step = {
  id: 'script',
  name: 'Script',
  kind: 'ai',
  prompt: 'Write one sentence to be read aloud.',
  settings: {
    schema: { type: 'object', properties: { narration: { type: 'string' } }, required: ['narration'] },
  },
  reads: [],
  writes: SCRIPT,
}

/**
 * Reads the file that SCRIPT_STEP writes, so it has to come after that step.
 */
export const VOICE_STEP: Step = {
  id: 'voice',
  name: 'Voice',
  kind: 'tool',
  tool: 'elevenlabs',
  settings: { action: 'text_to_speech', voice_id: 'StandInVoice00000001', model_id: 'stand_in' },
  reads: [SCRIPT],
  writes: 'voice/voice.mp3',
}

/** The quote picture after one purchase: the smallest Post that costs something. */
export const SPOKEN_QUOTE_STEPS: readonly Step[] = [
  SCRIPT_STEP,
  VOICE_STEP,
  ...bundledExampleRecipes('quote_picture', ABOUT).steps,
]

/** A live Pipeline of such Posts on the demo's bakery, with one unclaimed Post for tomorrow. */
export function planSpokenQuote(service: Service, given: Partial<Pipeline> = {}): Post {
  const page = service.store.find(pages, { name: 'Hollow Bakery' })
  if (!page) throw new Error('The demo has lost its bakery.')
  // The caller's values are spread last, so a given cadence or endsOn is added, and a given name
  // or format wins over the one set here.
  const id = planPost(service, page.id, page.createdBy, {
    example: 'quote_picture',
    pipeline: { ...ABOUT, format: 'picture', picturesFrom: 1, picturesTo: 1, ...given },
    recipe: { steps: SPOKEN_QUOTE_STEPS },
  })
  const post = service.store.find(posts, { id })
  if (!post) throw new Error('The Post was not planned.')
  return post
}

/** Waits until this Vellora's Home lists a Post, as it must before a pick-up. */
export function homeLists({ page }: Vellora, id: string, state: Post['state']) {
  return until(`Home to list the Post as ${state}`, async () => {
    // Refreshing first keeps a round from judging an old list. While Home is not ready the answer
    // is false, and until asks again.
    await page.evaluate(() => window.vellora.home.refresh())
    const home = await page.evaluate(() => window.vellora.home.state())
    return home.phase === 'ready' && home.posts.some(post => post.id === id && post.state === state)
  })
}
