import { aiMadeLabelPlace } from '@vellora/records/posts/ai-made-label.ts'
import { captionPlatform } from '@vellora/records/posts/captions/caption-rules.ts'
import { CAPTION_KEYS } from '@vellora/records/posts/captions/platform-texts.ts'
import { publishedCaption } from '@vellora/records/posts/captions/published-captions.ts'
import type { Store } from '../../base/database.ts'
import { pipelines } from '../pipelines.ts'
import { audienceOf, isLabelledAiMade, rulesOf, tiktokChoicesOf } from './post-choices.ts'
import { hasMusicOn } from './post-music.ts'
import { isOut, type Place } from './post-places.ts'
import { latestVersion, type Post, type SentPost } from './posts.ts'

/** What the platform of a Channel is given of a Post, as the Post's people and its Pipeline say. */
export function sentPost(store: Store, post: Post, place: Place): SentPost {
  const { channel, story, facts } = place
  const { platform, id: channelId } = channel
  const { trialReel, youtubePrivacy } = { ...facts, ...audienceOf(store, post, place) }
  const { youtubeMadeForKids } = rulesOf(store, post)
  const version = latestVersion(store, post.id)
  const hasCaption = !story && store.count(pipelines, { id: post.pipelineId, format: 'story' }) === 0
  const keys = !hasCaption || !version ? [] : CAPTION_KEYS.filter(key => captionPlatform(key) === platform)
  const withMusic = story ? undefined : hasMusicOn(store, post, platform)
  return {
    captions: Object.fromEntries(keys.map(key => [key, version ? publishedCaption(version, key) : ''])),
    ...(aiMadeLabelPlace(platform, 'direct_post') && { aiMadeLabel: isLabelledAiMade(store, post) }),
    ...(withMusic !== undefined && { withMusic }),
    ...(trialReel !== undefined && { trialReel }),
    ...(platform === 'youtube' && {
      youtubePrivacy,
      madeForKids: youtubeMadeForKids,
    }),
    ...(platform === 'tiktok' && { tiktok: tiktokChoicesOf(store, post, channelId).choices }),
  }
}

/** What it was given where the Post is out, which earlier Posts don't say, and would be given now where it is not. */
export function sentOn(store: Store, post: Post, place: Place): SentPost | null {
  return isOut(place) ? place.sent : sentPost(store, post, place)
}
