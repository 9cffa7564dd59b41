import { appendFileSync, mkdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { isTime } from '@vellora/records/core/parsed.ts'
import { eachAlone } from '../../base/each-alone.ts'
import type { Service } from '../../base/service-context.ts'
import { dropNews } from '../notifications.ts'
import { movePost } from './post-moves.ts'
import { latestVersion, type PostChannelRow, postChannels, posts } from './posts.ts'

const NOTES = 'gone-out'

type GoneOut = Pick<PostChannelRow, 'postId' | 'channelId' | 'story'> & {
  readonly publishedAt: string
  readonly platformPostId: string
}

/** What is out is written down outside the data, too, where no backup of it takes it along. */
export function noteGoneOut({ store, stateFolder }: Service, row: PostChannelRow): void {
  const { publishedAt, postId, channelId, story, facts } = row
  if (stateFolder === undefined || publishedAt === null) return
  const line = [publishedAt, postId, channelId, story ? 'story' : 'post', facts.platformPostId].join(' ')
  store.afterCommit(() => {
    try {
      mkdirSync(stateFolder, { recursive: true })
      appendFileSync(join(stateFolder, NOTES), `\n${line}`)
    } catch {
      // Then an older copy of the data may publish it again, but Posts go out.
    }
  })
}

/** Data that was put back from a backup doesn't know what went out since, and would publish it again. */
export function recallGoneOut(service: Service): void {
  const { store } = service
  eachAlone(notesOf(service), ({ publishedAt, platformPostId, ...place }) => {
    const row = store.find(postChannels, place)
    if (!row || row.state === 'published') return
    const facts = { ...row.facts, platformPostId }
    store.transaction(() => {
      store.change(postChannels, place, { state: 'published', publishedAt, lastError: null, facts })
      endIfOut(service, place.postId, publishedAt)
    })
  })
}

/** Where some of its Channels are still ahead, a Post goes on as it stands, unless it was made only since the backup. */
function endIfOut(service: Service, id: string, publishedAt: string): void {
  const { store } = service
  const post = store.find(posts, { id })
  if (!post || post.state === 'published') return
  const places = store.list(postChannels, { postId: id, included: true })
  if (latestVersion(store, id) && !places.every(({ state }) => state === 'published')) return
  // What the bell still asks for was done.
  dropNews(service, { pageId: post.pageId, about: id, settled: false })
  const wasEarlier = publishedAt < (post.publishAt ?? post.slotAt)
  // The backup may have it in any state, and a Post that failed becomes published like this, too.
  movePost(service, { ...post, state: 'failed' }, 'published', wasEarlier ? { publishAt: publishedAt } : {})
}

function notesOf({ stateFolder }: Service): readonly GoneOut[] {
  if (stateFolder === undefined) return []
  try {
    return readFileSync(join(stateFolder, NOTES), 'utf8').split('\n').flatMap(readLine)
  } catch {
    return []
  }
}

/** A full disk may have cut a line off. */
function readLine(line: string): readonly GoneOut[] {
  const [publishedAt, postId, channelId, kind, platformPostId] = line.split(' ')
  if (!isTime(publishedAt) || !postId || !channelId || !platformPostId) return []
  return [{ publishedAt, postId, channelId, story: kind === 'story', platformPostId }]
}
