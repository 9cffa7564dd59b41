import { t } from '@vellora/records/core/words.ts'
import { captionRule } from '@vellora/records/posts/caption-rules.ts'
import { captionsEditable } from '@vellora/records/posts/caption-save.ts'
import { CAPTION_KEYS, type CaptionKey, type PlatformTexts } from '@vellora/records/posts/platform-texts.ts'
import { changedCaptions } from '@vellora/records/posts/published-captions.ts'
import type { PostSheet } from '@vellora/records/posts/sheet/post-sheet.ts'
import { useState } from 'react'
import { localTimeZone } from '../logic/dates.ts'
import {
  type ChannelsPlan,
  channelTimeEdits,
  type PendingChannelChange,
} from '../logic/posts/post-approval.ts'
import { type TiktokEdits, useTiktokChoices } from './tiktok/tiktok-choices.ts'

/** The sheet's name among the window's unsaved edits. */
export const SHEET_EDITS = 'post-sheet'

export type SheetEdits = {
  readonly writable: boolean
  readonly drafts: PlatformTexts
  /** The drafts that differ from the Version's captions. */
  readonly captions: PlatformTexts
  readonly hasCaptions: boolean
  readonly pending: ReadonlyMap<string, PendingChannelChange>
  readonly plan: ChannelsPlan
  readonly tiktok: TiktokEdits
  readonly problem: string | undefined
  readonly write: (key: CaptionKey, text: string) => void
  readonly change: (channelId: string, change: PendingChannelChange) => void
  readonly discardChannels: () => void
  readonly discard: () => void
}

export function useSheetEdits(post: PostSheet, now: number): SheetEdits {
  const [drafts, setDrafts] = useState<PlatformTexts>({})
  const [pending, setPending] = useState<SheetEdits['pending']>(new Map())
  const latest = post.versions.at(-1)
  const writable = captionsEditable(post, post.access)
  const captions = latest && writable ? changedCaptions(latest, drafts) : {}
  const plan = channelTimeEdits(post.channels, pending, post.slotAt, localTimeZone(), now)
  const tiktok = useTiktokChoices(post, plan.channels)
  const discardChannels = () => setPending(new Map())
  return {
    writable,
    drafts,
    captions,
    hasCaptions: Object.keys(captions).length > 0,
    pending,
    plan,
    tiktok,
    problem:
      plan.problem ??
      (tiktok.edits.length > 0 || writable ? tiktok.problem : null) ??
      captionProblem(captions),
    write: (key, text) => setDrafts(before => ({ ...before, [key]: text })),
    change: (id, change) => setPending(before => new Map(before).set(id, { ...before.get(id), ...change })),
    discardChannels,
    discard() {
      setDrafts({})
      tiktok.discard()
      discardChannels()
    },
  }
}

function captionProblem(captions: PlatformTexts): string | undefined {
  const tooLong = CAPTION_KEYS.find(
    key => captionRule(key).count(captions[key]?.trim() ?? '') > captionRule(key).limit,
  )
  return tooLong && t('{label} is too long.', { label: captionRule(tooLong).label })
}
