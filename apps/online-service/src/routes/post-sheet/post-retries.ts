import { loginWorks } from '@vellora/records/channels/channel-login.ts'
import { fieldsOf, isTextList } from '@vellora/records/core/parsed.ts'
import { canRetryStepNow } from '@vellora/records/making/making-failure.ts'
import { BEING_MADE_STATES, BY_HAND_STATES } from '@vellora/records/posts/post-states.ts'
import { invalid } from '../../base/refusal.ts'
import { settle } from '../../domain/notifications.ts'
import { FRESH_MAKING, letGo, stopMaking } from '../../domain/posts/makers.ts'
import { isRemade, movePost } from '../../domain/posts/post-moves.ts'
import { changePlace, channelRefs, type Place, tickedPlaces } from '../../domain/posts/post-places.ts'
import { creditCapOf, pipelineOfPost } from '../../domain/posts/post-sheet.ts'
import { timeCame } from '../../domain/posts/post-times.ts'
import type { Post } from '../../domain/posts/posts.ts'
import { type Answer, ok } from '../../http/answer.ts'
import type { PageCall, Route } from '../../http/route.ts'
import { postPress, refusePost, requireMaker } from './post-routes.ts'
import { requirePresentMaker } from './post-send-back.ts'

/** How a Post goes on after its making or its publishing stopped. */
export const RETRY_ROUTES: readonly Route[] = [
  postPress('making/retry', retryMaking),
  postPress('making/retry-step', retryStep),
  postPress('cost-approval/ok', costOk),
  postPress('cost-approval/stop', costStop),
  postPress('let-go', letGoByHand),
  postPress('publishing/retry', retryPublishing),
  postPress('publish-now', publishNow),
]

function retryMaking(call: PageCall, post: Post): Answer {
  if (!BEING_MADE_STATES.includes(post.state)) refusePost(call, post, 'not_making')
  requirePresentMaker(call, post)
  requireMaker(call, post)
  if (post.state !== 'waiting_for_tool_credits' || !post.wait) refusePost(call, post, 'not_waiting')
  return moved(movePost(call.service, post, post.wait.back, {}, call.person.id))
}

function retryStep(call: PageCall, post: Post): Answer {
  const { service, person } = call
  const { failure } = post
  const ordersAgain = fieldsOf(call.body).orderAgain === true
  if (post.state !== 'failed') refusePost(call, post, 'not_failed')
  if (!failure) refusePost(call, post, 'not_making_failure')
  requirePresentMaker(call, post)
  if (ordersAgain) requireMaker(call, post)
  if (ordersAgain && failure.kind !== 'may_have_charged') refusePost(call, post, 'nothing_to_order')
  if (!isRemade(post) && timeCame(service, post)) refusePost(call, post, 'slot_came')
  if (!canRetryStepNow(failure, creditCapOf(pipelineOfPost(service.store, post), failure.tool)))
    refusePost(call, post, 'cap_not_raised')
  // An earlier word to order again does not cover this try.
  const { orderAgain: _, progress: __, ...before } = post.making ?? FRESH_MAKING
  const making = {
    ...before,
    stepRetries: before.stepRetries + 1,
    ...(ordersAgain && { orderAgain: failure.step.id }),
  }
  return moved(
    movePost(service, post, isRemade(post) ? 'changes_requested' : 'creating', { making }, person.id),
  )
}

function costOk(call: PageCall, post: Post): Answer {
  const { back, cost } = costWaitOf(call, post)
  const { tool, extra } = fieldsOf(call.body)
  if (tool !== cost.tool || extra !== cost.extra) refusePost(call, post, 'wait_changed')
  const before = post.making ?? FRESH_MAKING
  const costExtras = { ...before.costExtras, [cost.tool]: (before.costExtras[cost.tool] ?? 0) + cost.extra }
  const making = { ...before, costExtras, costOks: before.costOks + 1 }
  return moved(movePost(call.service, post, back, { making }, call.person.id))
}

function costStop(call: PageCall, post: Post): Answer {
  costWaitOf(call, post)
  stopMaking(call.service, post, call.person.id)
  return ok({ id: post.id, state: 'unclaimed' })
}

function letGoByHand(call: PageCall, post: Post): Answer {
  requireMaker(call, post)
  if (post.autonomy !== 'manual' || !BY_HAND_STATES.includes(post.state))
    refusePost(call, post, 'not_by_hand')
  return moved(letGo(call.service, post, call.person.id))
}

/** A Channel on which the Post is out is never tried again. */
function retryPublishing(call: PageCall, post: Post): Answer {
  if (post.state !== 'failed' && post.state !== 'publishing') refusePost(call, post, 'not_failed')
  if (post.failure) refusePost(call, post, 'making_failure')
  const { channels } = fieldsOf(call.body)
  if (channels !== undefined && !isTextList(channels)) invalid([{ field: 'channels', rule: 'invalid' }])
  const missing = tickedPlaces(call.service.store, post.id).filter(
    place => place.state === 'failed' || isSkipped(place),
  )
  if (channels?.some(id => !missing.some(({ channelId }) => channelId === id)))
    refusePost(call, post, 'channel_not_failed')
  const asked = missing.filter(({ channelId }) => channels?.includes(channelId) ?? true)
  if (asked.length === 0) refusePost(call, post, post.state === 'failed' ? 'nothing_failed' : 'not_failed')
  const { publishing } = publishAgain(call, post, asked)
  return ok({ id: post.id, state: 'publishing', channels: publishing.map(({ channelId }) => channelId) })
}

function publishNow(call: PageCall, post: Post): Answer {
  const hasBegun = post.state === 'publishing' || (post.state === 'failed' && !post.failure)
  if (!hasBegun) refusePost(call, post, 'wrong_state', { stillDead: [] })
  const skipped = tickedPlaces(call.service.store, post.id).filter(isSkipped)
  if (skipped.length === 0) refusePost(call, post, 'nothing_skipped', { stillDead: [] })
  return ok({ id: post.id, state: 'publishing', ...publishAgain(call, post, skipped) })
}

function publishAgain(call: PageCall, post: Post, places: readonly Place[]) {
  const { service, person } = call
  const ready = places.filter(({ channel }) => loginWorks(channel.state))
  const stillDead = channelRefs(places.filter(place => !ready.includes(place)))
  if (ready.length === 0) refusePost(call, post, 'login_dead', { stillDead })
  for (const place of ready) {
    const { skipReason: _, needsCheck: __, missedAt: ___, ...facts } = place.facts
    changePlace(service.store, place, { state: 'retrying', lastError: null, facts })
  }
  if (post.state === 'failed') movePost(service, post, 'publishing', {}, person.id)
  else {
    settle(service, { pageId: post.pageId, event: 'post_failed', about: post.id }, person.id)
    service.live.changed(post.pageId, 'posts')
  }
  return { publishing: channelRefs(ready), stillSkipped: stillDead }
}

function costWaitOf(call: PageCall, post: Post) {
  requireMaker(call, post)
  if (!post.wait?.cost) refusePost(call, post, 'not_waiting')
  return { back: post.wait.back, cost: post.wait.cost }
}

function isSkipped({ state, facts }: Place): boolean {
  return state === 'skipped' && facts.skipReason !== undefined
}

function moved({ id, state }: Post): Answer {
  return ok({ id, state })
}
