import type { Area } from '../frame/service-parts.ts'
import { CHANNEL_TABLES } from '../store/channels.ts'
import { PIPELINE_TABLES, pipelines } from '../store/pipelines.ts'
import { passSlots } from '../store/post-slots.ts'
import { POST_TABLES, posts } from '../store/posts.ts'

/** What becomes of Posts with time alone. */
export const postLifeArea: Area = {
  routes: [],
  migrations: { area: 'posts', scripts: [CHANNEL_TABLES + PIPELINE_TABLES + POST_TABLES] },
  timePasses: passSlots,
  pageCounts: ({ store }, pageId) => ({
    pipelines: store.count(pipelines, { pageId }),
    posts: store.count(posts, { pageId }),
  }),
}
