import {
  fieldsOf,
  isCount,
  isOneOf,
  isRecord,
  isText,
  isTextList,
  isTime,
  isTimeOrNull,
  type ReadResult,
  readEach,
  unreadable,
} from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import { t } from '../core/words.ts'
import { accessAtLeast, CONNECT_CHANNELS_ACCESS, isMemberAccess, type MemberAccess } from '../people/page.ts'
import { type ChannelState, PLATFORMS, type Platform, platformName } from './channel.ts'
import { loginWorks } from './channel-login.ts'

/** The platforms in the order of the screen's tiles. */
export const CHANNEL_TILE_PLATFORMS = [
  'instagram',
  'tiktok',
  'youtube',
  'x',
  'facebook',
] as const satisfies readonly Platform[]

export type ScreenPipeline = {
  readonly id: string
  readonly name: string
  readonly pausesOnDisconnect?: true
}

export type ScreenChannel = {
  readonly id: string
  readonly platform: Platform
  readonly name: string
  /** A disconnected Channel is not on the screen. */
  readonly login: Exclude<ChannelState, 'disconnected'>
  readonly loginExpiredAt: string | null
  readonly lastPublishedAt: string | null
  readonly next: { readonly at: string; readonly pipeline: string } | null
  readonly pipelines: readonly ScreenPipeline[]
  readonly postsAhead: number
  readonly coverNote?: string
}

/** A Channel, or the place of a platform that has none. */
export type ChannelTile =
  | { readonly kind: 'channel'; readonly platform: Platform; readonly channel: ScreenChannel }
  | { readonly kind: 'none'; readonly platform: Platform }

export type ChannelAction = 'connect' | 'reconnect' | 'disconnect'

/** The X posts of this month; `of` is null where the online service gives no number. */
export type XPosts = { readonly used: number; readonly of: number | null }

export type PageChannels = {
  readonly pageId: string
  readonly pageName: string
  readonly access: MemberAccess
  readonly managers: readonly string[]
  readonly channels: readonly ScreenChannel[]
  readonly xPosts?: XPosts
}

export function tilePlatformName(platform: Platform): string {
  return platformName(platform)
}

/** Every platform has a tile, with as many Channels as it has. */
export function channelTiles(channels: readonly ScreenChannel[]): readonly ChannelTile[] {
  return CHANNEL_TILE_PLATFORMS.flatMap((platform): readonly ChannelTile[] => {
    const here = channels.filter(channel => channel.platform === platform)
    return here.length === 0
      ? [{ kind: 'none', platform }]
      : here.map(channel => ({ kind: 'channel', platform, channel }))
  })
}

/** What a tile offers the person; `connectable` says whether this application can sign in to its platform. */
export function channelActions({
  access,
  tile,
  connectable,
}: {
  readonly access: MemberAccess
  readonly tile: ChannelTile
  readonly connectable: boolean
}): readonly ChannelAction[] {
  if (!accessAtLeast(access, CONNECT_CHANNELS_ACCESS)) return []
  if (tile.kind === 'none') return connectable ? ['connect'] : []
  return loginWorks(tile.channel.login) || !connectable ? ['disconnect'] : ['reconnect', 'disconnect']
}

export function readScreenChannel(value: unknown): ScreenChannel | undefined {
  if (!isRecord(value)) return undefined
  const { id, platform, name, login, loginExpiredAt, lastPublishedAt, postsAhead, coverNote } = value
  if (!isRecordId(id) || !isOneOf(PLATFORMS, platform) || typeof name !== 'string') return undefined
  if (login !== 'connected' && login !== 'login_expired') return undefined
  if (!isTimeOrNull(loginExpiredAt) || !isTimeOrNull(lastPublishedAt) || !isCount(postsAhead))
    return undefined
  const next = readNext(value.next)
  const pipelines = readPipelines(value.pipelines)
  if (next === undefined || !pipelines) return undefined
  return {
    id,
    platform,
    name,
    login,
    loginExpiredAt,
    lastPublishedAt,
    next,
    pipelines,
    postsAhead,
    ...(isText(coverNote) && { coverNote }),
  }
}

export function readChannelsOfPage(body: unknown, pageId: string): ReadResult<PageChannels> {
  if (!isRecord(body)) return unreadable(t("The online service's answer is not the Page's Channels."))
  const { pageName, access, managers } = body
  const own: string[] = []
  if (body.pageId !== pageId) own.push(t("The online service's answer is about another Page."))
  if (!isText(pageName)) own.push(t("The online service's answer does not name the Page."))
  if (!isMemberAccess(access)) {
    own.push(t("The online service's answer does not say what the person may do on the Page."))
  }
  if (!isTextList(managers)) {
    own.push(t("The online service's answer does not name the Page's Managers."))
  }
  const channels = readChannels(body.channels)
  const problems = [...own, ...channels.problems]
  const xPosts = readXPosts(body.xPosts)
  if (body.xPosts !== undefined && !xPosts) {
    problems.push(
      t("The online service's answer does not say how many X posts the Page has used this month."),
    )
  }
  if (problems.length > 0 || !isText(pageName) || !isMemberAccess(access) || !isTextList(managers)) {
    return { ok: false, problems }
  }
  return {
    ok: true,
    value: { pageId, pageName, access, managers, channels: channels.values, ...(xPosts && { xPosts }) },
  }
}

/** The names of the Pipelines that a disconnect paused. */
export function readPausedPipelines(body: unknown): readonly string[] {
  const { pausedPipelines } = fieldsOf(body)
  if (!Array.isArray(pausedPipelines)) return []
  return Array.from(pausedPipelines, pipeline => fieldsOf(pipeline).name).filter(
    name => typeof name === 'string',
  )
}

export function connectedSince(
  before: readonly ScreenChannel[],
  after: readonly ScreenChannel[],
  platform: Platform,
): readonly ScreenChannel[] {
  const known = new Set(before.filter(channel => loginWorks(channel.login)).map(channel => channel.id))
  return after.filter(
    channel => channel.platform === platform && loginWorks(channel.login) && !known.has(channel.id),
  )
}

function readChannels(listed: unknown) {
  if (!Array.isArray(listed)) {
    return { values: [], problems: [t("The online service's answer does not list the Page's Channels.")] }
  }
  return readEach(listed, readScreenChannel, value =>
    t("Channel {value} in the online service's answer is not a Channel of this Page.", { value }),
  )
}

function readNext(value: unknown): ScreenChannel['next'] | undefined {
  if (value === null) return null
  const { at, pipeline } = fieldsOf(value)
  return isTime(at) && typeof pipeline === 'string' ? { at, pipeline } : undefined
}

function readPipelines(value: unknown): readonly ScreenPipeline[] | undefined {
  if (!Array.isArray(value)) return undefined
  const pipelines = Array.from(value, readPipeline)
  const known = pipelines.filter(pipeline => pipeline !== undefined)
  return known.length === pipelines.length ? known : undefined
}

function readPipeline(value: unknown): ScreenPipeline | undefined {
  const { id, name, pausesOnDisconnect } = fieldsOf(value)
  if (typeof id !== 'string' || typeof name !== 'string') return undefined
  return { id, name, ...(pausesOnDisconnect === true && { pausesOnDisconnect }) }
}

function readXPosts(value: unknown): XPosts | undefined {
  const { used, of } = fieldsOf(value)
  return isCount(used) && (of === null || isCount(of)) ? { used, of } : undefined
}
