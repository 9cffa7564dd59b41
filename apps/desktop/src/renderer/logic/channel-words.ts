import { type Platform, platformName } from '@vellora/records/channels/channel.ts'
import { loginWorks } from '@vellora/records/channels/channel-login.ts'
import type { PageChannels, ScreenChannel, XPosts } from '@vellora/records/channels/channels-screen.ts'
import { parseConnectablePlatform } from '@vellora/records/channels/connectable-platforms.ts'
import { joinedWithAnd, nameInSentence } from '@vellora/records/core/joined-words.ts'
import { t, tn } from '@vellora/records/core/words.ts'
import { accessAtLeast, CONNECT_CHANNELS_ACCESS } from '@vellora/records/people/page.ts'
import { notConnectableWords, type ToastWords } from './channels.ts'
import { managersHere } from './members.ts'

const PLATFORM_LINES: Readonly<Record<Platform, string>> = {
  instagram: 'Reels, pictures and Stories',
  tiktok: 'Videos for the For You feed',
  youtube: 'Shorts and films',
  x: 'Posts with a video or pictures',
  facebook: 'Reels, pictures and Stories on a Facebook page',
}

const NEARLY_USED_SHARE = 0.8

export function isConnectable(platform: Platform): boolean {
  return parseConnectablePlatform(platform) !== undefined
}

/** What a Page can post on a platform, for where it has no Channel yet. */
export function platformLine(platform: Platform): string {
  return isConnectable(platform) ? t(PLATFORM_LINES[platform]) : notConnectableWords(platform)
}

export function channelsCountWords(channels: readonly ScreenChannel[]): string {
  const count = channels.filter(({ login }) => loginWorks(login)).length
  if (count === 0) return t('No Channel connected')
  return tn(count, '{count} Channel connected', '{count} Channels connected')
}

export function expiredAlertWords(postsAhead: number): string {
  if (postsAhead === 0) return t('Nothing publishes here until it is reconnected.')
  return tn(
    postsAhead,
    '{count} Post will skip it unless it is reconnected.',
    '{count} Posts will skip it unless it is reconnected.',
  )
}

/** What the person can do about an expired login. */
export function expiredLine(
  platform: Platform,
  { access, managers }: Pick<PageChannels, 'access' | 'managers'>,
): string {
  if (!isConnectable(platform)) return notConnectableWords(platform)
  return accessAtLeast(access, CONNECT_CHANNELS_ACCESS)
    ? t('Log in on {platform} again to mend it.', { platform: platformName(platform) })
    : t('A Manager has to reconnect it.') + managersHere(managers)
}

export function xPostsWords({ used, of }: XPosts): string {
  return of
    ? t('{used} of {of} X posts used this month', { used, of })
    : tn(used, '{count} X post this month', '{count} X posts this month')
}

export function xPostsState(used: number, of: number): 'ok' | 'near' | 'full' {
  if (used >= of) return 'full'
  return used >= of * NEARLY_USED_SHARE ? 'near' : 'ok'
}

/** `paused` names the Pipelines that paused with the Channel. */
export function channelDisconnectedWords(
  platform: Platform,
  name: string,
  pageName: string,
  paused: readonly string[],
): ToastWords {
  const stopped = t('{pageName} no longer publishes to {name} on {platform}.', {
    pageName,
    name,
    platform: platformName(platform),
  })
  const pausing = tn(
    paused.length,
    '{names} is paused. Connect the Channel again, or choose another for it, then press Resume.',
    '{names} are paused. Connect the Channel again, or choose another for each, then press Resume.',
    { names: joinedWithAnd(paused.map(nameInSentence)) },
  )
  return {
    title: t('{platform} is disconnected', { platform: platformName(platform) }),
    text: paused.length > 0 ? `${stopped} ${pausing}` : stopped,
  }
}
