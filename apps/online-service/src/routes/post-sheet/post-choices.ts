import { loginWorks } from '@vellora/records/channels/channel-login.ts'
import { readChannelEdits } from '@vellora/records/post-sheet/changes/channel-edits.ts'
import { readTiktokChoicesSave } from '@vellora/records/post-sheet/changes/tiktok-choices-answers.ts'
import type { PostState } from '@vellora/records/posts/post-states.ts'
import { TIKTOK_PRIVACY_LEVELS } from '@vellora/records/posts/tiktok-choices.ts'
import { invalid, notFound, valid } from '../../base/refusal.ts'
import { choicesOf, saveChoices } from '../../domain/posts/post-choices.ts'
import { changePlace, isUntried, placesOf } from '../../domain/posts/post-places.ts'
import type { Post } from '../../domain/posts/posts.ts'
import { settlePublishing } from '../../domain/posts/publishing.ts'
import { type Answer, ok } from '../../http/answer.ts'
import type { PageCall, Route } from '../../http/route.ts'
import { postPress, refusePost } from './post-routes.ts'

const ENDED: readonly PostState[] = ['published', 'expired']
const TIKTOK_MOST_SECONDS = 600

/** Where and when one Post goes out, and how on TikTok. */
export const CHOICE_ROUTES: readonly Route[] = [
  postPress('channels', saveChannels),
  postPress('channels/{channelId}/tiktok-creator', tiktokCreator, { method: 'GET' }),
  postPress('tiktok-choices', saveTiktokChoices),
]

/** A Story that goes out beside the Post follows its Channel. */
function saveChannels(call: PageCall, post: Post): Answer {
  const { store, live } = call.service
  if (post.trial || post.state === 'failed' || ENDED.includes(post.state))
    refusePost(call, post, 'not_editable')
  const before = placesOf(store, post.id)
  for (const { channelId, trialReel, ...change } of valid(readChannelEdits(call.body))) {
    const places = before.filter(place => place.channelId === channelId)
    if (places.length === 0) invalid([{ field: 'channels', rule: 'invalid' }])
    if (!places.every(isUntried)) refusePost(call, post, 'channel_locked')
    for (const place of places) {
      const facts = { ...place.facts, ...(trialReel !== undefined && !place.story && { trialReel }) }
      changePlace(store, place, { ...change, facts })
    }
  }
  const after = placesOf(store, post.id).filter(({ story }) => !story)
  if (!after.some(({ included }) => included)) refusePost(call, post, 'none_left')
  // It may have waited for the unticked Channel alone.
  if (post.state === 'publishing') settlePublishing(call.service, post)
  live.changed(post.pageId, 'posts')
  return ok({
    channels: after.map(({ channelId, included, publishAt, facts }) => ({
      channelId,
      included,
      publishAt,
      trialReel: facts.trialReel,
    })),
  })
}

/** The service plays TikTok here: an account whose login works allows everything. */
function tiktokCreator(call: PageCall, post: Post): Answer {
  const { channel } = tiktokPlace(call, post, call.path('channelId')) ?? notFound()
  if (!loginWorks(channel.state)) return ok({ problem: 'Its login has expired.', blocked: false })
  return ok({
    creator: {
      username: channel.name,
      nickname: channel.name,
      privacyOptions: TIKTOK_PRIVACY_LEVELS,
      commentDisabled: false,
      duetDisabled: false,
      stitchDisabled: false,
      maxVideoSeconds: TIKTOK_MOST_SECONDS,
    },
  })
}

function saveTiktokChoices(call: PageCall, post: Post): Answer {
  const { store, live } = call.service
  if (ENDED.includes(post.state)) refusePost(call, post, 'state')
  const saved = valid(readTiktokChoicesSave(call.body))
  const place =
    tiktokPlace(call, post, saved.channelId) ?? invalid(['That is not a TikTok Channel this Post goes to.'])
  if (!isUntried(place) && place.state !== 'failed') refusePost(call, post, 'channel')
  const others = choicesOf(store, post.id).tiktok.filter(({ channelId }) => channelId !== saved.channelId)
  saveChoices(store, post.id, { tiktok: [...others, saved] })
  live.changed(post.pageId, 'posts')
  return ok(saved)
}

function tiktokPlace({ service }: PageCall, post: Post, channelId: string) {
  return placesOf(service.store, post.id).find(
    ({ channel }) => channel.id === channelId && channel.platform === 'tiktok',
  )
}
