import { holdsNoLogin } from '@vellora/records/channels/pipeline-channel-pause.ts'
import type { Store } from '../base/database.ts'
import type { Service } from '../base/service-context.ts'
import { type Channel, channels } from './channels.ts'
import { notify, settle } from './notifications.ts'
import { membersWith } from './pages.ts'
import { channelsOf, type Pipeline, pipelines, pipelinesOf } from './pipelines.ts'
import { syncSlots } from './posts/post-slots.ts'
import { postChannels, posts } from './posts/posts.ts'
import { settlePublishing } from './posts/publishing.ts'

/** Whether a Pipeline is live and holds no other login than this Channel's. */
export function pausesWithout(store: Store, pipeline: Pipeline, channel: Channel): boolean {
  if (pipeline.state !== 'live' || !pipeline.channelIds.includes(channel.id)) return false
  const states = channelsOf(store, pipeline).map(({ id, state }) =>
    id === channel.id ? 'disconnected' : state,
  )
  return holdsNoLogin(states)
}

/** Returns the Pipelines that paused with the Channel. Posts ahead skip it when their time comes. */
export function disconnectChannel(service: Service, channel: Channel, by: string): readonly Pipeline[] {
  const { store, live } = service
  const { id, pageId } = channel
  const paused = pipelinesOf(store, pageId).filter(pipeline => pausesWithout(store, pipeline, channel))
  store.transaction(() => {
    store.change(channels, { id }, { state: 'disconnected', loginExpiredAt: null })
    settle(service, { pageId, event: 'channel_login_expired', about: id }, by)
    for (const pipeline of paused) pauseForNoChannel(service, pipeline)
    leaveOutOfPosts(service, channel)
  })
  for (const change of ['channels', 'pipelines', 'posts'] as const) live.changed(pageId, change)
  return paused
}

function pauseForNoChannel(service: Service, { id, name, pageId }: Pipeline): void {
  service.store.change(pipelines, { id }, { state: 'paused', pausedNoChannel: true })
  syncSlots(service, id)
  notify(service, {
    event: 'pipeline_paused_no_channel',
    pageId,
    to: membersWith(service.store, pageId, 'editor'),
    pipeline: { id, name },
    about: id,
  })
}

/** A Post that goes out elsewhere no longer waits for this Channel. One that went out nowhere keeps its reason. */
function leaveOutOfPosts(service: Service, { id: channelId, pageId }: Channel): void {
  const { store } = service
  const wentOut = store
    .list(posts, { pageId, state: 'failed' })
    .filter(({ id: postId }) => store.count(postChannels, { postId, state: 'published' }) > 0)
  for (const post of [...wentOut, ...store.list(posts, { pageId, state: 'publishing' })]) {
    const postId = post.id
    for (const { story, state, facts } of store.list(postChannels, { postId, channelId })) {
      if (state !== 'failed' && state !== 'skipped') continue
      const { skipReason: _, ...rest } = facts
      store.change(
        postChannels,
        { postId, channelId, story },
        { state: 'skipped', lastError: null, facts: rest },
      )
    }
    settlePublishing(service, post)
  }
}
