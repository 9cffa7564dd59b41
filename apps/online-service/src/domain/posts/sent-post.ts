import { aiMadeLabelPlace } from '@vellora/records/posts/ai-made-label.ts'
import { captionPlatform } from '@vellora/records/posts/captions/caption-rules.ts'
import { CAPTION_KEYS } from '@vellora/records/posts/captions/platform-texts.ts'
import { publishedCaption } from '@vellora/records/posts/captions/published-captions.ts'
import type { Store } from '../../base/database.ts'
import { rulesOf, tiktokChoicesOf } from './post-choices.ts'
import { hasMusicOn } from './post-music.ts'
import type { Place } from './post-places.ts'
import { latestVersion, type Post, type SentPost } from './posts.ts'

/** What the platform of a Channel is given of a Post, as the Post's people and its Pipeline say. */
export function sentPost(store: Store, post: Post, { channel, story, facts }: Place): SentPost {
  const { platform, id: channelId } = channel
  const { aiMadeLabel, youtubeMadeForKids } = rulesOf(store, post)
  const version = latestVersion(store, post.id)
  const keys = story || !version ? [] : CAPTION_KEYS.filter(key => captionPlatform(key) === platform)
  const withMusic = story ? undefined : hasMusicOn(store, post, platform)
  return {
    captions: Object.fromEntries(keys.map(key => [key, version ? publishedCaption(version, key) : ''])),
    ...(aiMadeLabelPlace(platform, 'direct_post') && { aiMadeLabel }),
    ...(withMusic !== undefined && { withMusic }),
    ...(facts.trialReel !== undefined && { trialReel: facts.trialReel }),
    ...(platform === 'youtube' && {
      youtubePrivacy: facts.youtubePrivacy,
      madeForKids: youtubeMadeForKids,
    }),
    ...(platform === 'tiktok' && { tiktok: tiktokChoicesOf(store, post, channelId).choices }),
  }
}
