import type { Platform } from '@vellora/records/channels/channel.ts'
import { type PostMusic, SILENCED_BY_CHANGE } from '@vellora/records/posts/picture-post.ts'
import type { Store } from '../../base/database.ts'
import { type Pipeline, pipelines } from '../pipelines.ts'
import { choicesOf, picturesOf, rulesOf } from './post-choices.ts'
import { placesOf } from './post-places.ts'
import { latestVersion, type Post, type PostVersion, versionFiles } from './posts.ts'

/** The platforms that get a Post of pictures as a Reel with music. The others get the pictures themselves. */
const TAKE_THE_REEL: readonly Platform[] = ['instagram', 'facebook']
const OWN_MUSIC = "TikTok's own recommended music"

/**
 * Only a Post of pictures has music: the track that it was made with, or what TikTok adds by itself. It names the
 * unticked Channels' platforms too, as a person may tick them in the same press that approves.
 */
export function musicOf(store: Store, post: Post, pipeline: Pipeline): PostMusic | undefined {
  const version = pipeline.format === 'picture' ? latestVersion(store, post.id) : undefined
  if (!version) return undefined
  const track = version.reel?.track
  const platforms = [...new Set(placesOf(store, post.id).map(({ channel }) => channel.platform))]
  if (!track && !(platforms.includes('tiktok') && tiktokAddsMusic(store, post, version))) return undefined
  const on = !choicesOf(store, post.id).musicOff
  const withReel = track && (showsThePictures(store, version) ? track.name : SILENCED_BY_CHANGE)
  const textOn = (platform: Platform) => {
    if (on && withReel && TAKE_THE_REEL.includes(platform)) return withReel
    return on && platform === 'tiktok' ? OWN_MUSIC : 'No music'
  }
  return {
    on,
    own: track !== undefined && track.assetId !== null,
    track: track?.name ?? null,
    previewVersion: track ? version.number : null,
    channels: platforms.map(platform => ({ platform, text: textOn(platform) })),
    canRemove: post.state === 'needs_approval' || post.state === 'scheduled',
    canChange: track !== undefined && post.state === 'needs_approval',
  }
}

/** Whether a Post of pictures goes out with music there; `undefined` for any other Post. */
export function hasMusicOn(store: Store, post: Post, platform: Platform): boolean | undefined {
  const version = latestVersion(store, post.id)
  if (!version || store.count(pipelines, { id: post.pipelineId, format: 'picture' }) === 0) return undefined
  if (choicesOf(store, post.id).musicOff) return false
  if (TAKE_THE_REEL.includes(platform)) return version.reel !== null && showsThePictures(store, version)
  return platform === 'tiktok' && tiktokAddsMusic(store, post, version)
}

/** Not to a video, which may be handed in by hand in place of the pictures. */
function tiktokAddsMusic(store: Store, post: Post, { number, reel }: PostVersion): boolean {
  const hasPictures = () =>
    store.count(versionFiles, { postId: post.id, version: number, kind: 'picture' }) > 0
  return reel !== null || (rulesOf(store, post).addMusic && hasPictures())
}

/** The Reel is made of the pictures as they came. Once people change them, the pictures go out in its place. */
function showsThePictures(store: Store, { postId, number, reel }: PostVersion): boolean {
  const pictures = picturesOf(store, postId, number)
  return (
    pictures.length === reel?.pictures && pictures.every((picture, place) => picture.number === place + 1)
  )
}
