import type { FeedTab } from '@vellora/records/calendar/feed-tabs.ts'
import { PLATFORMS } from '@vellora/records/channels/channel.ts'
import { sumOf } from '@vellora/records/core/sums.ts'
import type { StatsAsk } from '@vellora/records/stats/stats-headline.ts'
import type { StatsCell } from '@vellora/records/stats/stats-posts.ts'
import { type StatsReason, statsReasonText } from '@vellora/records/stats/stats-reasons.ts'
import type { Service } from '../../frame/service-context.ts'
import { type Channel, channels } from '../channels.ts'
import type { Store } from '../database.ts'
import { type Pipeline, pipelines } from '../pipelines.ts'
import {
  type Counted,
  type Numbers,
  numbersOf,
  type Publishing,
  tellsNumbers,
} from '../posts/post-numbers.ts'
import { latestVersion, type Post, type PostVersion, postChannels, posts } from '../posts/posts.ts'

/** A Post, or the Story that was shared from it, as Stats count it. */
export type StatsEntry = {
  readonly post: Post
  readonly pipeline: Pipeline
  readonly version: PostVersion | undefined
  readonly isStory: boolean
  /** The second place of a Reel that also went out as a Story. */
  readonly isShared: boolean
  readonly publishedAt: string
  readonly latestPublishedAt: string
  /** Where it went out, and what the platforms count there. */
  readonly reached: readonly Reached[]
}
export type Reached = { readonly publishing: Publishing; readonly numbers: Numbers | undefined }

export type Span = { readonly from: string; readonly until: string }

type OnPage = {
  readonly pipelines: ReadonlyMap<string, Pipeline>
  readonly channels: ReadonlyMap<string, Channel>
}

const INTERACTIONS: readonly Counted[] = ['likes', 'comments', 'shares', 'saves']

/** What went out on a Page in a span of time, of the platform, Pipeline and tab that are asked for. */
export function publishedIn(
  service: Service,
  pageId: string,
  { platform, pipeline, tab }: Omit<StatsAsk, 'days'>,
  { from, until }: Span,
): readonly StatsEntry[] {
  const { store } = service
  const sql = `SELECT * FROM posts WHERE pageId = ? AND pipelineId = ifnull(?, pipelineId)
    AND id IN (SELECT postId FROM postChannels WHERE state = 'published' AND publishedAt >= ? AND publishedAt < ?)`
  const onPage = {
    pipelines: byId(store.list(pipelines, { pageId })),
    channels: byId(store.list(channels, { pageId })),
  }
  return store
    .select(posts, sql, pageId, pipeline, from, until)
    .flatMap(post => entriesOf(service, onPage, post, platform))
    .filter(({ publishedAt, isStory }) => publishedAt >= from && publishedAt < until && isOnTab(isStory, tab))
}

/** All that a Channel published up to now. */
export function publishedOn(store: Store, { id: channelId, platform }: Channel): readonly Publishing[] {
  return store
    .list(postChannels, { channelId, state: 'published' })
    .map(({ postId, publishedAt, story }) => ({
      postId,
      channelId,
      publishedAt,
      platform,
      isStory: story,
      lengthSeconds: null,
    }))
}

/** How many there were in all places together. */
export function countCell(reached: readonly Reached[], what: Counted): StatsCell {
  const counts = reached.flatMap(({ numbers }) => numbers?.[what] ?? [])
  return counts.length > 0 ? found(sumOf(counts)) : missing(whyMissing(reached))
}

/** What people did for each view, where it is known. */
export function engagementCell(reached: readonly Reached[]): StatsCell {
  const posts = reached.filter(({ publishing }) => !publishing.isStory)
  if (posts.length === 0 && reached.length > 0) return missing('no_story_rate')
  return rateCell(posts, numbers => sumOf(INTERACTIONS.flatMap(what => numbers[what] ?? [])))
}

/** Something for each view: the seconds watched, or the share of people who skipped it. */
export function eachViewCell(reached: readonly Reached[], what: 'watched' | 'skips'): StatsCell {
  const told = reached.filter(({ numbers }) => numbers?.[what] !== undefined)
  return told.length > 0 ? rateCell(told, numbers => numbers[what] ?? 0) : missing(whyMissing(reached))
}

export function missing(reason: StatsReason): StatsCell {
  return { value: null, why: statsReasonText(reason) }
}

/** The places by their platforms, in the platforms' order. */
export function byPlatform(reached: readonly Reached[]) {
  const groups = Map.groupBy(reached, ({ publishing }) => publishing.platform)
  return PLATFORMS.flatMap(platform => {
    const places = groups.get(platform)
    return places ? [{ platform, places }] : []
  })
}

/** A Reel that was shared as a Story counts as two. */
function entriesOf(
  { store, now }: Service,
  onPage: OnPage,
  post: Post,
  platform: StatsAsk['platform'],
): readonly StatsEntry[] {
  const pipeline = onPage.pipelines.get(post.pipelineId)
  const version = latestVersion(store, post.id)
  const lengthSeconds = version?.lengthSeconds ?? null
  const rows = store
    .list(postChannels, { postId: post.id, state: 'published' }, 'publishedAt')
    .flatMap(({ channelId, publishedAt, story }) => {
      const channel = onPage.channels.get(channelId)
      return channel
        ? [{ channelId, publishedAt, story, platform: channel.platform, state: channel.state }]
        : []
    })
    .filter(row => platform === 'all' || row.platform === platform)
    // YouTube's numbers may only be kept while its login is.
    .filter(row => row.platform !== 'youtube' || row.state !== 'disconnected')

  return [false, true].flatMap(isShared => {
    const isStory = isShared || pipeline?.format === 'story'
    const reached = rows
      .filter(({ story }) => story === isShared)
      .map(({ channelId, publishedAt, platform: on }): Reached => {
        const publishing = { postId: post.id, channelId, publishedAt, platform: on, isStory, lengthSeconds }
        return { publishing, numbers: numbersOf(publishing, now()) }
      })
    const times = reached.flatMap(({ publishing }) => publishing.publishedAt ?? [])
    const [publishedAt, latestPublishedAt] = [times[0], times.at(-1)]
    if (!pipeline || publishedAt === undefined || latestPublishedAt === undefined) return []
    return [{ post, pipeline, version, isStory, isShared, publishedAt, latestPublishedAt, reached }]
  })
}

function byId<Thing extends { readonly id: string }>(things: readonly Thing[]): ReadonlyMap<string, Thing> {
  return new Map(things.map(thing => [thing.id, thing]))
}

function isOnTab(isStory: boolean, tab: FeedTab): boolean {
  return tab === 'all' || (tab === 'stories') === isStory
}

function rateCell(reached: readonly Reached[], countOf: (numbers: Numbers) => number): StatsCell {
  const seen = reached.flatMap(({ numbers }) => (numbers?.views === undefined ? [] : [numbers]))
  if (seen.length === 0) return missing(whyMissing(reached))
  const views = sumOf(seen.map(numbers => numbers.views ?? 0))
  return views === 0 ? missing('no_views') : found(sumOf(seen.map(countOf)) / views)
}

function whyMissing(reached: readonly Reached[]): StatsReason {
  const [first] = reached
  if (!first) return 'no_posts'
  if (reached.every(({ publishing }) => !tellsNumbers(publishing.platform))) return 'no_numbers'
  return reached.some(({ numbers }) => numbers) ? 'not_told' : 'not_read'
}

export function found(value: number): StatsCell {
  return { value, why: null }
}
