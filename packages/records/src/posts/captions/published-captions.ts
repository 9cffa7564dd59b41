import { isNotBlank } from '../../core/parsed.ts'
import { hashtagsOf, withHashtags } from './hashtags.ts'
import { CAPTION_KEYS, type CaptionKey, type PlatformTexts } from './platform-texts.ts'

/** The most hashtags that a Facebook caption takes from the others. */
const BORROWED_HASHTAGS_MAX = 5

/** The words of a Version: those that were made, and those that a person wrote over them. */
export type VersionCaptions = { readonly captions: PlatformTexts; readonly editedCaptions: PlatformTexts }

/** New captions; null drops what a person wrote, so that the made caption goes out again. */
export type CaptionSave = { readonly [Key in CaptionKey]?: string | null }

export function captionOf({ captions, editedCaptions }: VersionCaptions, key: CaptionKey): string {
  return editedCaptions[key] ?? captions[key] ?? ''
}

/** The text that goes out under a caption key. */
export function publishedCaption(version: VersionCaptions, key: CaptionKey): string {
  switch (key) {
    case 'youtube_description':
      return youtubeDescriptionOf(version)
    case 'facebook':
      return facebookCaptionOf(version)
    default:
      return captionOf(version, key)
  }
}

/** A Version made before there were YouTube descriptions goes out with another platform's caption. */
export function youtubeDescriptionOf({ captions, editedCaptions }: VersionCaptions): string {
  const own = editedCaptions.youtube_description ?? captions.youtube_description
  return own ?? firstMade(captions, ['instagram', 'tiktok', 'facebook'])
}

/**
 * Facebook's caption; where none was made, it is another platform's, with some hashtags of the others. What a person
 * writes for another platform is meant for that one alone.
 */
export function facebookCaptionOf(version: VersionCaptions): string {
  if (!facebookCaptionBorrowed(version)) return captionOf(version, 'facebook')
  const { captions } = version
  const text = firstMade(captions, LENDERS)
  if (hashtagsOf(text).length > 0) return text
  const lent = LENDERS.map(key => hashtagsOf(captions[key] ?? '')).find(tags => tags.length > 0)
  return withHashtags(text, (lent ?? []).slice(0, BORROWED_HASHTAGS_MAX))
}

const LENDERS = [
  'instagram',
  'tiktok',
  'youtube_description',
  'youtube',
] as const satisfies readonly CaptionKey[]

/** Whether a Version's Facebook caption is made up from the other platforms'. */
export function facebookCaptionBorrowed(version: VersionCaptions): boolean {
  return version.editedCaptions.facebook === undefined && !isNotBlank(version.captions.facebook)
}

/** Those of the written texts that differ from what goes out. */
export function changedCaptions(version: VersionCaptions, written: CaptionSave): PlatformTexts {
  const changed: { [Key in CaptionKey]?: string } = {}
  for (const key of CAPTION_KEYS) {
    const text = written[key] ?? undefined
    if (text !== undefined && text.trim() !== publishedCaption(version, key).trim()) changed[key] = text
  }
  return changed
}

function firstMade(captions: PlatformTexts, keys: readonly CaptionKey[]): string {
  return keys.map(key => captions[key] ?? '').find(text => text.trim() !== '') ?? ''
}
