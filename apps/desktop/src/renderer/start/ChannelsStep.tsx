import { type Platform, platformName } from '@vellora/records/channels/channel.ts'
import { CONNECTABLE_PLATFORMS } from '@vellora/records/channels/connectable-platforms.ts'
import type { WizardChannel } from '@vellora/records/channels/wizard-channels.ts'
import { t, tn } from '@vellora/records/core/words.ts'
import { YouTubeTermsNotice } from '../connections/YouTubeTermsNotice.tsx'
import { Button } from '../kit/controls/Button.tsx'
import { StateDot } from '../kit/controls/Chip.tsx'
import { RowList } from '../kit/display/Card.tsx'
import { Icon } from '../kit/display/Icon.tsx'
import { Notice } from '../kit/display/Notice.tsx'
import { PlatformMark } from '../kit/display/PlatformMark.tsx'
import { Row } from '../kit/display/Row.tsx'
import type { ReadState } from '../kit/state/use-read.ts'
import { platformLine } from '../logic/channel-words.ts'
import { StepHeading } from './FirstRunFrame.tsx'
import { LogoNote } from './PageStep.tsx'
import { ContinueButton, SkipButton, StepButtons, StepProblem, useStepCall } from './step-parts.tsx'

type ChannelsStepProps = {
  readonly pageId: string
  readonly pageName: string
  readonly channels: ReadState<readonly WizardChannel[]>
  /** The platform whose login is open in the browser. */
  readonly connecting: Platform | undefined
  readonly onConnecting: (platform: Platform | undefined) => void
  readonly note: string | undefined
  readonly onBack: () => void
  readonly onContinue: () => void
  readonly onSkip: () => void
}

export function ChannelsStep(props: ChannelsStepProps) {
  const { pageId, pageName, channels, connecting, onConnecting, note, onBack, onContinue, onSkip } = props
  const { run, isBusy, problem } = useStepCall()
  const connected = channels.phase === 'ready' ? channels.value.filter(channel => channel.connected) : []

  async function connect(platform: Platform) {
    if (isBusy) return
    onConnecting(platform)
    if (!(await run(() => window.vellora.firstRun.connectChannel(pageId, platform)))) onConnecting(undefined)
  }

  function whyNotNow(): string | undefined {
    if (channels.phase === 'loading') return t('Opening the Channels…')
    return connecting && t('Finish the {name} login first, or cancel it.', { name: platformName(connecting) })
  }

  return (
    <div className="step">
      <StepHeading
        step="channels"
        title={t(/s$/i.test(pageName) ? "Connect {pageName}' Channels" : "Connect {pageName}'s Channels", {
          pageName,
        })}
        lede={t('Where this Page posts. Connect at least one now, or add them later on Connections.')}
      />
      <LogoNote note={note} />
      {channels.phase === 'failed' ? (
        <StepProblem
          title={t("Vellora could not read the Page's Channels")}
          problem={channels.message}
          onRetry={channels.retryable ? channels.reload : undefined}
        />
      ) : (
        <RowList as="ul" className="step-platforms">
          {CONNECTABLE_PLATFORMS.map(platform => (
            <PlatformRow
              key={platform}
              platform={platform}
              connected={connected.filter(channel => channel.platform === platform)}
              isConnecting={platform === connecting}
              whyNotNow={whyNotNow()}
              onConnect={() => void connect(platform)}
              onCancel={() => onConnecting(undefined)}
            />
          ))}
        </RowList>
      )}
      <StepProblem title={t('That did not work')} problem={problem} />
      {connected.map(
        ({ id, platform, name, coverNote }) =>
          coverNote && (
            <Notice key={id} role="status" lead={`${platformName(platform)} · ${name}`}>
              {t(coverNote)}
            </Notice>
          ),
      )}
      <p className="start-fine step-fine">
        <Icon name="lock" size={14} />
        {t(
          "You log in on each platform's own site. Vellora publishes for the whole Page, even when every computer is off.",
        )}
      </p>
      <YouTubeTermsNotice className="start-terms" />
      <StepButtons onBack={onBack}>
        <SkipButton onClick={onSkip} />
        <ContinueButton disabled={connected.length === 0} onClick={onContinue} />
      </StepButtons>
    </div>
  )
}

type PlatformRowProps = {
  readonly platform: Platform
  readonly connected: readonly WizardChannel[]
  readonly isConnecting: boolean
  readonly whyNotNow: string | undefined
  readonly onConnect: () => void
  readonly onCancel: () => void
}

function PlatformRow({
  platform,
  connected,
  isConnecting,
  whyNotNow,
  onConnect,
  onCancel,
}: PlatformRowProps) {
  const name = platformName(platform)
  const count = connected.length
  return (
    <Row
      as="li"
      aria-label={name}
      mark={<PlatformMark platform={platform} size="xl" decorative />}
      title={name}
      note={
        count > 0
          ? tn(count, '{count} Channel connected', '{count} Channels connected')
          : platformLine(platform)
      }
    >
      {connected.map(channel => (
        <span key={channel.id} className="step-channel" title={channel.name}>
          <StateDot tone="published" />
          <bdi className="vl-truncate">{channel.name}</bdi>
        </span>
      ))}
      {count === 0 && isConnecting && (
        <span className="step-channel is-waiting vl-small vl-muted" role="status">
          <StateDot tone="waiting" />
          {t('Log in on {name} in your browser…', { name })}
        </span>
      )}
      {/* One button in both roles, so that it keeps the focus. */}
      {count === 0 && (
        <Button
          size="sm"
          tookPlace={isConnecting}
          {...(isConnecting
            ? { variant: 'ghost', onClick: onCancel }
            : { icon: 'external', disabled: whyNotNow !== undefined, title: whyNotNow, onClick: onConnect })}
        >
          {isConnecting ? t('Cancel') : t('Connect')}
        </Button>
      )}
    </Row>
  )
}
