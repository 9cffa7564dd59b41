import type { Platform } from '@vellora/records/channels/channel.ts'
import type { ScreenChannel } from '@vellora/records/channels/channels-screen.ts'
import { Button } from '../kit/controls/Button.tsx'
import { Notice } from '../kit/display/Notice.tsx'
import { Dialog } from '../kit/layers/Dialog.tsx'
import { isConnectable } from '../logic/channel-words.ts'
import { connectChannelWords, disconnectChannelWords } from '../logic/channels.ts'
import { YouTubeTermsNotice } from './YouTubeTermsNotice.tsx'

/** `channel` is the one being reconnected. */
export type ConnectAsking = {
  readonly kind: 'connect'
  readonly platform: Platform
  readonly channel: ScreenChannel | undefined
}
export type ChannelAsking = ConnectAsking | { readonly kind: 'disconnect'; readonly channel: ScreenChannel }

/** `opening`: the login's address is being asked for. `waiting`: the browser is open. */
export type ConnectTrip = 'ready' | 'opening' | 'waiting'

type ChannelDialogProps = {
  readonly asking: ChannelAsking
  readonly pageName: string
  readonly channels: readonly ScreenChannel[]
  readonly trip: ConnectTrip
  readonly problem: string | undefined
  /** A disconnect is running. */
  readonly busy: boolean
  readonly onClose: () => void
  readonly onOpenLogin: (platform: Platform) => void
  readonly onDisconnect: (channel: ScreenChannel) => void
}

export function ChannelDialog({ asking, ...props }: ChannelDialogProps) {
  if (asking.kind === 'connect') return <ConnectDialog {...props} asking={asking} />
  const { channel } = asking
  const { channels, busy, onClose, onDisconnect } = props
  const words = disconnectChannelWords(channel, channels, isConnectable(channel.platform))
  return (
    <Dialog
      className="channel-dialog"
      title={words.title}
      saysBody
      closeButton
      busy={busy}
      onClose={onClose}
      foot={
        <>
          <Button variant="ghost" disabled={busy} onClick={onClose}>
            {words.leave}
          </Button>
          <Button variant="danger" disabled={busy} onClick={() => onDisconnect(channel)}>
            {words.confirm}
          </Button>
        </>
      }
    >
      {words.body.map(paragraph => (
        <p key={paragraph} className="vl-muted">
          {paragraph}
        </p>
      ))}
    </Dialog>
  )
}

function ConnectDialog({
  asking: { platform, channel },
  pageName,
  trip,
  problem,
  onClose,
  onOpenLogin,
}: ChannelDialogProps & { readonly asking: ConnectAsking }) {
  const words = connectChannelWords(platform, channel?.name ?? null, pageName, channel !== undefined)
  const isOpening = trip === 'opening'
  const isWaiting = trip === 'waiting'
  return (
    <Dialog
      className="channel-dialog"
      title={words.title}
      text={!isWaiting && words.body}
      problem={problem}
      closeButton
      busy={isOpening}
      onClose={onClose}
      foot={
        <>
          {/* Drawn anew while waiting, to take the focus from the button that goes. */}
          <Button
            key={String(isWaiting)}
            autoFocus={isWaiting}
            variant="ghost"
            disabled={isOpening}
            onClick={onClose}
          >
            {words.leave}
          </Button>
          {!isWaiting && (
            <Button
              variant="primary"
              icon="external"
              disabled={isOpening}
              aria-busy={isOpening}
              onClick={() => onOpenLogin(platform)}
            >
              {words.button}
            </Button>
          )}
        </>
      }
    >
      <Notice role="status" icon={isWaiting ? 'external' : 'alert'}>
        {isWaiting ? words.waiting : words.note}
      </Notice>
      {!isWaiting && platform === 'youtube' && <YouTubeTermsNotice className="vl-small vl-muted" />}
    </Dialog>
  )
}
