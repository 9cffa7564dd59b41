/**
 * A Post that waits for money is tried again now and then: the price may be back where it was, or the account topped up.
 * It stays in its wait meanwhile, so that its Maker can answer at any time. It leaves that once its making got further.
 */

import { MINUTE_MS } from '@vellora/records/core/calendar-days.ts'
import { clamp } from '@vellora/records/core/clamp.ts'
import { eachAlone } from '../../base/each-alone.ts'
import type { Service } from '../../base/service-context.ts'
import { dropNews } from '../notifications.ts'
import { isOffline } from './makers.ts'
import { changePost, movePost } from './post-moves.ts'
import { type Post, type PostWait, posts } from './posts.ts'

const WAITS_FOR_MONEY = ['waiting_for_tool_credits', 'waiting_for_cost_approval'] as const

const SOONEST_MS = 5 * MINUTE_MS
const LATEST_MS = 30 * MINUTE_MS

export function passMoneyWaits(service: Service): void {
  for (const state of WAITS_FOR_MONEY) {
    eachAlone(service.store.list(posts, { state }), post => {
      const { wait, since, autonomy, computerId } = post
      if (!wait || wait.triedNow || autonomy === 'manual' || isOffline(service, computerId)) return
      if (service.now() >= nextTryAt(since, wait))
        changePost(service, post, { wait: { ...wait, triedNow: true } })
    })
  }
}

/** It still waits for the same, of which its Maker was told. */
export function waitAsBefore(service: Service, post: Post, reason: Partial<PostWait>): void {
  if (!post.wait?.triedNow) return
  const { triedNow: _, ...wait } = post.wait
  changePost(service, post, { wait: { ...wait, ...reason, lookedAt: new Date(service.now()).toISOString() } })
}

/** What it waited for is no more, without anybody's answer. */
export function leaveWait(service: Service, post: Post, { back }: PostWait): Post {
  return service.store.transaction(() => {
    dropNews(service, { pageId: post.pageId, event: 'waiting_for_cost_approval', about: post.id })
    return movePost(service, post, back)
  })
}

/** The longer it has waited, the longer until the next try. */
function nextTryAt(since: string, { lookedAt = since }: PostWait): number {
  const last = Date.parse(lookedAt)
  return last + clamp((last - Date.parse(since)) / 2, SOONEST_MS, LATEST_MS)
}
