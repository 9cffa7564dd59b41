import { skippedForLogin } from '@vellora/records/channels/channel-login.ts'
import { X_LET_GO_TEXT } from '@vellora/records/channels/x-month.ts'
import { clockInZone, dayInZone, shortDay } from '@vellora/records/core/calendar-days.ts'
import { t } from '@vellora/records/core/words.ts'
import type { PostSheet } from '@vellora/records/post-sheet/post-sheet.ts'
import { postSheetSlot } from '@vellora/records/post-sheet/post-sheet-times.ts'
import type { PostVersion } from '@vellora/records/post-sheet/post-version.ts'
import { publishedCaption } from '@vellora/records/posts/captions/published-captions.ts'
import {
  loginEnded,
  loginMended,
  type PostChannel,
  TIKTOK_ONLY_ME_UNTIL_AUDIT,
  YOUTUBE_PRIVATE_UNTIL_AUDIT,
} from '@vellora/records/posts/post-channels.ts'
import { postHasSlot } from '@vellora/records/posts/post-slot.ts'
import { channelPublishingTime, publishingTime } from '@vellora/records/posts/publishing-time.ts'
import { YOUTUBE_PRIVACY_NAMES } from '@vellora/records/posts/youtube-privacy.ts'
import type { Tone } from '../../kit/display/tone.ts'
import { platformErrorWords } from '../service-sentences.ts'

type LinePost = Pick<PostSheet, 'state' | 'slotAt' | 'publishAt'> &
  Partial<Pick<PostSheet, 'versions' | 'deleted' | 'outlook'>>
type StateLine = { readonly text: string; readonly tone: Tone }

export type ChannelLine = StateLine & {
  readonly channel: PostChannel
  /** The whole line, where the text is its short form. */
  readonly title: string
  readonly reason: string | null
}

export type ChannelLines = { readonly lines: readonly ChannelLine[]; readonly reason: string | null }

export function channelStateLines(
  channels: readonly PostChannel[],
  post: LinePost,
  now: number,
  zone: string,
): ChannelLines {
  const reason = sharedFailure(channels)
  const lines = channels.map(channel => {
    const { text, tone } = channelStateLine(channel, post, now, zone)
    const reasons = [lateReason(channel, now, zone), reasonOf(channel, post, reason !== null, zone)]
    return {
      channel,
      text: shortText(channel, zone) ?? text,
      tone,
      title: text,
      reason: reasons.filter(each => each !== null).join(' ') || null,
    }
  })
  return { lines, reason }
}

export function channelStateLine(channel: PostChannel, post: LinePost, now: number, zone: string): StateLine {
  if (!channel.included) return { text: t('Off for this Post'), tone: 'neutral' }
  if (waitsForXPosts(channel)) return { text: t('Waits for X posts'), tone: 'scheduled' }
  const { lastError, retryAt } = channel
  switch (channel.state) {
    case 'published': {
      const clock = publishedClock(channel, zone)
      return channel.inboxDraft
        ? { text: t('Draft in the TikTok inbox {clock}', { clock }), tone: 'approval' }
        : { text: t('Published {clock}', { clock }), tone: 'published' }
    }
    case 'failed':
      return {
        text: lastError
          ? t('Failed: {lastError}', { lastError: platformErrorWords(lastError) })
          : t('Failed'),
        tone: 'failed',
      }
    case 'publishing':
      return { text: t('Publishing'), tone: 'publishing' }
    case 'retrying':
      return {
        text: retryAt
          ? t('Retrying at {clockOf}', { clockOf: clockInZone(retryAt, zone).time })
          : t('Retrying'),
        tone: 'publishing',
      }
    case 'processing_on_tiktok':
      return { text: t('Processing on TikTok'), tone: 'publishing' }
    case 'skipped':
      return skippedLine(channel)
    case 'expired':
      return endedLine(post)
    case 'scheduled':
    case 'waiting': {
      if (willBeSkipped(channel, post)) return { text: t('Not connected'), tone: 'failed' }
      if (channel.state === 'waiting' && post.state !== 'scheduled') return waitingLine(post)
      const channelTime = dayAndTime(channelPublishingTime(channel, publishingTime(post)), now, zone)
      return { text: t('Scheduled {channelTime}', { channelTime }), tone: 'scheduled' }
    }
  }
}

export function youtubePrivacyNote({
  platform,
  youtubePrivacy,
  youtubeHeld,
  included,
  state,
}: PostChannel): string | null {
  if (platform !== 'youtube' || !youtubePrivacy || !included) return null
  const values = { problem: t(YOUTUBE_PRIVATE_UNTIL_AUDIT) }
  if (state === 'published') return youtubeHeld ? t('{problem}, so this one went out Private.', values) : null
  if (state !== 'waiting' && state !== 'scheduled') return null
  return youtubeHeld
    ? t('Goes out Private: {problem}.', values)
    : t('Goes out {privacy} on YouTube.', { privacy: t(YOUTUBE_PRIVACY_NAMES[youtubePrivacy]) })
}

