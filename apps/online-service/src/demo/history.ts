import { DAY_MS } from '@vellora/records/core/calendar-days.ts'
import { momentsBetween } from '@vellora/records/pipelines/cadence/slots.ts'
import type { VersionFacts } from '@vellora/records/post-sheet/upload-finish.ts'
import type { Service } from '../base/service-context.ts'
import { type Pipeline, slotPlanOf } from '../domain/pipelines.ts'
import { addPost } from '../domain/posts/post-slots.ts'
import { postVersions } from '../domain/posts/posts.ts'
import type { DemoMaker } from './maker.ts'
import type { DemoPipelines } from './pipelines.ts'

/** As far as Stats look back. */
const HISTORY_MS = 89 * DAY_MS
const GROWN_MS = 28 * DAY_MS
const CHECK = { passed: true, reason: null }
const NOTED = { ...CHECK, notes: ['The music is louder than the voice at the end'] }

/** The Checks of a Post that passed with a remark. */
export const NOTED_FACTS = { checks: [CHECK, CHECK, NOTED, CHECK, CHECK] } as const

type Oddity = { readonly facts?: Partial<VersionFacts>; readonly captions?: { readonly instagram: string } }

/** Three months that went out, with enough in the last Posts for Vellora to say something about each Pipeline. */
export function addDemoHistory(
  service: Service,
  { reels, stories, pictures, films, byHand }: DemoPipelines,
  maker: DemoMaker,
): void {
  const noted: Oddity = { facts: NOTED_FACTS }
  const rewritten: Oddity = { captions: { instagram: 'Fresh from the oven, every morning.' } }
  addPast(service, reels, maker, left => (left % 2 === 0 && left < 10 ? noted : {}))
  addPast(service, pictures, maker, left => (left < 7 ? rewritten : {}))
  for (const pipeline of [stories, films, byHand]) addPast(service, pipeline, maker)
}

/** `oddOf` says what was special about a Post, by how many came after it. */
function addPast(
  service: Service,
  pipeline: Pipeline,
  { approve, publish }: DemoMaker,
  oddOf: (left: number) => Oddity = () => ({}),
): void {
  const { store, now } = service
  // Fewer at first, so that Stats show a Page that grows.
  const past = momentsBetween(slotPlanOf(store, pipeline), now() - HISTORY_MS, now()).filter(
    ({ at }, place) => Date.parse(at) > now() - GROWN_MS || place % 5 < 3,
  )
  for (const [place, { at }] of past.entries()) {
    const { facts, captions = {} } = oddOf(past.length - 1 - place)
    const post = approve(addPost(service, pipeline, { slotAt: at, autonomy: 'approve_first' }), facts)
    store.change(postVersions, { postId: post.id }, { createdAt: at, editedCaptions: captions })
    publish(post, at)
  }
}
