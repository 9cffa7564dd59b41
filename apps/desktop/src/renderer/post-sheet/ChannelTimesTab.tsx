import { clockInZone } from '@vellora/records/core/calendar-days.ts'
import { t } from '@vellora/records/core/words.ts'
import { accessAtLeast } from '@vellora/records/people/page.ts'
import { waitsForFreeSlot } from '@vellora/records/post-sheet/changes/clip-slot.ts'
import type { PostSheet } from '@vellora/records/post-sheet/post-sheet.ts'
import { postSheetSlot } from '@vellora/records/post-sheet/post-sheet-times.ts'
import { testPostName } from '@vellora/records/posts/pipeline-format.ts'
import { channelLabel } from '@vellora/records/posts/post-channels.ts'
import { postHasSlot } from '@vellora/records/posts/post-slot.ts'
import { channelPublishingTime, publishingTime } from '@vellora/records/posts/publishing-time.ts'
import { guideTarget } from '../guides/guide-targets.ts'
import { classNames } from '../kit/class-names.ts'
import { Button } from '../kit/controls/Button.tsx'
import { Switch } from '../kit/controls/Switch.tsx'
import { TimeField } from '../kit/controls/TimeField.tsx'
import { localTimeZone } from '../logic/dates.ts'
import { otherDayWords } from '../logic/posts/goes-out-words.ts'
import { channelCanChange, channelsBlockedBy } from '../logic/posts/post-approval.ts'
import type { ChannelLines } from '../logic/posts/post-channels.ts'
import type { ChannelsSave } from './actions/channels-save.ts'
import type { MoveAction } from './actions/move-action.ts'
import type { RetryActions } from './actions/publish-actions.ts'
import { ChannelWords } from './SummarySections.tsx'

type TimesProps = {
  readonly post: PostSheet
  readonly status: ChannelLines
  readonly draft: ChannelsSave
  readonly retries: RetryActions
  readonly move: MoveAction
  readonly busy: boolean
  readonly now: number
}

export function ChannelTimesTab({
  post,
  status: { lines, reason },
  draft,
  retries,
  move,
  busy,
  now,
}: TimesProps) {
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
  const isWaitingClip = waitsForFreeSlot(post)
  const isEditor = accessAtLeast(post.access, 'editor')
  const at = publishingTime(post)
  // As they stand in the rows, which show what is not saved yet.
  const channels = lines.map(({ channel }) => channel)
  const blockedBy = channelsBlockedBy(post)
  const changeable = blockedBy === undefined && !busy
  const mayRetry =
    isEditor && !busy && !post.failure && (post.state === 'failed' || post.state === 'publishing')
  return (
    <>
      <div className="vl-rows" {...guideTarget('post-sheet.times')}>
        {lines.map(line => {
          const { channel, reason: own } = line
          const { channelId, included, needsCheck } = channel
          const label = channelLabel(channel, post.channels)
          const canChange = changeable && channelCanChange(channel)
          return (
            <div key={channelId} className={classNames('ps-channel', !included && 'ps-off')}>
              <ChannelWords line={line} label={label} />
              {hasSlot && !isWaitingClip ? (
                <TimeField
                  small
                  className={classNames(
                    'ps-time',
                    channel.publishAt !== null && channel.publishAt !== at && 'ps-changed',
                  )}
                  aria-label={t('{label} time', { label })}
                  aria-invalid={draft.plan.blocked.includes(channelId)}
                  value={
                    draft.draft.get(channelId)?.time ??
                    clockInZone(channelPublishingTime(channel, at), zone).time
                  }
                  disabled={!canChange || !included}
                  onChange={time => draft.type(channelId, time)}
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
                  aria-busy={retries.retrying}
                  onClick={() => retries.press(needsCheck ? 'checked' : 'channels', [channelId])}
                >
                  {needsCheck ? t('Post it again') : t('Retry')}
                </Button>
              ) : (
                <Switch
                  on={included}
                  label={t('Post to {label}', { label })}
                  disabled={!canChange}
                  onChange={on => draft.tick(channelId, on)}
                />
              )}
              {own && (
                <p className="ps-under vl-small vl-muted">
                  <bdi>{own}</bdi>
                </p>
              )}
            </div>
          )
        })}
      </div>
      {reason && <p className="vl-small vl-muted">{reason}</p>}
      {blockedBy !== 'settled' && (
        <p className="vl-small vl-muted">{timesNote({ ...post, channels }, now, zone)}</p>
      )}
      {move.canMove && (
        <Button
          className="ps-start"
          size="sm"
          icon="calendar"
          disabled={busy || draft.plan.changed}
          onClick={move.ask}
        >
          {t('Move to another day')}
        </Button>
      )}
    </>
  )
}

function timesNote(post: PostSheet, now: number, zone: string): string {
  if (!postHasSlot(post.slotAt)) {
    return t('A {testPostName} is never published, so it has no Slot and its Channels have no times.', {
      testPostName: testPostName(post.format),
    })
  }
  if (waitsForFreeSlot(post)) {
    return t(
      "A Clip takes its Pipeline's next free Slot once it is approved, and its times can be changed after that. Untick a Channel to skip it this once.",
    )
  }
  const moved = otherDayWords({ ...post, stories: [] }, now, zone)
  const note = t(
    "{slotDay} is the Slot's day. A different time here moves only this Channel of this Post; untick a Channel to skip it this once.",
    { slotDay: postSheetSlot(post.slotAt, now, zone).day },
  )
  return moved ? `${t('Moved to another day: {moved}.', { moved })} ${note}` : note
}
