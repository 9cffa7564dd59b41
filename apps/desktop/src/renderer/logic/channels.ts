/*
 * Builds the words shown when Channels are viewed, connected, reconnected or disconnected. The
 * functions take plain Channel data, with the clock and time zone as arguments where times matter,
 * and return strings or small objects of strings; they keep no state between calls. Disconnecting
 * puts its message together from private helpers that say what stops, what pauses and what is
 * deleted. Finishing a login compares the Channels before and after, then chooses a toast by the
 * Pipelines and Posts that came with them.
 */
import { entryWords } from '@vellora/records/actions/action-list.ts'
import { type Platform, platformName } from '@vellora/records/channels/channel.ts'
import { loginWorks } from '@vellora/records/channels/channel-login.ts'
import { type ScreenChannel, tilePlatformName } from '@vellora/records/channels/channels-screen.ts'
import { DAY_MS } from '@vellora/records/core/calendar-days.ts'
import { joinedWithAnd, nameInSentence } from '@vellora/records/core/joined-words.ts'
import { isTime } from '@vellora/records/core/parsed.ts'
import { t, tn } from '@vellora/records/core/words.ts'
import { notificationAge } from '@vellora/records/notifications/bell-entries.ts'
import { accessWithArticle } from '@vellora/records/people/members.ts'
import { accessAtLeast, CONNECT_CHANNELS_ACCESS, type MemberAccess } from '@vellora/records/people/page.ts'
import { homeSlotLabel } from '@vellora/records/posts/slot-label.ts'
import { managersHere } from './members.ts'

export type ToastWords = { readonly title: string; readonly text: string }

type NamedChannel = Pick<ScreenChannel, 'platform' | 'name'>

/**
 * The Record type makes the compiler ask for a note when a Platform is added. The notes are held
 * as phrases and go through t when connectChannelWords runs.
 */
const LOGIN_NOTES: Readonly<Record<Platform, string>> = {
  instagram: 'Instagram lets apps publish only to a Business or Creator account.',
  facebook: 'Log in with the Facebook account that manages the page, and choose that page.',
  tiktok: 'TikTok may ask you to confirm the login on your phone.',
  youtube: 'If your Google account has several YouTube channels, choose the one to publish to.',
  x: 'X may limit how many posts a Page sends in a month.',
}

/** `null` for a Manager. */
export function channelsViewerNote(
  access: MemberAccess,
  pageName: string,
  managers: readonly string[],
): string | null {
  if (accessAtLeast(access, CONNECT_CHANNELS_ACCESS)) return null
  // No space stands before {named}, so the words from managersHere have to bring their own.
  return t(
    "You're {accessWithArticle} on {pageName}. Only Managers connect, reconnect and disconnect Channels.{named}",
    { accessWithArticle: accessWithArticle(access), pageName, named: managersHere(managers) },
  )
}

export function channelLoginWords(
  { login, loginExpiredAt }: Pick<ScreenChannel, 'login' | 'loginExpiredAt'>,
  now: number,
  timeZone: string,
): string {
  if (loginWorks(login)) return t('Connected')
  // A missing or unreadable time still has to report the expired login. This check also guards the
  // Date.parse below, which would give NaN for such a value.
  if (!isTime(loginExpiredAt)) return t('Login expired')
  const age = notificationAge(loginExpiredAt, now, timeZone)
  // notificationAge returns finished words, so the two special ages are recognised by comparing
  // with the same translated phrases. They must be caught before the day check: a login that
  // expired late yesterday can be less than 24 hours old, and would else read "Yesterday ago".
  if (age === t('Just now')) return t('Login expired just now')
  if (age === t('Yesterday')) return t('Login expired yesterday')
  // Under a day the age is a duration and takes "ago", as in "5 min ago"; from a day on it is a
  // date and takes "on", as in "on Mon 2 Mar".
  return now - Date.parse(loginExpiredAt) < DAY_MS
    ? t('Login expired {age} ago', { age })
    : t('Login expired on {age}', { age })
}

/**
 * The direction marks around each Pipeline name stay in the returned value, so comparing it with
 * the plain names fails.
 */
export function channelTileFacts(
  { lastPublishedAt, next, pipelines }: ScreenChannel,
  now: number,
  timeZone: string,
): readonly { readonly label: string; readonly value: string }[] {
  const when = (at: string) => homeSlotLabel(at, now, timeZone)
  // Several Latin names in a row would else be read from the other end than the list.
  const names = pipelines.map(({ name }) => `\u2068${name}\u2069`).join(', ')
  // The three facts are present in the same order even for a new Channel. An empty Pipeline list
  // joins to an empty string, which is why that row falls back with || to "None".
  return [
    { label: t('Last'), value: lastPublishedAt ? when(lastPublishedAt) : t('Not yet') },
    { label: t('Next'), value: next ? `${when(next.at)} · ${next.pipeline}` : t('Nothing scheduled') },
    { label: t('Pipelines'), value: names || t('None') },
  ]
}

