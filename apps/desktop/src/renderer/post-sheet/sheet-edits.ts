import { t } from '@vellora/records/core/words.ts'
import { captionsMissingCredit } from '@vellora/records/footage/clip/clip-credit.ts'
import { captionsEditable, readCaptionEdits } from '@vellora/records/post-sheet/changes/caption-save.ts'
import type { CaptionKey } from '@vellora/records/posts/captions/platform-texts.ts'
import { changedCaptions } from '@vellora/records/posts/captions/published-captions.ts'
import { BEFORE_APPROVAL_STATES } from '@vellora/records/posts/post-states.ts'
import { useState } from 'react'
import {
  type CaptionDraft,
  captionsToSend,
  draftedCaptions,
  readCaptionDrafts,
  unsavedDrafts,
  withCaption,
} from '../logic/posts/caption-drafts.ts'
import { useTypedWords } from '../shared/frame/typed-words.ts'
import { useChannelsSave } from './actions/channels-save.ts'
import type { SheetContext } from './actions/use-sheet-action.ts'
import { useTiktokChoices } from './tiktok/tiktok-choices.ts'

/** The sheet's name among the window's unsaved edits. */
export const SHEET_EDITS = 'post-sheet'

export type SheetEdits = ReturnType<typeof useSheetEdits>

/** All that is typed or ticked on the sheet and not sent yet. */
export function useSheetEdits(sheet: SheetContext, now: number) {
  const { post } = sheet
  const [drafts, setDrafts] = useState<readonly CaptionDraft[]>([])
  const channels = useChannelsSave(sheet, now)
  const tiktok = useTiktokChoices(sheet, channels.plan.channels)
  const latest = post.versions.at(-1)
  const writable = captionsEditable(post, post.access)
  const typed = latest ? unsavedDrafts(drafts, latest) : []
  const drafted = latest && writable ? draftedCaptions(drafts, latest) : {}
  const captions = latest ? changedCaptions(latest, drafted) : {}
  const unsent = typed.filter(({ key, text }) => drafted[key] !== text)
  const giveBack = (words: unknown) => setDrafts(readCaptionDrafts(words))
  const isRemade = post.state !== 'needs_approval' && BEFORE_APPROVAL_STATES.includes(post.state)
  const words = typed.length > 0 ? typed : undefined
  useTypedWords({ place: `post/${post.id}/captions`, words: isRemade ? undefined : words, giveBack })
  // While a new Version is made they can't be saved. They are there again when it comes, whoever closes the sheet.
  useTypedWords({
    place: `post/${post.id}/next-captions`,
    words: isRemade ? words : undefined,
    giveBack,
    outliveIt: true,
  })
  const hasCaptions = Object.keys(captions).length > 0
  const sent = captionsToSend(captions, channels.plan.channels)
  const checked = readCaptionEdits(sent)

  function settle(left: readonly CaptionDraft[]): void {
    setDrafts(left)
    tiktok.discard()
    channels.discard()
  }

  return {
    writable,
    /** What stands in the captions' places. */
    drafted,
    /** What was typed for a caption that is closed now, or that somebody else saved meanwhile. */
    unsent,
    /** What was drafted, where it differs from the Version's captions. */
    captions,
    /** Those that go with an approval. */
    sent,
    hasCaptions,
    creditMissing: post.clip !== undefined && captionsMissingCredit(captions, post.clip.creator).length > 0,
    channels,
    tiktok,
    changed: hasCaptions || channels.plan.changed || tiktok.plan.changed,
    /** What is unsaved, in words. */
    names: [
      ...(hasCaptions ? [t('Captions', { sense: 'post' })] : []),
      ...(channels.plan.changed ? [t('Channels and times')] : []),
      ...(tiktok.plan.changed ? [t('TikTok choices')] : []),
    ],
    problem: channels.plan.problem ?? tiktok.plan.problem ?? (checked.ok ? undefined : checked.problems[0]),
    write: (key: CaptionKey, text: string) =>
      latest && setDrafts(before => withCaption(before, latest, key, text)),
    /** The Channels, then the TikTok choices; it stops at the first that fails. */
    save: async (quiet = false) =>
      (await channels.save(quiet || tiktok.plan.changed)) && tiktok.save(quiet, channels.plan.changed),
    discard: () => settle([]),
    /** Once all is approved. What was not sent stays in sight. */
    approved: () => settle(typed.filter(({ key, text }) => sent[key] === undefined || drafted[key] !== text)),
  }
}
