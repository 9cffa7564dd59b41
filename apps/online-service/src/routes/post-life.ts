import { CHANNEL_TABLES, channels } from '../domain/channels.ts'
import {
  DELETED_PIPELINES,
  FORMER_NAMES,
  LIVE_WHEN_TESTED,
  NEEDS_IDEA,
  PIPELINE_MAKERS,
  PIPELINE_TABLES,
  pipelinesOf,
  REFUSED_RECIPES,
} from '../domain/pipelines.ts'
import { passMoneyWaits } from '../domain/posts/look-again.ts'
import { letGoAll, passLook, passStranded } from '../domain/posts/makers.ts'
import { passExpiry } from '../domain/posts/post-expiry.ts'
import { dropPageFiles } from '../domain/posts/post-files.ts'
import { passSlots } from '../domain/posts/post-slots.ts'
import {
  CREDITS_USED_KEPT,
  NO_CREDITS_USED,
  PAID_BEFORE,
  PICTURES_SAY,
  PLANNED_AT,
  PLATFORM_RULES,
  POST_TABLES,
  POSTS_BY_FILE,
  POSTS_BY_STATE,
  POSTS_BY_TIME,
  SENT_POSTS,
  SHORT_TEXTS,
  STEP_COMPUTERS,
  STEP_ORDERS,
  TRIED_IN_THEIR_WAIT,
} from '../domain/posts/post-tables.ts'
import { posts } from '../domain/posts/posts.ts'
import { passPublishing } from '../domain/posts/publishing.ts'
import type { Area } from '../http/route.ts'

/** What becomes of Posts by time alone, and when their people go. */
export const postLifeArea: Area = {
  routes: [],
  migrations: {
    area: 'posts',
    scripts: [
      CHANNEL_TABLES + PIPELINE_TABLES + POST_TABLES,
      DELETED_PIPELINES,
      CREDITS_USED_KEPT + NO_CREDITS_USED,
      REFUSED_RECIPES,
      SENT_POSTS,
      STEP_ORDERS,
      STEP_COMPUTERS,
      LIVE_WHEN_TESTED,
      PLANNED_AT,
      PICTURES_SAY,
      PAID_BEFORE,
      PLATFORM_RULES,
      POSTS_BY_STATE,
      POSTS_BY_FILE,
      FORMER_NAMES,
      POSTS_BY_TIME,
      TRIED_IN_THEIR_WAIT,
      PIPELINE_MAKERS,
      SHORT_TEXTS,
      NEEDS_IDEA,
    ],
  },
  timePasses(service) {
    passLook(service)
    passExpiry(service)
    passPublishing(service)
    passSlots(service)
    passStranded(service)
    passMoneyWaits(service)
  },
  pageCounts: ({ store }, pageId) => ({
    channels: store.list(channels, { pageId }).filter(({ state }) => state !== 'disconnected').length,
    pipelines: pipelinesOf(store, pageId).length,
    posts: store.count(posts, { pageId, trial: false }),
  }),
  pageDeleted: dropPageFiles,
  makesNoLonger: letGoAll,
}