/** TikTok's inbox takes the video alone, so the person pastes the caption there. */
export function copyCaptionOf(channel: PostChannel, version: PostVersion | undefined): string | null {
  return (version && channel.inboxDraft && publishedCaption(version, 'tiktok')) || null
}

export function dayAndTime(at: string, now: number, zone: string): string {
  const { day, time } = postSheetSlot(at, now, zone)
  return `${day} ${time}`
}

function waitsForXPosts({ held, included, state }: PostChannel): boolean {
  return held !== undefined && included && ['waiting', 'scheduled', 'retrying'].includes(state)
}

function publishedClock({ publishedAt }: PostChannel, zone: string): string {
  return publishedAt ? clockInZone(publishedAt, zone).time : ''
}

function skippedLine(channel: PostChannel): StateLine {
  if (!skippedForLogin(channel)) return { text: t('Skipped'), tone: 'neutral' }
  if (loginMended(channel)) return { text: t('Skipped: connected again'), tone: 'approval' }
  return {
    text: channel.login === 'disconnected' ? t('Skipped: disconnected') : t('Skipped: login expired'),
    tone: 'failed',
  }
}

function endedLine({ deleted }: LinePost): StateLine {
  return { text: deleted ? t('Not published') : t('Expired'), tone: 'expired' }
}

function waitingLine(post: LinePost): StateLine {
  const { state, slotAt, outlook, versions = [] } = post
  if (outlook === 'waits_for_resume') return { text: t('Not made yet'), tone: 'neutral' }
  switch (state) {
    case 'needs_approval':
      return postHasSlot(slotAt)
        ? { text: t('Waits for approval'), tone: 'approval' }
        : { text: t('{badge}, not published', { badge: t('Test') }), tone: 'neutral' }
    case 'changes_requested':
      return { text: t('Being remade'), tone: 'changes' }
    case 'expired':
      return endedLine(post)
    case 'publishing':
      return { text: t('Waiting to publish'), tone: 'publishing' }
    case 'published':
    case 'failed':
      return { text: t('Not sent'), tone: 'neutral' }
    case 'unclaimed':
      return { text: versions.length > 0 ? t('Waits to be remade') : t('Not made yet'), tone: 'neutral' }
    default:
      return { text: t('Being made'), tone: 'creating' }
  }
}

function shortText(channel: PostChannel, zone: string): string | undefined {
  if (!channel.included) return undefined
  if (channel.state === 'failed') return t('Failed')
  if (channel.state !== 'published' || !channel.inboxDraft) return undefined
  return t('TikTok draft {clock}', { clock: publishedClock(channel, zone) })
}

/** Several Channels that failed for one reason say it once. */
function sharedFailure(channels: readonly PostChannel[]): string | null {
  const [first, ...others] = channels
    .filter(({ included, state }) => included && state === 'failed')
    .map(({ lastError }) => lastError)
  return first && others.length > 0 && others.every(error => error === first)
    ? platformErrorWords(first)
    : null
}

function lateReason({ state, missedAt }: PostChannel, now: number, zone: string): string | null {
  if (state !== 'published' || !missedAt) return null
  const time = dayAndTime(missedAt, now, zone)
  return t('It was due {time}, when the online service was away.', { time })
}

function reasonOf(channel: PostChannel, post: LinePost, listHasReason: boolean, zone: string): string | null {
  const { included, state, lastError, held } = channel
  if (!included) return null
  if (waitsForXPosts(channel)) {
    return held?.until
      ? t("This month's X posts are used up. It goes out on {day}.", {
          day: shortDay(dayInZone(held.until, zone)),
        })
      : t("This month's X posts are used up.")
  }
  if (state === 'expired' && lastError === X_LET_GO_TEXT) return t(X_LET_GO_TEXT)
  if (lastError && ((state === 'failed' && !listHasReason) || state === 'retrying'))
    return platformErrorWords(lastError)
  const wasSkipped = skippedForLogin(channel) && !loginMended(channel)
  if (wasSkipped || willBeSkipped(channel, post)) return t('Connect it again to post there.')
  if (state === 'published' && channel.onlyMeUntilAudit) {
    return t(TIKTOK_ONLY_ME_UNTIL_AUDIT)
  }
  return youtubePrivacyNote(channel)
}

/** Also of a Post that is out on others already. */
export function willBeSkipped(channel: PostChannel, post: Pick<PostSheet, 'state'>): boolean {
  const isAhead = ['needs_approval', 'scheduled', 'publishing'].includes(post.state)
  return isAhead && ['waiting', 'scheduled'].includes(channel.state) && loginEnded(channel)
}
