import { HOUR_MS, MINUTE_MS } from '@vellora/records/core/calendar-days.ts'
import { SAFETY_STOP_AFTER } from '@vellora/records/making/autopilot.ts'
import type { Store } from '../base/database.ts'
import type { Pipeline, StandingOk } from './pipelines.ts'
import { wasMissed } from './posts/post-places.ts'
import { goesOutAt } from './posts/post-times.ts'
import { latestVersion, type Post, postChannels, posts } from './posts/posts.ts'
import { paidSteps } from './posts/step-results.ts'

/** A Post whose time comes expires within seconds. */
const NOTICED_LATE_MS = 5 * MINUTE_MS
/** What goes wrong closer together is one night's trouble. */
const NEXT_NIGHT_MS = 18 * HOUR_MS
/** A run of trouble among older Posts than these would have ended the OK already. */
const POSTS_LOOKED_AT = 20

export type Trouble = 'checks' | 'publish' | 'expired' | 'missed' | 'mixed'
export type Troubled = { readonly post: Post; readonly trouble: Trouble }

/** The Posts in a row that came to nothing, once they end the OK. Only what happened since it was given counts. */
export function runOfTrouble(
  store: Store,
  { id, autonomy }: Pipeline,
  standing: StandingOk,
): readonly Troubled[] | undefined {
  const sql = `SELECT * FROM posts WHERE pipelineId = ? AND NOT trial AND autonomy = ?
    AND coalesce(pickedUpAt, since) >= ? ORDER BY slotAt DESC LIMIT ?`
  const last = store.select(posts, sql, id, autonomy, standing.since, POSTS_LOOKED_AT).toReversed()
  let run: readonly Troubled[] = []
  for (const post of last) {
    const trouble = troubleOf(store, post)
    if (!trouble && !post.deleted) run = []
    if (!trouble || isExcused(store, post, trouble, standing)) continue
    const before = run.at(-1)
    if (!before || !isSameNight(before.post, post, trouble)) run = [...run, { post, trouble }]
    if (run.length === SAFETY_STOP_AFTER) return run
  }
  return undefined
}

function troubleOf(store: Store, post: Post): Trouble | undefined {
  const { id, state, autonomy, heldBack, failure, deleted, making } = post
  if (heldBack) return 'checks'
  const places = store.list(postChannels, { postId: id })
  const isOut = places.some(place => place.state === 'published')
  // Autopilot also stops for one Channel that needs a person.
  if (state === 'failed' && (autonomy === 'autopilot' || !isOut)) return failure ? 'mixed' : 'publish'
  if (deleted || (state !== 'expired' && state !== 'needs_approval')) return undefined
  // Once somebody sent it back, it waits for them, not since the service was away.
  if (wasMissed(places)) return making?.work.kind === 'make' ? 'missed' : undefined
  if (state === 'needs_approval') return undefined
  // The service let nobody hand it in.
  return expiredLate(store, post) && !latestVersion(store, id) ? 'missed' : 'expired'
}

/** Only what was bought counts against the evening OK, and against Autopilot where the service was away. */
function isExcused(store: Store, post: Post, trouble: Trouble, { resumedAt = '' }: StandingOk): boolean {
  const { state, since, autonomy, making } = post
  const isOver = state === 'failed' || state === 'expired'
  if (isOver && since < resumedAt) return true
  // It waited for an approval until then.
  if (trouble !== 'missed' && expiredLate(store, post)) return true
  if (autonomy === 'autopilot') return trouble === 'missed' && !wasBought(store, post)
  return making?.standing !== 'eveningPickUp' || !wasBought(store, post)
}

function expiredLate(store: Store, post: Post): boolean {
  return (
    post.state === 'expired' && Date.parse(post.since) - Date.parse(goesOutAt(store, post)) > NOTICED_LATE_MS
  )
}

function wasBought(store: Store, post: Post): boolean {
  const made = latestVersion(store, post.id)
  if (!made) return paidSteps(store, post).length > 0
  const { spent } = made.extras
  return !spent || Object.values(spent).some(amount => amount > 0)
}

function isSameNight(one: Post, other: Post, trouble: Trouble): boolean {
  const apartMs = Math.abs(Date.parse(other.since) - Date.parse(one.since))
  return (other.autonomy !== 'autopilot' || trouble === 'missed') && apartMs < NEXT_NIGHT_MS
}
