import { clockInZone } from '@vellora/records/core/calendar-days.ts'
import { t } from '@vellora/records/core/words.ts'
import { accessAtLeast } from '@vellora/records/people/page.ts'
import { testPostName } from '@vellora/records/pipelines/pipeline-format.ts'
import { channelLabel } from '@vellora/records/posts/post-channels.ts'
import { postHasSlot } from '@vellora/records/posts/post-slot.ts'
import type { PostState } from '@vellora/records/posts/post-states.ts'
import type { PostSheet } from '@vellora/records/posts/sheet/post-sheet.ts'
import { postSheetSlot } from '@vellora/records/posts/sheet/post-sheet-times.ts'
import { guideTarget } from '../guides/guide-targets.ts'
import { Button } from '../kit/Button.tsx'
import { Field } from '../kit/Field.tsx'
import { PlatformMark } from '../kit/PlatformMark.tsx'
import { Switch } from '../kit/Switch.tsx'
import { localTimeZone } from '../logic/dates.ts'
import { channelCanChange } from '../logic/posts/post-approval.ts'
import type { ChannelLines } from '../logic/posts/post-channels.ts'
import type { SheetEdits } from './sheet-edits.ts'

type TimesProps = {
  readonly post: PostSheet
  readonly status: ChannelLines
  readonly edits: SheetEdits
  readonly busy: boolean
  readonly now: number
  readonly onRetry: (channels: readonly string[], checked?: boolean) => void
}

const SETTLED_STATES: readonly PostState[] = ['publishing', 'published', 'failed', 'expired']

export function ChannelTimesTab({ post, status: { lines, reason }, edits, busy, now, onRetry }: TimesProps) {
  if (lines.length === 0) {
    return (
      <p className="vl-muted">
        {t(
          'This Post goes to no Channel yet. Connect one on Connections, and choose it in this Pipeline to post there.',
        )}
      </p>
    )
  }
  const zone = localTimeZone()
  const hasSlot = postHasSlot(post.slotAt)
  const isEditor = accessAtLeast(post.access, 'editor')
  const isUnmadeTest = !hasSlot && post.state !== 'needs_approval'
  const changeable = isEditor && !busy && !isUnmadeTest && !SETTLED_STATES.includes(post.state)
  const mayRetry =
    isEditor && !busy && !post.failure && (post.state === 'failed' || post.state === 'publishing')
  return (
    <>
      <div className="vl-rows" {...guideTarget('post-sheet.times')}>
        {lines.map(({ channel, text, tone, title, reason: own }) => {
          const { channelId, included, needsCheck } = channel
          const label = channelLabel(channel, post.channels)
          const canChange = changeable && channelCanChange(channel)
          return (
            <div key={channelId} className="ps-channel">
              <PlatformMark platform={channel.platform} decorative />
              <b className="ps-channel-name vl-truncate" title={channel.name}>
                {label}
              </b>
              <span className="ps-channel-state vl-small" data-tone={tone} title={title}>
                {text}
              </span>
              {hasSlot ? (
                <Field
                  small
                  type="time"
                  aria-label={t('{label} time', { label })}
                  aria-invalid={edits.plan.blocked.includes(channelId)}
                  value={
                    edits.pending.get(channelId)?.time ??
                    clockInZone(channel.publishAt ?? post.slotAt, zone).time
                  }
                  disabled={!canChange || !included}
                  onChange={event => edits.change(channelId, { time: event.target.value })}
                />
              ) : (
                <span className="vl-small vl-muted">{t('No time')}</span>
              )}
              {included && channel.state === 'failed' ? (
                <Button
                  variant="primary"
                  size="sm"
                  disabled={!mayRetry}
                  aria-label={
                    needsCheck ? t('Post it again on {label}', { label }) : t('Retry {label}', { label })
                  }
                  onClick={() => onRetry([channelId], needsCheck)}
                >
                  {needsCheck ? t('Post it again') : t('Retry')}
                </Button>
              ) : (
                <Switch
                  on={included}
                  label={t('Post to {label}', { label })}
                  disabled={!canChange}
                  onChange={on => edits.change(channelId, { included: on })}
                />
              )}
              {own && <p className="ps-channel-reason vl-small vl-muted">{own}</p>}
            </div>
          )
        })}
      </div>
      {reason && <p className="vl-small vl-muted">{reason}</p>}
      <p className="vl-small vl-muted">
        {hasSlot
          ? t(
              "{slotDay} is the Slot's day. A different time here moves only this Channel of this Post; untick a Channel to skip it this once.",
              { slotDay: postSheetSlot(post.slotAt, now, zone).day },
            )
          : t('A {testPostName} is never published, so it has no Slot and its Channels have no times.', {
              testPostName: testPostName(post.format),
            })}
      </p>
      {isUnmadeTest && (
        <p className="vl-small vl-muted">{t('Its Channels can be ticked and unticked once it is made.')}</p>
      )}
    </>
  )
}
