import { toolPaidBy } from '@vellora/records/costs/paid-steps.ts'
import { readSnapRequest, type TalkingSnap } from '@vellora/records/footage/talking/talking-snap.ts'
import { parseRecipe } from '@vellora/records/steps/parse-recipe.ts'
import type { Store } from '../../base/database.ts'
import { notFound, refuse, valid } from '../../base/refusal.ts'
import { makingOff } from '../../domain/people/sessions.ts'
import type { Pipeline } from '../../domain/pipelines.ts'
import { recipeInUse } from '../../domain/posts/clips.ts'
import { FRESH_MAKING, isOffline } from '../../domain/posts/makers.ts'
import { changePost, movePost } from '../../domain/posts/post-moves.ts'
import { snappedOf } from '../../domain/posts/post-sheet.ts'
import { addPost, nextFreeSlot } from '../../domain/posts/post-slots.ts'
import { timeCame } from '../../domain/posts/post-times.ts'
import { hasWork, latestVersion, type Post, posts } from '../../domain/posts/posts.ts'
import { type Answer, created, ok } from '../../http/answer.ts'
import type { PageCall, Route } from '../../http/route.ts'
import { pipelineAsked } from '../pipeline/pipeline-asked.ts'
import { nowOf, refusePost } from './post-routes.ts'
import { requirePresentMaker } from './post-send-back.ts'

export const SNAP_ROUTE: Route = {
  method: 'POST',
  path: '/pages/{pageId}/pipelines/{pipelineId}/posts/snap',
  access: 'editor',
  answer: snap,
}

/**
 * Makes a Post of each of a Talking Post's other parts, on the Computer that made it; of no part twice. Those that cost
 * something wait there for a pick-up, whose receipt names the price.
 */
function snap(call: PageCall): Answer {
  const { store } = call.service
  const pipeline = pipelineAsked(call)
  const { postId, version, parts } = valid(readSnapRequest(call.body))
  const source = store.find(posts, { id: postId, pipelineId: pipeline.id }) ?? notFound()
  const latest = latestVersion(store, postId)
  const others = latest?.number === version ? (latest.extras.talkingKept?.more ?? []) : []
  if (!parts.every(part => others.some(other => isSamePart(part, other))))
    refusePost(call, source, 'version_changed')
  requirePresentMaker(call, source)
  if (
    source.computerId !== null &&
    store.count(makingOff, { computerId: source.computerId, pageId: source.pageId }) > 0
  ) {
    refuse(403, 'making_off', {
      text: 'Making is switched off for this Page on the computer that made this Post.',
    })
  }
  const before = snappedOf(store, source)
  const rows = store.transaction(() =>
    parts.map(({ from, to }) => {
      const known = before.find(other => isSamePart({ from, to }, other))
      if (known) return { ...known, made: false }
      const { id, state } = startPart(call, pipeline, source, { sourcePostId: postId, from, to })
      const toPickUp = state === 'unclaimed'
      const isAway = !toPickUp && isOffline(call.service, source.computerId)
      return {
        from,
        to,
        postId: id,
        made: true,
        ...(toPickUp && { toPickUp }),
        ...(isAway && { computerOff: true }),
      }
    }),
  )
  return rows.some(({ made }) => made) ? created({ posts: rows }) : ok({ posts: rows })
}

function startPart(
  call: PageCall,
  pipeline: Pipeline,
  { makerId, computerId }: Post,
  part: TalkingSnap,
): Post {
  const { service, person } = call
  const post = freePost(call, pipeline)
  // By hand, each paid step has a price on its own button.
  if (pipeline.autonomy !== 'manual' && paysForTools(service.store, pipeline)) {
    return changePost(service, post, { snap: part })
  }
  const making = { makerId, computerId, pickedUpAt: nowOf(call), making: FRESH_MAKING, snap: part }
  return movePost(service, post, 'creating', making, person.id)
}

function paysForTools(store: Store, { id }: Pipeline): boolean {
  const recipe = parseRecipe({ steps: recipeInUse(store, id)?.steps })
  return recipe.ok && recipe.value.steps.some(step => toolPaidBy(step) !== undefined)
}

/** The next Post that nobody has begun, or else a new one in the next free Slot. */
function freePost({ service }: PageCall, pipeline: Pipeline): Post {
  const waiting = service.store
    .list(posts, { pipelineId: pipeline.id, state: 'unclaimed', trial: false }, 'slotAt')
    .find(post => !post.snap && !timeCame(service, post) && !hasWork(service, post.id))
  if (waiting) return waiting
  const slot = pipeline.state === 'live' ? nextFreeSlot(service, pipeline) : undefined
  if (!slot)
    refuse(409, 'no_free_slot', {
      text: "This Pipeline isn't making Posts now, so the other parts have no Slot.",
    })
  return addPost(service, pipeline, { slotAt: slot.at }, slot)
}

function isSamePart(
  one: Omit<TalkingSnap, 'sourcePostId'>,
  other: Omit<TalkingSnap, 'sourcePostId'>,
): boolean {
  return one.from === other.from && one.to === other.to
}
