import { postMoveRefusal } from '@vellora/records/calendar/calendar-drag.ts'
import { t } from '@vellora/records/core/words.ts'
import type { PostSheet } from '@vellora/records/post-sheet/post-sheet.ts'
import type { PostChannel } from '@vellora/records/posts/post-channels.ts'
import { postHasSlot } from '@vellora/records/posts/post-slot.ts'
import { useState } from 'react'
import { movedPostWords } from '../../logic/calendar-moves.ts'
import { localTimeZone } from '../../logic/dates.ts'
import { channelCanChange, savedChannelsWords } from '../../logic/posts/post-approval.ts'
import { type SheetContext, useSheetAction } from './use-sheet-action.ts'

export type MoveAction = ReturnType<typeof useMoveAction>

/** Another day and time for a whole Post; for one that is going out, on the Channels that are still ahead. */
export function useMoveAction(sheet: SheetContext) {
  const { post } = sheet
  const { pageId, id, state } = post
  const { run } = useSheetAction(sheet)
  const [asking, setAsking] = useState(false)
  const [refusal, setRefusal] = useState<string>()
  const moving = post.channels.filter(channel => channel.included && channelCanChange(channel))
  const isGoingOut = state === 'publishing'

  async function press(at: string): Promise<void> {
    const edits = moving.map(({ channelId }) => ({ channelId, publishAt: at }))
    const answer = await run<unknown>({
      listed: 'move_post',
      call: () =>
        isGoingOut
          ? window.vellora.postSheet.saveChannels(pageId, id, edits)
          : window.vellora.calendar.move(pageId, id, { at }),
      words: () => ({ title: movedWords(post, moving, at) }),
    })
    if (answer?.ok) setAsking(false)
    else if (answer) setRefusal(answer.message)
  }

  function ask(): void {
    sheet.showToast(undefined)
    setRefusal(undefined)
    setAsking(true)
  }

  return {
    canMove: canMove(post) && (!isGoingOut || moving.length > 0),
    asking,
    /** The Channels that it moves. */
    channels: moving,
    refusal: refusal === undefined ? undefined : { title: t('Vellora did not move the Post'), text: refusal },
    ask,
    edited: () => setRefusal(undefined),
    cancel: () => setAsking(false),
    press,
  }
}

function canMove({ state, clip, slotAt, access }: PostSheet): boolean {
  return postHasSlot(slotAt) && postMoveRefusal({ state, isClip: clip !== undefined }, access) === null
}

function movedWords(post: PostSheet, moved: readonly PostChannel[], at: string): string {
  const now = Date.now()
  const zone = localTimeZone()
  if (post.state === 'publishing') {
    const channels = post.channels.map(channel =>
      moved.includes(channel) ? { ...channel, publishAt: at } : channel,
    )
    return savedChannelsWords({ ...post, channels }, now, zone)
  }
  return movedPostWords({ title: post.pipelineName, state: post.state }, { at, platform: null }, now, zone)
}
