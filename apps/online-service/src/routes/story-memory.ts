import { readPastStories } from '@vellora/examples/storybook/past-stories.ts'
import type { Store } from '../base/database.ts'
import { type Post, postOn, posts, stepResults } from '../domain/posts/posts.ts'
import { type Answer, ok } from '../http/answer.ts'
import type { Area, PageCall } from '../http/route.ts'

/** What a Pipeline's past Posts were about, as their AI steps wrote it. */
export const storyMemoryArea: Area = {
  routes: [
    {
      method: 'GET',
      path: '/pages/{pageId}/posts/{postId}/story-memory',
      access: 'editor',
      answer: remember,
    },
  ],
}

function remember({ service: { store }, page, path }: PageCall): Answer {
  const past = pastPosts(store, postOn(store, page.id, path('postId'))).map(post => storyOf(store, post))
  return ok({
    briefs: past.flatMap(({ briefs }) => briefs.slice(-1)),
    scripts: past.flatMap(({ scripts }) => scripts.slice(-1)),
  })
}

/** The oldest first. Without those that will never go out, but with those still being made. */
function pastPosts(store: Store, { id, pipelineId }: Post): readonly Post[] {
  const sql = `SELECT * FROM posts WHERE pipelineId = ? AND id <> ? AND NOT trial AND state <> 'expired'
    AND (state <> 'failed' OR id IN (SELECT postId FROM postVersions)) ORDER BY slotAt, id`
  return store.select(posts, sql, pipelineId, id)
}

/** A Redo tells parts of the story again; the last counts. */
function storyOf(store: Store, { id: postId }: Post) {
  const texts = store.list(stepResults, { postId }, 'version, position').map(({ result }) => result.text)
  return readPastStories({ briefs: texts, scripts: texts }) ?? { briefs: [], scripts: [] }
}
