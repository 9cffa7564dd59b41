import {
  CHANNEL_STATES,
  type ChannelState,
  PLATFORMS,
  type Platform,
  platformName,
} from '../channels/channel.ts'
import { loginWorks, readSkipReason, type SkipReason, skippedForLogin } from '../channels/channel-login.ts'
import { readHeldReason, type XHeldReason } from '../channels/x-month.ts'
import { fieldsOf, isOneOf, isRecord, isText, isTime, isTimeOrNull, isWholePositive } from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import { storyRowLabel } from './also-story.ts'
import { COVER_RESULTS } from './cover/post-cover.ts'
import { isYoutubePrivacy, type YoutubePrivacy } from './youtube-privacy.ts'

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

export const TIKTOK_ONLY_ME_UNTIL_AUDIT =
  'TikTok only lets Vellora post as Only me until its Direct Post audit passes, so this one went out as Only me.'

/** A clause; whoever shows it ends the sentence. */
export const YOUTUBE_PRIVATE_UNTIL_AUDIT =
  "YouTube keeps Vellora's uploads Private until Google has reviewed Vellora"

/** What only some Channels of a Post have. */
type ChannelExtras = {
  /** The platform's id of the published post. */
  readonly platformPostId?: string
  /** On TikTok, it went to the creator's inbox as a draft. */
  readonly inboxDraft?: true
  readonly onlyMeUntilAudit?: true
  /** It may have gone out although it failed, so a person has to look first. */
  readonly needsCheck?: true
  readonly youtubePrivacy?: YoutubePrivacy
  /** YouTube keeps it Private. */
  readonly youtubeHeld?: true
  readonly coverResult?: (typeof COVER_RESULTS)[number]
  readonly retryAt?: string
  readonly skipReason?: SkipReason
  readonly login?: ChannelState
  readonly held?: { readonly why: XHeldReason; readonly until: string | null }
  readonly trialReel?: boolean
  /** On the row of the Post's Story. */
  readonly placement?: 'story'
}

/** A Post's place on one Channel. */
export type PostChannel = ChannelExtras & {
  readonly channelId: string
  readonly platform: Platform
  readonly name: string
  readonly included: boolean
  readonly state: PostChannelState
  /** The Channel's own time. */
  readonly publishAt: string | null
  readonly publishedAt: string | null
  readonly lastError: string | null
}

/** On how many of its Channels a Post went out, when not on all. */
export type PublishOutcome = { readonly published: number; readonly of: number }

export function isPostChannelState(value: unknown): value is PostChannelState {
  return isOneOf(POST_CHANNEL_STATES, value)
}

export function readChannel(value: unknown): PostChannel | null {
  if (!isRecord(value)) return null
  const { channelId, platform, name, included, state, publishAt, publishedAt, lastError } = value
  if (!isRecordId(channelId) || !isOneOf(PLATFORMS, platform) || typeof name !== 'string') return null
  if (typeof included !== 'boolean' || !isPostChannelState(state)) return null
  if (!isTimeOrNull(publishAt) || !isTimeOrNull(publishedAt)) return null
  if (lastError !== null && typeof lastError !== 'string') return null
  return {
    channelId,
    platform,
    name,
    included,
    state,
    publishAt,
    publishedAt,
    lastError,
    ...readExtras(value, platform, state),
  }
}

/** The Channels on which a Post also goes out as a Story. */
export function readStories(value: unknown): readonly PostChannel[] {
  if (!Array.isArray(value)) return []
  return Array.from(value, readChannel)
    .filter(channel => channel !== null)
    .map(channel => ({ ...channel, placement: 'story' }))
}

export function readPlatforms(value: unknown): readonly Platform[] | null {
  if (!Array.isArray(value) || value.length === 0) return null
  const platforms = Array.from(value).filter(platform => isOneOf(PLATFORMS, platform))
  return platforms.length === value.length ? platforms : null
}

export function readPublishOutcome(value: unknown): PublishOutcome | null {
  const { published, of } = fieldsOf(value)
  if (!isWholePositive(published) || !isWholePositive(of)) return null
  return of > published ? { published, of } : null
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

/** What does not read here is left out. */
function readExtras(
  value: Readonly<Record<string, unknown>>,
  platform: Platform,
  state: PostChannelState,
): ChannelExtras {
  const { platformPostId, youtubePrivacy, coverResult, retryAt, login, trialReel } = value
  const skipReason = readSkipReason(value.skipReason)
  const held = readHeld(value.held)
  return {
    ...(isText(platformPostId) && { platformPostId }),
    ...(value.inboxDraft === true && { inboxDraft: true }),
    ...(value.onlyMeUntilAudit === true && { onlyMeUntilAudit: true }),
    ...(value.needsCheck === true && state === 'failed' && { needsCheck: true }),
    ...(platform === 'youtube' &&
      isYoutubePrivacy(youtubePrivacy) && {
        youtubePrivacy,
        ...(value.youtubeHeld === true && { youtubeHeld: true }),
      }),
    ...(isOneOf(COVER_RESULTS, coverResult) && { coverResult }),
    ...(isTime(retryAt) && { retryAt }),
    ...(skipReason && { skipReason }),
    ...(isOneOf(CHANNEL_STATES, login) && { login }),
    ...(held && { held }),
    ...(platform === 'instagram' && typeof trialReel === 'boolean' && { trialReel }),
    ...(value.placement === 'story' && { placement: 'story' }),
  }
}

function readHeld(value: unknown): ChannelExtras['held'] {
  const { why, until } = fieldsOf(value)
  const reason = readHeldReason(why)
  return reason && { why: reason, until: isTime(until) ? until : null }
}
