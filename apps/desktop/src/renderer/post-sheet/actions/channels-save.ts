import { t } from '@vellora/records/core/words.ts'
import { publishingTime } from '@vellora/records/posts/publishing-time.ts'
import { useState } from 'react'
import { localTimeZone } from '../../logic/dates.ts'
import {
  channelTimeEdits,
  type PendingChannelChange,
  readPendingChanges,
  savedChannelsWords,
  withChannelChange,
} from '../../logic/posts/post-approval.ts'
import { useTypedWords } from '../../shared/frame/typed-words.ts'
import { type SheetContext, useSheetAction } from './use-sheet-action.ts'

export type ChannelsSave = ReturnType<typeof useChannelsSave>

/** The unsaved ticks and times, by Channel id, and their save. */
export function useChannelsSave(sheet: SheetContext, now: number) {
  const { pageId, id, channels, state } = sheet.post
  const { working, run } = useSheetAction(sheet)
  const [draft, setDraft] = useState<ReadonlyMap<string, PendingChannelChange>>(new Map())
  const zone = localTimeZone()
  const at = publishingTime(sheet.post)
  const plan = channelTimeEdits(channels, draft, at, zone, now, state === 'publishing')
  const discard = () => setDraft(new Map())
  useTypedWords({
    place: `post/${id}/channels`,
    words: plan.changed ? Object.fromEntries(draft) : undefined,
    giveBack: words => setDraft(readPendingChanges(words)),
  })

  function change(channelId: string, changed: PendingChannelChange): void {
    const channel = channels.find(one => one.channelId === channelId)
    if (channel) setDraft(before => withChannelChange(before, channel, changed, at, zone))
  }

  async function save(quiet: boolean): Promise<boolean> {
    const failure = t('Vellora did not save the changes')
    if (plan.problem) {
      sheet.showToast({ tone: 'error', title: failure, text: plan.problem })
      return false
    }
    if (plan.edits.length === 0) return true
    const answer = await run({
      call: () => window.vellora.postSheet.saveChannels(pageId, id, plan.edits),
      failure,
      overlay: post => ({ ...post, channels: plan.channels }),
      words: () =>
        quiet
          ? undefined
          : { title: savedChannelsWords({ ...sheet.post, channels: plan.channels }, now, zone) },
    })
    if (answer && (answer.ok || !answer.retryable)) discard()
    return answer?.ok ?? false
  }

  return {
    draft,
    plan,
    saving: working,
    tick: (channelId: string, included: boolean) => change(channelId, { included }),
    tickTrialReel: (channelId: string, trialReel: boolean) => change(channelId, { trialReel }),
    type: (channelId: string, time: string) => change(channelId, { time }),
    discard,
    save,
  }
}
