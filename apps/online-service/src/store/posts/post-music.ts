import type { Platform } from '@vellora/records/channels/channel.ts'
import type { PostMusic } from '@vellora/records/posts/picture-post.ts'
import type { Store } from '../database.ts'
import type { Pipeline } from '../pipelines.ts'
import { choicesOf } from './post-choices.ts'
import { tickedPlaces } from './post-places.ts'
import { latestVersion, type Post } from './posts.ts'

/** The platforms that get a Post of pictures as a Reel with music. The others get the pictures themselves. */
const TAKE_THE_REEL: readonly Platform[] = ['instagram', 'facebook']

/** Only a Post of pictures that was made with a track has music. */
export function musicOf(store: Store, post: Post, pipeline: Pipeline): PostMusic | undefined {
  const version = pipeline.format === 'picture' ? latestVersion(store, post.id) : undefined
  if (!version?.reel) return undefined
  const { track } = version.reel
  const on = !choicesOf(store, post.id).musicOff
  const platforms = new Set(tickedPlaces(store, post.id).map(({ channel }) => channel.platform))
  return {
    on,
    own: track.assetId !== null,
    track: track.name,
    previewVersion: version.number,
    channels: [...platforms].map(platform => ({
      platform,
      text: on && TAKE_THE_REEL.includes(platform) ? track.name : 'No music',
    })),
    canRemove: post.state === 'needs_approval' || post.state === 'scheduled',
    canChange: post.state === 'needs_approval',
  }
}