/** `channelName` is the handle being reconnected. */
export function connectChannelWords(
  platform: Platform,
  channelName: string | null,
  pageName: string,
  again: boolean,
) {
  const name = tilePlatformName(platform)
  // Without a handle the account is described through the page: a page called Oven gives "Oven's
  // Instagram account" as the one to sign in as.
  const account = channelName ?? t("{pageName}'s {name} account", { pageName, name })
  // The again flag changes the title alone; the handle is a separate argument, so callers must
  // pass the two in agreement.
  return {
    title: again ? t('Reconnect {name}', { name }) : t('Connect {name}', { name }),
    body: t(
      "{name}'s own login opens in your browser. Sign in as {account} and allow Vellora to publish. Vellora never sees the password.",
      { name, account },
    ),
    note: t(LOGIN_NOTES[platform]),
    waiting: t("{name}'s login is open in your browser. This closes by itself once you have signed in.", {
      name,
    }),
    button: t('Open {tilePlatformName} login', { tilePlatformName: name }),
    leave: entryWords('connect_channel').leave,
  }
}

export function channelConnectedTitle(platform: Platform, again: boolean): string {
  const name = tilePlatformName(platform)
  return again ? t('{name} is reconnected', { name }) : t('{name} is connected', { name })
}

/**
 * Zero is a valid count and gives the general sentence; publishesAgainWords passes it on purpose
 * to avoid promising a number. A count of 2 gives "Its 2 waiting Posts will publish on time."
 */
export function postsPublishAgainWords(postsAhead: number): string {
  const plural = tn(postsAhead, '{count} waiting Post', '{count} waiting Posts')
  return postsAhead > 0
    ? t('Its {plural} will publish on time.', { plural })
    : t('Posts publish there again.')
}

/**
 * Somebody who set out to reconnect a Channel may have signed in with another account, and an account that was
 * disconnected comes back with its Pipelines and Posts.
 */
export function channelsConnectedWords(
  platform: Platform,
  before: readonly ScreenChannel[],
  connected: readonly ScreenChannel[],
): ToastWords {
  const pipelines = connected.flatMap(channel => channel.pipelines)
  // This is the largest count among the Channels, not their sum: 2 and 3 waiting give 3. The
  // leading 0 keeps an empty list from yielding -Infinity.
  const postsAhead = Math.max(0, ...connected.map(channel => channel.postsAhead))
  // Waiting Posts count as picked even when no Pipeline lists the Channel.
  const isPicked = pipelines.length > 0 || postsAhead > 0
  // Matching goes by id, so a changed name does not matter. A known Channel that no Pipeline uses
  // is titled as reconnected, while its text still asks to pick it in a Pipeline.
  const isKnown = before.some(({ id }) => connected.some(channel => channel.id === id))
  return {
    title: channelConnectedTitle(platform, isPicked || isKnown),
    text: isPicked
      ? publishesAgainWords(pipelines, postsAhead)
      : t("Pick it in a Pipeline's Channels to start publishing there."),
  }
}

/**
 * Signing in does not resume a paused Pipeline, so the text names each one that needs Resume. With
 * Rye running and Spelt paused it reads "Posts publish there again. Spelt is paused. Press Resume
 * on it to publish there again." With every Pipeline paused the first sentence is dropped.
 */
function publishesAgainWords(pipelines: ScreenChannel['pipelines'], postsAhead: number): string {
  const paused = pipelines.filter(({ isPaused }) => isPaused).map(({ name }) => nameInSentence(name))
  if (paused.length === 0) return postsPublishAgainWords(postsAhead)
  const resume = tn(
    paused.length,
    '{names} is paused. Press Resume on it to publish there again.',
    '{names} are paused. Press Resume on each to publish there again.',
    { names: joinedWithAnd(paused) },
  )
  // Some of the Posts ahead may be those of the paused Pipelines.
  return paused.length < pipelines.length ? `${postsPublishAgainWords(0)} ${resume}` : resume
}

/**
 * The body is a list of whole sentences in a fixed order: what stops, what pauses if anything
 * does, what is deleted, and whether the Channel can come back. Callers join or lay them out
 * themselves.
 */
