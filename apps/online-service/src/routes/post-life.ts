import type { Area } from '../frame/service-context.ts'
import { CHANNEL_TABLES, channels } from '../store/channels.ts'
import { DELETED_PIPELINES, PIPELINE_TABLES, pipelinesOf, REFUSED_RECIPES } from '../store/pipelines.ts'
import { letGoAll, passStranded } from '../store/posts/makers.ts'
import { passExpiry } from '../store/posts/post-expiry.ts'
import { dropPageFiles } from '../store/posts/post-files.ts'
import { passSlots } from '../store/posts/post-slots.ts'
import {
  CREDITS_USED_KEPT,
  NO_CREDITS_USED,
  POST_TABLES,
  posts,
  SENT_POSTS,
  STEP_COMPUTERS,
  STEP_ORDERS,
} from '../store/posts/posts.ts'
import { passPublishing } from '../store/posts/publishing.ts'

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
    ],
  },
  timePasses(service) {
    passExpiry(service)
    passPublishing(service)
    passSlots(service)
    passStranded(service)
  },
  pageCounts: ({ store }, pageId) => ({
    channels: store.list(channels, { pageId }).filter(({ state }) => state !== 'disconnected').length,
    pipelines: pipelinesOf(store, pageId).length,
    posts: store.count(posts, { pageId, trial: false }),
  }),
  pageDeleted: dropPageFiles,
  makesNoLonger: letGoAll,
}
