import type { ConnectShown, DisconnectShown } from '@vellora/records/agent/changes/agent-channels.ts'
import { tilePlatformName } from '@vellora/records/channels/channels-screen.ts'
import { t } from '@vellora/records/core/words.ts'
import { channelDisconnectedWords } from '../channel-words.ts'
import {
  channelConnectedTitle,
  connectChannelWords,
  disconnectChannelWords,
  postsPublishAgainWords,
} from '../channels.ts'
import type { ChangeCardWords } from './change-cards.ts'

export function connectChannelCardWords({
  platform,
  channel,
  pageName,
  postsAhead,
}: ConnectShown): ChangeCardWords {
  const name = tilePlatformName(platform)
  const again = channel !== null
  const { title, body, note, button, leave } = connectChannelWords(
    platform,
    channel?.name ?? null,
    pageName,
    again,
  )
  return {
    title,
    sub: body,
    button,
    leave,
    note,
    doing: t(
      "{name}'s login is open in your browser. Sign in there and allow Vellora; this card updates on its own.",
      { name },
    ),
    cancel: t('Cancel'),
    doneTitle: channelConnectedTitle(platform, again),
    doneSub: again
      ? postsPublishAgainWords(postsAhead)
      : t('Connections shows which Pipelines publish there.'),
    open: t('Open Connections'),
    screen: 'connections',
    left: t('Nothing was connected.'),
    cancelled: t('Cancelled. Nothing was connected.'),
    failed: t('{name} was not connected', { name }),
  }
}

export function disconnectChannelCardWords(card: DisconnectShown): ChangeCardWords {
  const { pageName, postsAhead, shared, connectable } = card
  const { platform, name } = card.channel
  const pipelines = card.pipelines.map((pipeline, place) => ({ ...pipeline, id: `pipeline-${place}` }))
  const channel = {
    ...card.channel,
    postsAhead,
    pipelines,
    loginExpiredAt: null,
    lastPublishedAt: null,
    next: null,
  }
  // The dialog asks only whether the Page has others on the platform.
  const channels = shared ? [channel, { platform, name: '' }] : [channel]
  const { title, body, confirm, leave } = disconnectChannelWords(channel, channels, connectable)
  const afterwards = connectable
    ? [t("This can't be undone, but you can connect it again later.")]
    : [t("This can't be undone."), ...body.slice(-1)]
  const paused = pipelines.filter(pipeline => pipeline.pausesOnDisconnect).map(pipeline => pipeline.name)
  const done = channelDisconnectedWords(platform, name, pageName, paused)
  return {
    badge: t('Needs your OK'),
    title,
    facts: [...body.slice(0, -1), ...afterwards],
    button: confirm,
    danger: true,
    leave,
    doing: t('Disconnecting…'),
    doneTitle: done.title,
    doneNote: done.text,
    left: t('Nothing was disconnected.'),
    failed: t('It could not be disconnected.'),
  }
}
