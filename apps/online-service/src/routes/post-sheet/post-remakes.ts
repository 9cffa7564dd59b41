import type { MakingWork } from '@vellora/records/making/making-post.ts'
import { BEING_MADE_STATES } from '@vellora/records/posts/post-states.ts'
import { FRESH_MAKING, keepAsMade } from '../../domain/posts/makers.ts'
import { changePost, isRemade, movePost } from '../../domain/posts/post-moves.ts'
import { notifyOfPost } from '../../domain/posts/post-news.ts'
import { latestVersion, type Post, postVersions } from '../../domain/posts/posts.ts'
import { remakePlace } from '../../domain/posts/remake-place.ts'
import { keepingCosts } from '../../domain/posts/spent-so-far.ts'
import { type Answer, ok } from '../../http/answer.ts'
import type { PageCall, Route } from '../../http/route.ts'
import { makerOf } from '../making/maker-calls.ts'
import { postPress, refusePost } from './post-routes.ts'

/** Whoever waits for a remake can have it made on their own Computer, or keep the Version that there is. */
export const REMAKE_ROUTES: readonly Route[] = [
  postPress('remake/here', remakeHere),
  postPress('remake/stop', stopRemake),
]

type Remaker = Pick<Post, 'makerId' | 'computerId' | 'pickedUpAt'> & { readonly fromOnline: boolean }

/**
 * Who makes a Post again. It comes to the Computer that asks when the one that has it is off. There, and after a remake
 * that was stopped, it begins with what is kept online of the Version that it makes anew.
 */
export function remakerOf(call: PageCall, post: Post): Remaker {
  const { service, session, person } = call
  const { makerId, computerId, pickedUpAt } = post
  const isHere = remakePlace(service, post, session.computerId).startsWith('here')
  if (!isHere || session.computerId === null || session.computerId === computerId) {
    const now = new Date(service.now()).toISOString()
    return { makerId, computerId, pickedUpAt: pickedUpAt ?? now, fromOnline: pickedUpAt === null }
  }
  if (makerId !== null && makerId !== person.id) {
    notifyOfPost(service, post, { event: 'post_taken_over', to: [makerId], causedBy: person.id })
  }
  return { ...makerOf(call, session.computerId), fromOnline: true }
}

export function remaking({ fromOnline, ...maker }: Remaker, work: MakingWork): Partial<Post> {
  return { ...maker, making: { ...FRESH_MAKING, work, ...(fromOnline && { takeOver: 'carry_on' }) } }
}

function remakeHere(call: PageCall, post: Post): Answer {
  const { service, session, person } = call
  const { id, state, making } = post
  if (!isRemade(post) || !making || !BEING_MADE_STATES.includes(state)) refusePost(call, post, 'not_remaking')
  // Its answer was lost, and it is asked again.
  if (post.computerId !== null && post.computerId === session.computerId) return ok({ id, state })
  const place = remakePlace(service, post, session.computerId)
  if (place === 'elsewhere') refusePost(call, post, 'maker_online')
  if (place === 'elsewhere_off') refusePost(call, post, 'not_here')
  const changes = remaking(remakerOf(call, post), askedBy(call, post, making.work))
  keepingCosts(service.store, post)
  const moved =
    state === 'changes_requested'
      ? changePost(service, post, changes)
      : movePost(service, post, 'changes_requested', changes, person.id)
  return ok({ id, state: moved.state })
}

/** Who asked for a Redo and now makes it needs no OK of their own. */
function askedBy({ service, person }: PageCall, { id }: Post, work: MakingWork): MakingWork {
  const version = latestVersion(service.store, id)
  if (work.kind !== 'redo' || version?.redo?.by !== person.id) return work
  const redo = { ...version.redo, ok: true }
  service.store.change(postVersions, { postId: id, number: version.number }, { redo })
  return { ...work, approved: true }
}

function stopRemake(call: PageCall, post: Post): Answer {
  const { state, failure } = post
  const isStopped = state === 'failed' && failure !== null
  if (!isRemade(post) || !(isStopped || BEING_MADE_STATES.includes(state)))
    refusePost(call, post, 'not_remaking')
  const kept = keepAsMade(call.service, post, call.person.id)
  return ok({ id: kept.id, state: kept.state })
}
