import { HOUR_MS, MINUTE_MS } from '@vellora/records/core/calendar-days.ts'
import { CLIP_EXPIRED_LINE } from '@vellora/records/footage/clip/clip.ts'
import {
  NOTIFICATION_EVENTS,
  type NotificationEvent,
} from '@vellora/records/notifications/notification-events.ts'
import type { Service } from '../base/service-context.ts'
import { type News, notifications, notify } from '../domain/notifications.ts'
import { postSubject } from '../domain/posts/post-news.ts'
import { posts } from '../domain/posts/posts.ts'
import type { DemoCast } from './people.ts'
import type { DemoPipelines } from './pipelines.ts'

/** So many of the newest are still unread. */
const UNREAD = 4

type NewsFacts = Partial<Pick<News, 'pageId' | 'post' | 'channel' | 'pipeline' | 'causedBy' | 'detail'>> & {
  readonly settledBy?: string
}

/** Noa's bell: what the demo's Posts ask of her, and before that every other thing that a bell can tell. */
export function addDemoBell(
  service: Service,
  { noa, amir, lina, bakery, market }: DemoCast,
  { reels, stories, pictures }: DemoPipelines,
): void {
  const { store, now } = service
  const ago = (ms: number) => new Date(now() - ms).toISOString()
  const asked = store.list(notifications, { personId: noa.id }, 'createdAt DESC, id')
  for (const [place, { id }] of asked.entries()) {
    const createdAt = ago((12 + place * 35) * MINUTE_MS)
    store.change(notifications, { id }, { createdAt, read: place >= UNREAD })
  }

  const [published] = store.list(posts, { pipelineId: reels.id, state: 'published' }, 'slotAt DESC')
  const post = published && postSubject(store, published)
  const named = ({ id, name }: { readonly id: string; readonly name: string }) => ({ id, name })
  const tiktok = { platform: 'tiktok', name: 'hollowbakes' }
  const facts: Readonly<Partial<Record<NotificationEvent, NewsFacts>>> = {
    post_unclaimed_reminder: { post, settledBy: amir.id },
    post_expired: { post, detail: CLIP_EXPIRED_LINE },
    autopilot_post_held: { post, detail: 'A caption covers the loaf', settledBy: noa.id },
    autopilot_stopped: { pipeline: named(stories) },
    autopilot_computer_off: { pipeline: named(stories) },
    autopilot_goes_on: { pipeline: named(stories), causedBy: amir.id },
    autopilot_tiktok_pick: { post, detail: 'Instagram and Facebook', settledBy: noa.id },
    clip_refused: { pipeline: named(reels), detail: 'oven-door: it has no clip.mp4.' },
    clips_folder_missing: { detail: '/home/noa/Clips' },
    grok_pick_up_tonight: { post, settledBy: amir.id },
    post_sent_back: { post, causedBy: amir.id },
    post_published: { post },
    post_taken_over: { post, causedBy: amir.id },
    no_computer_can_make: { post },
    waiting_for_ai_usage: { post },
    tiktok_draft_to_finish: { post, channel: tiktok },
    channel_login_expired: { channel: tiktok, settledBy: noa.id },
    pipeline_paused_no_channel: { pipeline: named(pictures) },
    invitation_accepted: { causedBy: lina.id },
    access_changed: { pageId: market.id, causedBy: amir.id },
    removed_from_page: { pageId: market.id, causedBy: amir.id },
    weekly_summary: { detail: '31 Posts published · 182K views · 1 Expired' },
  }
  const askedEvents = new Set(asked.map(({ event }) => event))
  const otherEvents = NOTIFICATION_EVENTS.filter(event => !askedEvents.has(event))
  for (const [place, event] of otherEvents.entries()) {
    const { settledBy = null, ...news } = facts[event] ?? {}
    notify(service, { event, pageId: bakery.id, to: [noa.id], ...news })
    const createdAt = ago((20 + place * 7) * HOUR_MS)
    const done = { createdAt, read: true, settled: settledBy !== null, settledBy }
    store.change(notifications, { personId: noa.id, event }, done)
  }
}
