import { PLATFORMS, type Platform, platformName } from '../../channels/channel.ts'
import { loginWorks } from '../../channels/channel-login.ts'
import {
  CHANNEL_TILE_PLATFORMS,
  type ChannelAction,
  type ChannelTile,
  channelActions,
  channelTiles,
  type PageChannels,
} from '../../channels/channels-screen.ts'
import { QUOTED_NOTE, quoted } from '../../core/agent-quoted.ts'
import { counted } from '../../core/counted.ts'
import { firstRead, isBoolean, isOneOf, isString, trimmedText, unreadable } from '../../core/parsed.ts'
import { isRecordId } from '../../core/record-id.ts'
import {
  by,
  oneOf,
  optional,
  orNull,
  type Read,
  readerOf,
  wholeBetween,
  wholeListOf,
} from '../../core/shape.ts'
import { accessAtLeast, CONNECT_CHANNELS_ACCESS } from '../../people/page.ts'
import {
  type ChangeEnd,
  type ChangeInputs,
  cardReaderOf,
  failedAnswer,
  isShownName,
  leftAnswer,
  NAME_MAX,
  notShown,
  OTHER_PAGE,
  okPressedAnswer,
  type PreparedCard,
  type ReadAsked,
  stoppedAnswer,
} from './agent-change-frame.ts'
import type { CardKind } from './card-kind.ts'
import { readNoPutBack } from './change-put-back.ts'

export const CHANNEL_CHANGES = ['connect_channel', 'disconnect_channel'] as const
export const isChannelChange = oneOf(CHANNEL_CHANGES)

export const CONNECT_DID_NOT_FINISH = 'The sign-in did not finish in time, so nothing was connected.'
export const CONNECT_STOPPED = 'The message was stopped, so Vellora stopped waiting for the sign-in.'

const PIPELINES_MAX = 50
const POSTS_MAX = 100_000
const isPostCount = wholeBetween(0, POSTS_MAX)

/** What both cards say of the Page. */
const PAGE = {
  pageName: isShownName,
  /** The Channel's Posts that are still to go out. */
  postsAhead: isPostCount,
}

const readConnectShown = cardReaderOf(['connect_channel'], {
  ...PAGE,
  platform: oneOf(PLATFORMS),
  /** The Channel that is signed in to again; null for a new one. */
  channel: orNull(by(readerOf({ id: isRecordId, name: isChannelName }))),
})
export type ConnectShown = Read<typeof readConnectShown>

const readLeavingPipeline = readerOf({ name: isShownName, pausesOnDisconnect: optional(oneOf([true])) })
const readDisconnectShown = cardReaderOf(['disconnect_channel'], {
  ...PAGE,
  channel: by(
    readerOf({
      id: isRecordId,
      platform: oneOf(PLATFORMS),
      name: isChannelName,
      login: oneOf(['connected', 'login_expired']),
    }),
  ),
  /** The Page has others on that platform. */
  shared: isBoolean,
  pipelines: wholeListOf(readLeavingPipeline, PIPELINES_MAX),
  /** Whether Vellora can connect the platform again. */
  connectable: isBoolean,
})
export type DisconnectShown = Read<typeof readDisconnectShown>

export type ChannelShown = ConnectShown | DisconnectShown

export type ConnectAsked = { readonly action: 'connect_channel'; readonly platform: Platform }
export type DisconnectAsked = { readonly action: 'disconnect_channel'; readonly channel: string }

/** A Page's Channels as the Channels screen reads them. */
export type ChannelsView = Pick<PageChannels, 'pageId' | 'pageName' | 'access' | 'channels'>

export const CHANNEL_CARDS: CardKind<ChannelShown, ConnectAsked | DisconnectAsked> = {
  readAsked: readChannelChangeAsked,
  readShown: readChannelShown,
  answer: channelChangeAgentAnswer,
  line: (card, { pageName }) => channelChangeLine(card, pageName),
  readPutBack: readNoPutBack,
}

export function readChannelChangeAsked(
  name: string,
  given: ChangeInputs,
): ReadAsked<ConnectAsked | DisconnectAsked> {
  if (!isChannelChange(name)) return undefined
  if (name === 'connect_channel') {
    const platform = trimmedText(given.platform).toLowerCase()
    return isOneOf(CHANNEL_TILE_PLATFORMS, platform)
      ? { ok: true, value: { action: name, platform } }
      : unreadable(
          `The change connect_channel takes platform: one of ${CHANNEL_TILE_PLATFORMS.join(', ')}. One platform a call, each with its own card.`,
        )
  }
  const channel = trimmedText(given.channel)
  if (channel === '') {
    return unreadable(
      "The change disconnect_channel takes channel: the Channel's id, from read_channels. One Channel a call, each with its own Needs your OK card.",
    )
  }
  return isRecordId(channel)
    ? { ok: true, value: { action: name, channel } }
    : unreadable('Give the Channel by its id, as read_channels says it.')
}

