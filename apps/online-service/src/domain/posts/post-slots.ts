import { randomUUID } from 'node:crypto'
import { SLOTS_KEPT_FILLED, slotsNoLongerMade } from '@vellora/records/pipelines/cadence/slot-fill.ts'
import { type ChannelSlot, nextChannelSlots } from '@vellora/records/pipelines/cadence/slots.ts'
import { isPastEndDate } from '@vellora/records/pipelines/end-date.ts'
import { narrowed, type Store } from '../../base/database.ts'
import { eachAlone } from '../../base/each-alone.ts'
import type { Service } from '../../base/service-context.ts'
import { type Pipeline, pipelines, slotPlanOf } from '../pipelines.ts'
import { followPipeline, removePost } from './not-begun.ts'
import { giveChannels, ownTimeAfter, slotAt } from './pipeline-places.ts'
import { hasWork, type Post, postChannels, posts } from './posts.ts'

/**
 * Brings a Pipeline's Posts in line with it. To be called after each write of its state, Cadence, end date, Channels or
 * Autonomy, and when a standing OK ends: Posts that nobody has and whose Slot is gone go, the next Slots are filled, and
 * those that wait get the Channels and times that hold now, but for times that a person gave them. `before` is the
 * Cadence that a new one replaced. Returns how many Posts that nobody has went.
 */
export function syncSlots(service: Service, pipelineId: string, before?: Pipeline['cadence']): number {
  const { store, live, now } = service
  const pipeline = store.find(pipelines, { id: pipelineId })
  if (!pipeline) return 0
  const planBefore = slotPlanOf(store, { ...pipeline, ...(before && { cadence: before }) })
  return store.transaction(() => {
    const isLive = pipeline.state === 'live'
    followPipeline(service, pipeline)
    const waiting = waitingPosts(service, pipeline)
    const plan = { ...slotPlanOf(store, pipeline), ...(!isLive && { cadence: [] }) }
    const gone = new Set(slotsNoLongerMade({ plan, now: now(), postSlots: waiting.map(post => post.slotAt) }))
    const [going, staying] = [
      waiting.filter(({ slotAt }) => gone.has(slotAt)),
      waiting.filter(({ slotAt }) => !gone.has(slotAt)),
    ]
    for (const post of going) removePost(service, post)
    if (isLive) {
      for (const post of staying) {
        giveChannels(service, post, pipeline, slotAt(plan, post.slotAt), slotAt(planBefore, post.slotAt))
      }
      fillSlots(service, pipeline)
    }
    live.changed(pipeline.pageId, 'posts')
    return going.length
  })
}

/** As time passes: the Slots that came near are filled, and a Pipeline past its last day ends. */
export function passSlots(service: Service): void {
  const { store, live, now } = service
  eachAlone(store.list(pipelines, { state: 'live' }), pipeline => {
    const { pageTimeZone } = slotPlanOf(store, pipeline)
    if (isPastEndDate(pipeline.endsOn, now(), pageTimeZone)) {
      store.change(pipelines, { id: pipeline.id }, { state: 'ended' })
      syncSlots(service, pipeline.id)
      live.changed(pipeline.pageId, 'pipelines')
    } else if (store.transaction(() => fillSlots(service, pipeline)) > 0)
      live.changed(pipeline.pageId, 'posts')
  })
}

/** A new Post that nobody has yet, for a Slot or, with none, for a time of its own. */
export function addPost(
  { store, now }: Service,
  pipeline: Pipeline,
  post: Pick<Post, 'slotAt'> & Partial<Post>,
  slot?: ChannelSlot,
): Post {
  const plannedAt = new Date(now()).toISOString()
  const added: Post = {
    id: randomUUID(),
    pageId: pipeline.pageId,
    pipelineId: pipeline.id,
    state: 'unclaimed',
    since: plannedAt,
    plannedAt,
    autonomy: pipeline.autonomy,
    publishAt: null,
    trial: false,
    makerId: null,
    computerId: null,
    pickedUpAt: null,
    making: null,
    wait: null,
    failure: null,
    plates: null,
    approved: null,
    deleted: null,
    heldBack: null,
    clip: null,
    snap: null,
    paidBefore: null,
    platformRules: null,
    ...post,
  }
  store.insert(posts, added)
  giveChannels({ store, now }, added, pipeline, slot)
  return added
}

const timesTaken = narrowed(posts, 'id', 'slotAt', 'publishAt')

/** The next Slot that holds no Post, leaving aside the one that is looking for a Slot. */
export function nextFreeSlot(
  { store, now }: Service,
  pipeline: Pipeline,
  postId?: string,
): ChannelSlot | undefined {
  // The same question for all of a Pipeline's Posts, so that a list of them asks it once.
  const sql = `SELECT id, slotAt, publishAt FROM posts WHERE pipelineId = ?1 AND (slotAt > ?2 OR publishAt > ?2)
    AND state <> 'expired'`
  const ahead = store.select(timesTaken, sql, pipeline.id, new Date(now()).toISOString())
  const others = ahead.filter(({ id }) => id !== postId)
  const times = others.flatMap(({ slotAt, publishAt }) => (publishAt === null ? slotAt : [slotAt, publishAt]))
  const taken = new Set(times.filter(at => Date.parse(at) > now()))
  const plan = slotPlanOf(store, pipeline)
  // Hundreds of Clips may ask this, whose own times take no Slot: few Slots have to be worked out.
  for (let count = 4; ; count *= 2) {
    const free = nextChannelSlots(plan, now() + 1, count).find(({ at }) => !taken.has(at))
    if (free || count > taken.size) return free
  }
}

/**
 * A Slot stays filled when its Post is moved away or deleted. One that a Post was moved to needs no other, unless that
 * Post was deleted.
 */
export function isOpenSlot(store: Store, pipelineId: string, at: string): boolean {
  const moved = { pipelineId, publishAt: at, deleted: null }
  return store.count(posts, { pipelineId, slotAt: at }) + store.count(posts, moved) === 0
}

/** Moves a Post into a Slot, with the Slot's own times for some Channels as far as they are still to come. */
export function takeSlot(
  { store, now }: Service,
  post: Post,
  slot: ChannelSlot,
): Pick<Post, 'slotAt' | 'publishAt'> {
  for (const { channelId } of store.list(postChannels, { postId: post.id, story: false })) {
    const publishAt = ownTimeAfter(now(), slot, channelId)
    store.change(postChannels, { postId: post.id, channelId }, { publishAt })
  }
  return { slotAt: slot.at, publishAt: null }
}

/** A Clip fills its Slot only once it is approved. */
function fillSlots(service: Service, pipeline: Pipeline): number {
  if (pipeline.madeFrom === 'clips') return 0
  const free = nextSlots(service, pipeline).filter(({ at }) => isOpenSlot(service.store, pipeline.id, at))
  for (const slot of free) addPost(service, pipeline, { slotAt: slot.at }, slot)
  return free.length
}

function nextSlots({ store, now }: Service, pipeline: Pipeline): readonly ChannelSlot[] {
  return nextChannelSlots(slotPlanOf(store, pipeline), now() + 1, SLOTS_KEPT_FILLED)
}

function waitingPosts(service: Service, { id }: Pipeline): readonly Post[] {
  return service.store
    .list(posts, { pipelineId: id, state: 'unclaimed', trial: false })
    .filter(post => !hasWork(service, post.id))
}
