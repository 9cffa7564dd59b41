import {
  fieldsOf,
  isCount,
  isString,
  isText,
  isTextList,
  isTime,
  isTimeOrNull,
  type ReadResult,
  readList,
  unreadable,
} from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import {
  by,
  needs,
  oneOf,
  optional,
  orNull,
  type Read,
  readerOf,
  resultReaderFor,
  wholeListOf,
  within,
} from '../core/shape.ts'
import { t } from '../core/words.ts'
import { accessAtLeast, CONNECT_CHANNELS_ACCESS, isMemberAccess, type MemberAccess } from '../people/page.ts'
import { PLATFORMS, type Platform, platformName } from './channel.ts'
import { loginWorks } from './channel-login.ts'

/** The platforms in the order of the screen's tiles. */
export const CHANNEL_TILE_PLATFORMS = [
  'instagram',
  'tiktok',
  'youtube',
  'x',
  'facebook',
] as const satisfies readonly Platform[]

const readPipeline = readerOf({
  id: isString,
  name: isString,
  isPaused: optional(oneOf([true])),
  pausesOnDisconnect: optional(oneOf([true])),
})

export const readScreenChannel = readerOf({
  id: isRecordId,
  platform: oneOf(PLATFORMS),
  name: isString,
  /** A disconnected Channel is not on the screen. */
  login: oneOf(['connected', 'login_expired']),
  loginExpiredAt: isTimeOrNull,
  lastPublishedAt: isTimeOrNull,
  next: orNull(by(readerOf({ at: isTime, pipeline: isString }))),
  pipelines: wholeListOf(readPipeline),
  postsAhead: isCount,
  coverNote: optional(isText),
})
export type ScreenChannel = Read<typeof readScreenChannel>

/** A Channel, or the place of a platform that has none. */
export type ChannelTile =
  | { readonly kind: 'channel'; readonly platform: Platform; readonly channel: ScreenChannel }
  | { readonly kind: 'none'; readonly platform: Platform }

export type ChannelAction = 'connect' | 'reconnect' | 'disconnect'

/** The X posts of this month; `of` is null where the online service gives no number. */
const readXPosts = readerOf({ used: isCount, of: orNull(isCount) })
export type XPosts = Read<typeof readXPosts>

export const readChannelsOfPage = resultReaderFor(
  (pageId: string) => ({
    pageId: needs(oneOf([pageId]), () => t("The online service's answer is about another Page.")),
    pageName: needs(isText, () => t("The online service's answer does not name the Page.")),
    access: needs(isMemberAccess, () =>
      t("The online service's answer does not say what the person may do on the Page."),
    ),
    managers: needs(isTextList, () => t("The online service's answer does not name the Page's Managers.")),
    channels: within(readChannels),
    xPosts: optional(
      needs(by(readXPosts), () =>
        t("The online service's answer does not say how many X posts the Page has used this month."),
      ),
    ),
  }),
  () => t("The online service's answer is not the Page's Channels."),
)
export type PageChannels = Read<typeof readChannelsOfPage>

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

function readChannels(listed: unknown): ReadResult<readonly ScreenChannel[]> {
  if (!Array.isArray(listed)) {
    return unreadable(t("The online service's answer does not list the Page's Channels."))
  }
  return readList(listed, readScreenChannel, value =>
    t("Channel {number} in the online service's answer is not a Channel of this Page.", { number: value }),
  )
}