export function prepareConnect(
  { action, platform }: ConnectAsked,
  view: ChannelsView,
  pageId: string,
  connectable: boolean,
): PreparedCard<ConnectShown> {
  const name = platformName(platform)
  if (view.pageId !== pageId) return notShown(OTHER_PAGE, 'shown or connected')
  if (!connectable) return notShown(`Vellora cannot connect ${name} yet: it has no login for it.`, 'shown')
  const tile = tileToConnect(view, platform)
  if (!tile) return notShown(whyNoConnect(view, platform), 'shown')
  const expired = tile.kind === 'channel' ? tile.channel : undefined
  return {
    ok: true,
    card: {
      action,
      pageId,
      pageName: view.pageName,
      platform,
      channel: expired ? { id: expired.id, name: expired.name } : null,
      postsAhead: expired?.postsAhead ?? 0,
    },
  }
}

export function prepareDisconnect(
  { action, channel: id }: DisconnectAsked,
  view: ChannelsView,
  pageId: string,
  isConnectable: (platform: Platform) => boolean,
): PreparedCard<DisconnectShown> {
  if (view.pageId !== pageId) return notShown(OTHER_PAGE, 'shown or disconnected')
  const channel = view.channels.find(known => known.id === id)
  if (!channel) {
    return notShown(
      `The Page has no Channel with the id ${id} that holds a login (one already disconnected is not there): read_channels gives the Channels and their ids.`,
      'shown or disconnected',
    )
  }
  const { platform, name, login, postsAhead, pipelines } = channel
  return {
    ok: true,
    card: {
      action,
      pageId,
      pageName: view.pageName,
      channel: { id, platform, name, login },
      shared: view.channels.filter(other => other.platform === platform).length > 1,
      pipelines: pipelines.slice(0, PIPELINES_MAX).map(({ id: _id, isPaused: _isPaused, ...shown }) => shown),
      postsAhead,
      connectable: isConnectable(platform),
    },
  }
}

export function readChannelShown(value: unknown): ChannelShown | undefined {
  return firstRead<ChannelShown>([readConnectShown, readDisconnectShown], value)
}

export function channelChangeAgentAnswer(card: ChannelShown, end: Omit<ChangeEnd, 'done'>): string {
  return card.action === 'connect_channel' ? connectAnswer(card, end) : disconnectAnswer(card, end)
}

/** The card's line in the record of changes, without the time. Neither change is put back from its card. */
export function channelChangeLine(card: ChannelShown, pageName: string): string {
  const page = `on the Page ${quoted(pageName)}`
  if (card.action === 'disconnect_channel') {
    const { platform, name } = card.channel
    return `disconnected the ${platformName(platform)} Channel ${quoted(name)} ${page}. It cannot be undone.`
  }
  const name = platformName(card.platform)
  const which = card.channel
    ? `the ${name} Channel ${quoted(card.channel.name)} (signed in again)`
    : `a ${name} Channel`
  return `connected ${which} ${page}: the Member signed in themselves in ${name}'s own window. It is not put back with Undo: Disconnect takes the login away, and asks for the Member's OK.`
}

/** A Page's Channels as the agent reads them. */
export function channelsAgentAnswer({ pageName, access, channels }: ChannelsView): string {
  const working = channels.filter(({ login }) => loginWorks(login)).length
  const mayChange = accessAtLeast(access, CONNECT_CHANNELS_ACCESS)
    ? 'The Member is a Manager of the Page, so connect_channel and disconnect_channel are theirs to ask for.'
    : 'Only a Manager connects, reconnects and disconnects Channels; this Member is not one.'
  const tiles = channelTiles(channels).map(tile =>
    tileLine(tile, channelActions({ access, tile, connectable: true })),
  )
  return [
    `The Channels of the Page ${quoted(pageName)}, as the Channels screen shows them: ${working} working, ${channels.length - working} needing signing in again. ${mayChange}`,
    '',
    ...tiles,
    '',
    QUOTED_NOTE,
  ].join('\n')
}

/** The tile where the Channels screen offers a sign-in: an expired Channel's before a new one's. */
function tileToConnect({ access, channels }: ChannelsView, platform: Platform): ChannelTile | undefined {
  const tiles = channelTiles(channels).filter(tile => tile.platform === platform)
  const offers = (action: ChannelAction) =>
    tiles.find(tile => channelActions({ access, tile, connectable: true }).includes(action))
  return offers('reconnect') ?? offers('connect')
}