export function disconnectChannelWords(
  channel: ScreenChannel,
  channels: readonly NamedChannel[],
  connectable: boolean,
) {
  const platform = platformName(channel.platform)
  // The list is expected to contain the Channel itself, hence more than 1 rather than more than 0.
  // A lone Instagram Channel is asked about as "Instagram", one of two as "Instagram · bakery".
  const isShared = channels.filter(other => other.platform === channel.platform).length > 1
  const pausing = channel.pipelines.filter(pipeline => pipeline.pausesOnDisconnect).map(({ name }) => name)
  const { button, leave } = entryWords('disconnect_channel')
  return {
    title: t('Disconnect {channel}?', { channel: isShared ? `${platform} · ${channel.name}` : platform }),
    body: [
      whatStops(channel),
      ...(pausing.length > 0 ? [pausingWords(pausing)] : []),
      whatIsDeleted(channel),
      connectable ? t('You can connect it again later.') : notConnectableWords(channel.platform),
    ],
    confirm: button,
    leave,
  }
}

/** The toast after the logins of a Post's failed Channels were opened; `null` when none was. */
export function reconnectingWords(
  opened: readonly NamedChannel[],
  notConnectable: readonly Platform[],
): ToastWords | null {
  // The last Channel is kept apart because "and" goes before it. With nothing opened there is no
  // toast, even if some platforms could not be connected.
  const last = opened.at(-1)
  if (!last) return null
  const before = opened.slice(0, -1).map(({ platform }) => platformName(platform))
  const platform = platformName(last.platform)
  // A single login can say which account to sign in as; several share a text without names.
  // Instagram, TikTok and X split into "Instagram, TikTok" and "X", giving "Connecting Instagram,
  // TikTok and X again."
  const { title, text } =
    before.length === 0
      ? {
          title: t('Connecting {platform} again.', { platform }),
          text: t(
            'Its login is open in your browser. Sign in as {name} and the Channel is connected again.',
            {
              name: last.name,
            },
          ),
        }
      : {
          title: t('Connecting {names} and {last} again.', { names: before.join(', '), last: platform }),
          text: t(
            'Their logins are open in your browser. Sign in there and the Channels are connected again.',
          ),
        }
  // Each platform that could not be opened adds its own sentence after the main text, in the order
  // given.
  return { title, text: [text, ...notConnectable.map(notConnectableWords)].join(' ') }
}

export function notConnectableWords(platform: Platform): string {
  return t('Vellora cannot connect {platform} from the app yet, so it stays off until it can.', {
    platform: platformName(platform),
  })
}

function whatStops(channel: ScreenChannel): string {
  const plural = tn(channel.postsAhead, '{count} Post', '{count} Posts')
  // The phrase begins with a space because it is appended straight to the sentence from whoStops.
  // A translation has to keep that space.
  const skipping = channel.postsAhead > 0 ? t(' {plural} still to go out skip it.', { plural }) : ''
  return whoStops(channel) + skipping
}

/**
 * The empty case comes first, so an expired Channel without Pipelines says that nothing publishes
 * rather than blaming the login. An expired login with Pipelines says they can't publish, since
 * they have already stopped.
 */
function whoStops({ name, platform, login, pipelines }: ScreenChannel): string {
  const names = joinedWithAnd(pipelines.map(pipeline => nameInSentence(pipeline.name)))
  const values = { name, platform: platformName(platform), names }
  if (pipelines.length === 0) return t('Nothing publishes to {name} on {platform} right now.', values)
  if (!loginWorks(login))
    return t("{names} can't publish to {name} on {platform}: its login expired.", values)
  // The verb ending follows the number of Pipelines: "Rye stops publishing", but "Rye and Spelt
  // stop publishing".
  return t('{names} stop{ending} publishing to {name} on {platform}.', {
    ...values,
    ending: pipelines.length === 1 ? 's' : '',
  })
}

/**
 * Expects at least one name; the caller leaves this sentence out when nothing pauses.
 */
function pausingWords(pipelines: readonly string[]): string {
  return tn(
    pipelines.length,
    '{names} has no other Channel, so it pauses. Connect this one again, or choose another for it, then press Resume.',
    '{names} have no other Channel, so they pause. Connect this one again, or choose another for each, then press Resume.',
    { names: joinedWithAnd(pipelines.map(nameInSentence)) },
  )
}

/**
 * The inner keys are the login states themselves, because whatIsDeleted indexes with
 * channel.login. A new state needs a text in both groups. YouTube stands apart because its Stats
 * and follower totals are deleted along with the login.
 */
const DELETED = {
  youtube: {
    connected:
      "Posts already published stay up on {platform}. Vellora takes back its login and deletes the channel's YouTube Stats and follower totals.",
    login_expired:
      "Posts already published stay up on {platform}. Vellora takes back its expired login and deletes the channel's YouTube Stats and follower totals.",
  },
  other: {
    connected: 'Posts already published stay up on {platform}. Vellora deletes the login it holds.',
    login_expired:
      'Posts already published stay up on {platform}. Vellora deletes the expired login it holds.',
  },
}

function whatIsDeleted({ platform, login }: ScreenChannel): string {
  return t(DELETED[platform === 'youtube' ? 'youtube' : 'other'][login], { platform: platformName(platform) })
}
