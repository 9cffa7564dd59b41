import type { Platform } from '@vellora/records/channels/channel.ts'
import type { PostMusic } from '@vellora/records/posts/picture-post.ts'
import type { Store } from '../../base/database.ts'
import { looksOf } from '../pipeline-looks.ts'
import { type Pipeline, pipelines } from '../pipelines.ts'
import { choicesOf, picturesOf } from './post-choices.ts'
import { tickedPlaces } from './post-places.ts'
import { latestVersion, type Post, type PostVersion } from './posts.ts'

/** The platforms that get a Post of pictures as a Reel with music. The others get the pictures themselves. */
const TAKE_THE_REEL: readonly Platform[] = ['instagram', 'facebook']
const OWN_MUSIC = "TikTok's own recommended music"
const PICTURES_CHANGED = 'No music, since the pictures were changed after it was added'

/** Only a Post of pictures that was made with a track has music. */
export function musicOf(store: Store, post: Post, pipeline: Pipeline): PostMusic | undefined {
  const version = pipeline.format === 'picture' ? latestVersion(store, post.id) : undefined
  if (!version?.reel) return undefined
  const { track } = version.reel
  const on = !choicesOf(store, post.id).musicOff
  const withReel = showsThePictures(store, version) ? track.name : PICTURES_CHANGED
  const textOn = (platform: Platform) => {
    if (on && TAKE_THE_REEL.includes(platform)) return withReel
    return on && platform === 'tiktok' ? OWN_MUSIC : 'No music'
  }
  const platforms = new Set(tickedPlaces(store, post.id).map(({ channel }) => channel.platform))
  return {
    on,
    own: track.assetId !== null,
    track: track.name,
    previewVersion: version.number,
    channels: [...platforms].map(platform => ({ platform, text: textOn(platform) })),
    canRemove: post.state === 'needs_approval' || post.state === 'scheduled',
    canChange: post.state === 'needs_approval',
  }
}

/** Whether a Post of pictures goes out with music there; nothing for any other Post. */
export function hasMusicOn(store: Store, { id, pipelineId }: Post, platform: Platform): boolean | undefined {
  const version = latestVersion(store, id)
  if (!version || store.count(pipelines, { id: pipelineId, format: 'picture' }) === 0) return undefined
  if (choicesOf(store, id).musicOff) return false
  if (TAKE_THE_REEL.includes(platform)) return version.reel !== null && showsThePictures(store, version)
  const isWanted = version.reel !== null || looksOf(store, pipelineId).rulesLook.addMusic
  return isWanted && platform === 'tiktok'
}

/** The Reel is made of the pictures as they came. Once people change them, the pictures go out in its place. */
function showsThePictures(store: Store, { postId, number, reel }: PostVersion): boolean {
  const pictures = picturesOf(store, postId, number)
  return (
    pictures.length === reel?.pictures && pictures.every((picture, place) => picture.number === place + 1)
  )
}