function whyNoConnect({ channels }: ChannelsView, platform: Platform): string {
  const connected = channels.filter(channel => channel.platform === platform && loginWorks(channel.login))
  const name = platformName(platform)
  if (connected.length === 0) {
    return `The Channels screen offers no Connect for ${name} to this Member now.`
  }
  const names = connected.map(channel => quoted(channel.name)).join(', ')
  const ids = connected.map(({ id }) => id).join(', ')
  return `${name} is connected already (${names}, Channel id ${ids}): there is nothing to connect.`
}

function connectAnswer(
  { platform, channel }: ConnectShown,
  { outcome, problem }: Omit<ChangeEnd, 'done'>,
): string {
  const name = platformName(platform)
  switch (outcome) {
    case 'done': {
      const where = channel ? `${name} (signing in again: ${quoted(channel.name)})` : name
      return `The Member pressed the button on Vellora's card, signed in to ${where} themselves in ${name}'s own window, and Vellora saw the Channel connected. Vellora never saw the password. Vellora's card says it is connected: say it in one short line at most, and offer to pick it in a Pipeline's Channels only if the Member asked for that. ${QUOTED_NOTE}`
    }
    case 'left':
      return leftAnswer('nothing was connected and no login was opened')
    case 'cancelled':
      return `Vellora's card opened ${name}'s login, and the Member pressed Cancel while it waited for the sign-in: Vellora stopped waiting and nothing was connected. The card says so: say it in one short line at most, and do not start another connect unless the Member asks.`
    case 'failed':
      return failedAnswer(
        `Vellora's card opened ${name}'s login, but the Channel did not get connected`,
        problem,
        'Nothing was connected, and the card says so in plain words. Say it in one short line and do not start another connect unless the Member asks.',
      )
    case 'stopped':
      return stoppedAnswer('nothing was connected')
  }
}

function disconnectAnswer(
  { channel, pageName, pipelines }: DisconnectShown,
  { outcome, problem }: Omit<ChangeEnd, 'done'>,
): string {
  const what = `the ${platformName(channel.platform)} Channel ${quoted(channel.name)} of the Page ${quoted(pageName)}`
  if (outcome === 'done') {
    const pausing = pipelines.filter(({ pausesOnDisconnect }) => pausesOnDisconnect)
    const names = pausing.map(({ name }) => quoted(name)).join(', ')
    const paused =
      pausing.length === 0
        ? ''
        : ` The card said ${names} ${pausing.length === 1 ? 'pauses' : 'pause'} until a Channel is connected.`
    return okPressedAnswer(
      `Vellora disconnected ${what} and deleted the login it holds. Posts already published stay up.${paused} It cannot be undone: connecting it again means signing in again. The card says so: say it in one short line at most, and do not offer to undo it.`,
    )
  }
  if (outcome === 'stopped') return stoppedAnswer('nothing was disconnected')
  return outcome === 'failed'
    ? failedAnswer(
        `Vellora could not disconnect ${what}`,
        problem,
        'Nothing was disconnected, and the card says so.',
      )
    : leftAnswer('nothing was disconnected', 'Keep it')
}

function tileLine(tile: ChannelTile, actions: readonly ChannelAction[]): string {
  const name = platformName(tile.platform)
  const signIn = (does: string) =>
    ` connect_channel with platform ${tile.platform} ${does}: the Member signs in themselves in ${name}'s own window.`
  if (tile.kind === 'none') {
    return `- ${name}: not connected.${actions.includes('connect') ? signIn('starts it') : ''}`
  }
  const { id, login, loginExpiredAt, lastPublishedAt, next, pipelines, postsAhead } = tile.channel
  const own = `${quoted(tile.channel.name)} (Channel id ${id})`
  const posts = `${counted(postsAhead, 'Post')} still to go out`
  const users =
    pipelines.length === 0
      ? 'no Pipeline posts to it'
      : `Pipelines that post to it: ${pipelines.map(pipeline => quoted(pipeline.name)).join(', ')}`
  if (!loginWorks(login)) {
    const at = loginExpiredAt === null ? '' : ` (at ${loginExpiredAt})`
    const again = actions.includes('reconnect') ? signIn('signs it in again') : ''
    return `- ${name}: ${own} NEEDS SIGNING IN AGAIN: its login expired${at}, so ${posts} cannot publish there until it is. ${users}.${again}`
  }
  const following = next ? `next Post at ${next.at} for ${quoted(next.pipeline)}` : 'nothing scheduled'
  return `- ${name}: ${own} is connected. Last Post ${lastPublishedAt ?? 'not yet'}, ${following}; ${posts}. ${users}.`
}

/** A platform may give a Channel no name. */
function isChannelName(value: unknown): value is string {
  return isString(value) && value.length <= NAME_MAX
}
