import { t } from '@vellora/records/core/words.ts'
import { type ApprovedPost, approveRefusalText } from '@vellora/records/post-sheet/changes/approval-rules.ts'
import type { PostSheet } from '@vellora/records/post-sheet/post-sheet.ts'
import type { PlatformTexts } from '@vellora/records/posts/captions/platform-texts.ts'
import type { PostChannel } from '@vellora/records/posts/post-channels.ts'
import { publishingTime } from '@vellora/records/posts/publishing-time.ts'
import { useState } from 'react'
import { useReducedMotion } from '../../kit/motion/use-reduced-motion.ts'
import { localTimeZone } from '../../logic/dates.ts'
import { goesOutTimes } from '../../logic/posts/goes-out-words.ts'
import { approvedWords, withApproved } from '../../logic/posts/post-approval.ts'
import { dayAndTime } from '../../logic/posts/post-channels.ts'
import { type SheetContext, useSheetAction } from './use-sheet-action.ts'

type ApproveOptions = {
  readonly captions?: PlatformTexts
  /** As they were saved just before. */
  readonly channels?: readonly PostChannel[]
  /** TikTok choices were saved just before. */
  readonly tiktok?: boolean
  readonly publishAt?: string
  readonly anyway?: boolean
}

/** Enough to read that the Post's time has come, which a clock that is slow doesn't show. */
const TOLD_MS = 1000

/** A button's place inside the sheet. */
type RingPlace = Pick<DOMRect, 'left' | 'top' | 'width' | 'height'>

export type ApproveAction = ReturnType<typeof useApproveAction>

export function useApproveAction(sheet: SheetContext, onApproved: () => void) {
  const { post } = sheet
  const { working, runOnVersion } = useSheetAction(sheet)
  const [moment, setMoment] = useState<{ readonly ring?: RingPlace }>()
  const [refusal, setRefusal] = useState<string>()
  const [toldLateAt, setToldLateAt] = useState(Infinity)
  const isStill = useReducedMotion()

  async function press(button: Element | undefined, options: ApproveOptions): Promise<boolean> {
    const isToldLate = Date.now() - toldLateAt > TOLD_MS
    const ring = isStill ? undefined : placeInSheet(button)
    const answer = await runOnVersion({
      listed: 'approve_post',
      call: (_, seen) =>
        window.vellora.postSheet.approve(
          post.pageId,
          post.id,
          { ...seen, ...(isToldLate && { late: true }) },
          options,
        ),
      failure: failureTitle(options),
      unanswered: t('Vellora could not find out whether the Post is approved'),
      overlay: withApproved,
      words: approved => ({ title: approvedTitle(post, options, approved) }),
    })
    if (!answer) return false
    setRefusal(answer.ok ? undefined : answer.message)
    const isLate = !answer.ok && answer.message === approveRefusalText('time_came', post.state)
    setToldLateAt(isLate ? Date.now() : Infinity)
    if (answer.ok) {
      setMoment({ ring })
      onApproved()
    }
    return answer.ok
  }

  return {
    approving: working,
    moment,
    refusal,
    press,
    forgetRefusal: () => setRefusal(undefined),
    ringBurst: () => setMoment({}),
  }
}

function failureTitle({ channels, tiktok }: ApproveOptions): string {
  if (channels && tiktok)
    return t('Vellora saved the Channels and the TikTok choices, but did not approve the Post')
  if (channels) return t('Vellora saved the Channels, but did not approve the Post')
  return tiktok
    ? t('Vellora saved the TikTok choices, but did not approve the Post')
    : t('Vellora did not approve the Post')
}

function approvedTitle(
  post: PostSheet,
  options: ApproveOptions,
  { scheduledFor, postedNow, approvedAt }: ApprovedPost,
): string {
  const now = Date.now()
  const zone = localTimeZone()
  const channels = options.channels ?? post.channels
  const at = scheduledFor ?? (postedNow ? approvedAt : publishingTime(post))
  // A picked time is every Channel's. Of a Post whose time has passed, all that is due goes out now.
  const isLater = (own: string | null) => own !== null && Date.parse(own) > Date.parse(at)
  const timed = channels.map(channel => {
    const keepsTime = !scheduledFor && (!postedNow || isLater(channel.publishAt))
    return keepsTime ? channel : { ...channel, publishAt: null }
  })
  const times = goesOutTimes({ ...post, channels: timed }, at, now, zone)
  return approvedWords({
    ...times,
    pipelineName: post.pipelineName,
    when: dayAndTime(times.at, now, zone),
    saved: Boolean(options.captions ?? options.channels ?? options.tiktok),
    postedNow,
    scheduled: scheduledFor !== null,
  })
}

function placeInSheet(button: Element | undefined): RingPlace | undefined {
  const frame = button?.closest('.ps-frame')?.getBoundingClientRect()
  if (!button || !frame) return undefined
  const { left, top, width, height } = button.getBoundingClientRect()
  return { left: left - frame.left, top: top - frame.top, width, height }
}
