import type { Platform } from '@vellora/records/channels/channel.ts'
import {
  type ChannelAction,
  type ChannelTile,
  connectedSince,
  type PageChannels,
  type ScreenChannel,
} from '@vellora/records/channels/channels-screen.ts'
import { t } from '@vellora/records/core/words.ts'
import type { MyPage } from '@vellora/records/people/my-pages.ts'
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { FailedBox, LoadingLine } from '../kit/display/StateBoxes.tsx'
import { Presence } from '../kit/motion/Presence.tsx'
import { answered } from '../kit/state/reader.ts'
import { useLocalCopy } from '../kit/state/use-local-copy.ts'
import { useNow } from '../kit/state/use-now.ts'
import { useRead } from '../kit/state/use-read.ts'
import { channelDisconnectedWords } from '../logic/channel-words.ts'
import { channelsConnectedWords } from '../logic/channels.ts'
import { localTimeZone } from '../logic/dates.ts'
import { PAGE_CHANGED } from '../shared/change-notices.ts'
import { runListedAction } from '../shared/listed-action.ts'
import { useCall } from '../shared/use-call.ts'
import { useScreenToast } from '../shared/use-screen-toast.tsx'
import { type ChannelAsking, ChannelDialog } from './ChannelDialog.tsx'
import { ChannelsGrid } from './ChannelsGrid.tsx'
import { useLoginPoll } from './use-login-poll.ts'

const REFRESH_MS = 30_000

type ChannelsPage = Pick<MyPage, 'id' | 'name' | 'access'>

export function ChannelsSection({ page }: { readonly page: ChannelsPage }) {
  const read = useRead(() => window.vellora.channelsScreen.read(page.id), page.id, {
    refreshOnFocus: true,
    refreshEvery: REFRESH_MS,
    refreshOn: PAGE_CHANGED,
    remember: 'channels',
    onlyUntilRead: true,
  })
  switch (read.phase) {
    case 'loading':
      return <LoadingLine className="channels-loading">{t('Opening the Channels…')}</LoadingLine>
    case 'failed':
      return (
        <FailedBox
          title={t('The Channels did not open')}
          message={read.message}
          onRetry={read.retryable ? read.reload : undefined}
        />
      )
    case 'ready':
      return <ChannelsView view={read.value} reload={read.reload} page={page} />
  }
}

type ChannelsViewProps = {
  readonly view: PageChannels
  readonly reload: () => void
  readonly page: ChannelsPage
}

export function ChannelsView({ view: read, reload, page }: ChannelsViewProps) {
  const [view, setView] = useLocalCopy(read)
  const [asking, setAsking] = useState<ChannelAsking>()
  /** The Channels as they were when the login was opened; there only while it is waited for. */
  const [before, setBefore] = useState<readonly ScreenChannel[]>()
  const [isDisconnecting, setDisconnecting] = useState(false)
  const opening = useCall()
  const { toast, showToast } = useScreenToast()
  const changedPlatform = useRef<Platform>(undefined)
  const now = useNow()
  useLoginPoll(before !== undefined, reload)

  function close() {
    setAsking(undefined)
    setBefore(undefined)
    opening.clear()
  }

  function ask(action: ChannelAction, tile: ChannelTile) {
    const channel = tile.kind === 'channel' ? tile.channel : undefined
    close()
    if (action !== 'disconnect') setAsking({ kind: 'connect', platform: tile.platform, channel })
    else if (channel) setAsking({ kind: 'disconnect', channel })
  }

  async function openLogin(platform: Platform) {
    const opened = await opening.run(() =>
      runListedAction('connect_channel', page, () =>
        window.vellora.firstRun.connectChannel(page.id, platform),
      ),
    )
    if (opened) setBefore(view.channels)
  }

  async function disconnect({ id, platform, name }: ScreenChannel) {
    setDisconnecting(true)
    const answer = await answered(() =>
      runListedAction('disconnect_channel', page, () =>
        window.vellora.channelsScreen.disconnect(page.id, id),
      ),
    )
    setDisconnecting(false)
    close()
    if (answer.ok) {
      changedPlatform.current = platform
      setView(shown => ({ ...shown, channels: shown.channels.filter(channel => channel.id !== id) }))
      showToast({ tone: 'success', ...channelDisconnectedWords(platform, name, view.pageName, answer.value) })
    } else showToast({ tone: 'error', title: t('Disconnecting did not work'), text: answer.message })
    reload()
  }

  const lookForLogin = useEffectEvent(() => {
    if (!before || asking?.kind !== 'connect') return
    const connected = connectedSince(before, view.channels, asking.platform)
    if (connected.length === 0) return
    close()
    changedPlatform.current = asking.platform
    showToast({ tone: 'success', ...channelsConnectedWords(asking.platform, before, connected) })
  })
  useEffect(() => lookForLogin(), [view, before])

  // The button that opened the dialog went with its tile. On a busy computer the screen has the focus by now.
  function returnFocus() {
    const platform = changedPlatform.current
    changedPlatform.current = undefined
    if (!platform) return
    const button = document.querySelector<HTMLElement>(`.channel-tile[data-platform="${platform}"] button`)
    if (button && document.activeElement?.contains(button)) button.focus()
  }

  return (
    <>
      <ChannelsGrid view={view} now={now} timeZone={localTimeZone()} onAction={ask} />
      <Presence onLeft={returnFocus}>
        {asking && (
          <ChannelDialog
            asking={asking}
            pageName={view.pageName}
            channels={view.channels}
            trip={opening.isBusy ? 'opening' : before ? 'waiting' : 'ready'}
            problem={opening.problem}
            busy={isDisconnecting}
            onClose={close}
            onOpenLogin={platform => void openLogin(platform)}
            onDisconnect={channel => void disconnect(channel)}
          />
        )}
      </Presence>
      {toast}
    </>
  )
}
