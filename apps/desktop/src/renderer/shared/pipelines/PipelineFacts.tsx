import { platformName } from '@vellora/records/channels/channel.ts'
import { t } from '@vellora/records/core/words.ts'
import type { PipelineState } from '@vellora/records/pipelines/pipeline.ts'
import type { Autonomy } from '@vellora/records/posts/post-states.ts'
import type { ComponentProps } from 'react'
import { Badge, Chip } from '../../kit/controls/Chip.tsx'
import type { IconName } from '../../kit/display/icons.ts'
import { PlatformMark } from '../../kit/display/PlatformMark.tsx'
import type { Tone } from '../../kit/display/tone.ts'
import type { ChannelCard, PipelineView } from '../../logic/pipelines/pipelines.ts'
import './PipelineFacts.css'

const STATE_TONES: Readonly<Record<PipelineState, Tone>> = {
  draft: 'neutral',
  trial: 'scheduled',
  live: 'published',
  paused: 'neutral',
  ended: 'expired',
}

const AUTONOMY_ICONS: Readonly<Record<Autonomy, IconName>> = {
  approve_first: 'checkCircle',
  manual: 'hand',
  autopilot: 'bolt',
}

export function PipelineStateChip({ of }: { readonly of: Pick<PipelineView, 'state' | 'stateName'> }) {
  return <Badge tone={STATE_TONES[of.state]}>{of.stateName}</Badge>
}

export function AutonomyChip({
  of,
  ...rest
}: ComponentProps<'span'> & { readonly of: Pick<PipelineView, 'autonomy' | 'autonomyName'> }) {
  return (
    <Chip {...rest} icon={AUTONOMY_ICONS[of.autonomy]}>
      {of.autonomyName}
    </Chip>
  )
}

export function ChannelMarks({
  channels,
  named,
}: {
  readonly channels: readonly ChannelCard[]
  readonly named?: boolean
}) {
  if (channels.length === 0) return null
  return (
    <ul className="channel-marks" aria-label={t('Channels')} data-named={named ? '' : undefined}>
      {channels.map(({ id, platform, name, needsAttention }) => {
        const channel = `${platformName(platform)} ${name}`
        const label = needsAttention ? t('{channel}, not connected', { channel }) : channel
        return (
          <li key={id}>
            <PlatformMark
              platform={platform}
              size="sm"
              needsAttention={needsAttention}
              label={label}
              title={label}
            />
            {named && <bdi>{name}</bdi>}
          </li>
        )
      })}
    </ul>
  )
}
