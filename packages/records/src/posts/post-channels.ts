import { CHANNEL_STATES, PLATFORMS, type Platform, platformName } from '../channels/channel.ts'
import { loginWorks, readSkipReason, skippedForLogin } from '../channels/channel-login.ts'
import { readHeldReason } from '../channels/x-month.ts'
import { isBoolean, isString, isText, isTime, isTimeOrNull, isWholePositive } from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import {
  by,
  oneOf,
  onlyIf,
  optional,
  orElse,
  orNull,
  type Read,
  readable,
  readerOf,
  wholeList,
} from '../core/shape.ts'
import { storyRowLabel } from './also-story.ts'
import { COVER_RESULTS } from './cover/post-cover.ts'
import { readPlatformChoices } from './platform-choices.ts'
import { isYoutubePrivacy } from './youtube-privacy.ts'

/** The states of a Post on one Channel, in the order in which they come. */
export const POST_CHANNEL_STATES = [
  'waiting',
  'scheduled',
  'publishing',
  'retrying',
  'processing_on_tiktok',
  'published',
  'failed',
  'skipped',
  'expired',
] as const
export type PostChannelState = (typeof POST_CHANNEL_STATES)[number]
export const isPostChannelState = oneOf(POST_CHANNEL_STATES)

export const TIKTOK_ONLY_ME_UNTIL_AUDIT =
  'TikTok only lets Vellora post as Only me until its Direct Post audit passes, so this one went out as Only me.'

/** A clause; whoever shows it ends the sentence. */
export const YOUTUBE_PRIVATE_UNTIL_AUDIT =
  "YouTube keeps Vellora's uploads Private until Google has reviewed Vellora"

export const MISSED_LINE = 'Its time passed while the online service was away.'

/** A Post's place on one Channel. */
const readPlainChannel = readerOf({
  channelId: isRecordId,
  platform: oneOf(PLATFORMS),
  name: isString,
  included: isBoolean,
  state: isPostChannelState,
  /** The Channel's own time. */
  publishAt: isTimeOrNull,
  publishedAt: isTimeOrNull,
  lastError: orNull(isString),
  /** The platform's id of the published post. */
  platformPostId: optional(isText),
  /** On TikTok, it went to the creator's inbox as a draft. */
  inboxDraft: optional(oneOf([true])),
  onlyMeUntilAudit: optional(oneOf([true])),
  /** It may have gone out although it failed, so a person has to look first. */
  needsCheck: optional(oneOf([true])),
  youtubePrivacy: optional(isYoutubePrivacy),
  /** YouTube keeps it Private. */
  youtubeHeld: optional(oneOf([true])),
  coverResult: optional(oneOf(COVER_RESULTS)),
  retryAt: optional(isTime),
  /** When it was due, where the online service was away at that time. */
  missedAt: optional(isTime),
  skipReason: optional(by(readSkipReason)),
  login: optional(oneOf(CHANNEL_STATES)),
  held: optional(by(readerOf({ why: by(readHeldReason), until: orElse(isTime, null) }))),
  trialReel: optional(isBoolean),
  /** With what it goes out there, or went out. */
  choices: optional(by(readPlatformChoices)),
  /** On the row of the Post's Story. */
  placement: optional(oneOf(['story'])),
})
export type PostChannel = Read<typeof readPlainChannel>

/** On how many of its Channels a Post went out, when not on all. */
const readOutcome = readerOf({ published: isWholePositive, of: isWholePositive })
export type PublishOutcome = Read<typeof readOutcome>

/** What has no meaning on its platform or in its state is left out. */
export function readChannel(value: unknown): PostChannel | undefined {
  const channel = readPlainChannel(value)
  if (!channel) return undefined
  const { needsCheck, youtubePrivacy, youtubeHeld, trialReel, ...rest } = channel
  return {
    ...rest,
    ...(needsCheck && rest.state === 'failed' && { needsCheck }),
    ...(rest.platform === 'youtube' &&
      youtubePrivacy && { youtubePrivacy, ...(youtubeHeld && { youtubeHeld }) }),
    ...(rest.platform === 'instagram' && trialReel !== undefined && { trialReel }),
  }
}

/** The Channels on which a Post also goes out as a Story. */
export function readStories(value: unknown): readonly PostChannel[] {
  if (!Array.isArray(value)) return []
  return readable(value, readChannel).map(channel => ({ ...channel, placement: 'story' }))
}

export function readPlatforms(value: unknown): readonly Platform[] | undefined {
  const platforms = wholeList(value, onlyIf(oneOf(PLATFORMS)))
  return platforms?.length ? platforms : undefined
}

export function readPublishOutcome(value: unknown): PublishOutcome | undefined {
  const outcome = readOutcome(value)
  return outcome && outcome.of > outcome.published ? outcome : undefined
}

/** A Channel as people tell it from the Post's others. */
export function channelLabel(
  channel: Pick<PostChannel, 'channelId' | 'platform' | 'name' | 'placement'>,
  channels: readonly Pick<PostChannel, 'channelId' | 'platform'>[],
): string {
  const { channelId, platform, name, placement } = channel
  const hasNamesake = channels.some(other => other.platform === platform && other.channelId !== channelId)
  const label = hasNamesake ? `${platformName(platform)} · ${name}` : platformName(platform)
  return placement === 'story' ? storyRowLabel(label) : label
}

export function loginMended({ login }: Pick<PostChannel, 'login'>): boolean {
  return login !== undefined && loginWorks(login)
}

/** Whether a Post would pass the Channel over. */
export function loginEnded({ login }: Pick<PostChannel, 'login'>): boolean {
  return login !== undefined && !loginWorks(login)
}

export function failedChannels<Channel extends Pick<PostChannel, 'included' | 'state'>>(
  channels: readonly Channel[],
): readonly Channel[] {
  return channels.filter(({ included, state }) => included && state === 'failed')
}

/** The Channels that wait for somebody to sign in to them again. */
export function channelsToReconnect<
  Channel extends Pick<PostChannel, 'included' | 'state' | 'skipReason' | 'login'>,
>(channels: readonly Channel[]): readonly Channel[] {
  return channels.filter(channel => {
    if (loginMended(channel)) return false
    const hasFailed = channel.included && channel.state === 'failed' && channel.login !== undefined
    return skippedForLogin(channel) || hasFailed
  })
}
