import { isString } from '@vellora/records/core/parsed.ts'
import { optional, type Read, readerOf, wholeList } from '@vellora/records/core/shape.ts'
import { readCaptionEdits } from '@vellora/records/post-sheet/changes/caption-save.ts'
import { captionPlatform } from '@vellora/records/posts/captions/caption-rules.ts'
import {
  CAPTION_KEYS,
  type CaptionKey,
  isCaptionKey,
  type PlatformTexts,
  readPlatformTexts,
} from '@vellora/records/posts/captions/platform-texts.ts'
import { publishedCaption, type VersionCaptions } from '@vellora/records/posts/captions/published-captions.ts'
import type { PostChannel } from '@vellora/records/posts/post-channels.ts'

const readDraft = readerOf({
  key: isCaptionKey,
  text: isString,
  /** The caption that it was typed over. Earlier ones don't say it. */
  over: optional(isString),
})
/** Words for a caption that are not saved yet. */
export type CaptionDraft = Read<typeof readDraft>

/** Drafts as they were kept outside the window. */
export function readCaptionDrafts(kept: unknown): readonly CaptionDraft[] {
  const texts = readPlatformTexts(kept) ?? {}
  const earlier = CAPTION_KEYS.flatMap(key => (texts[key] === undefined ? [] : { key, text: texts[key] }))
  return wholeList(kept, readDraft) ?? earlier
}

/** A caption that reads as it did is no draft. One whose caption was saved anew meanwhile stays beside the new one. */
export function withCaption(
  drafts: readonly CaptionDraft[],
  version: VersionCaptions,
  key: CaptionKey,
  text: string,
): readonly CaptionDraft[] {
  const over = publishedCaption(version, key)
  const others = drafts.filter(draft => draft.key !== key || (draft.over !== over && draft.text !== text))
  return text === over ? others : [...others, { key, text, over }]
}

/** The drafts that take their caption's place: those typed over what is saved now. */
export function draftedCaptions(drafts: readonly CaptionDraft[], version: VersionCaptions): PlatformTexts {
  const standing = drafts.filter(({ key, over }) => over === publishedCaption(version, key))
  return Object.fromEntries(standing.map(({ key, text }) => [key, text]))
}

/** Without those that no Channel goes out with, where their platform would refuse them. */
export function captionsToSend(captions: PlatformTexts, channels: readonly PostChannel[]): PlatformTexts {
  const ticked = channels.filter(({ included }) => included).map(({ platform }) => platform)
  const entries = CAPTION_KEYS.flatMap(key => {
    const text = captions[key]
    const goes =
      text !== undefined && (ticked.includes(captionPlatform(key)) || readCaptionEdits({ [key]: text }).ok)
    return goes ? [[key, text]] : []
  })
  return Object.fromEntries(entries)
}

/** Without those that read as what is saved. */
export function unsavedDrafts(
  drafts: readonly CaptionDraft[],
  version: VersionCaptions,
): readonly CaptionDraft[] {
  return drafts.filter(({ key, text }) => text.trim() !== publishedCaption(version, key).trim())
}
