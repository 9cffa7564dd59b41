import { PLATFORMS } from '../../channels/channel.ts'
import { isRecord } from '../../core/parsed.ts'
import { oneOf } from '../../core/shape.ts'

/** What a Post's words are kept under. For YouTube, `youtube` is the title. */
export const CAPTION_KEYS = [...PLATFORMS, 'youtube_description'] as const
export type CaptionKey = (typeof CAPTION_KEYS)[number]
export const isCaptionKey = oneOf(CAPTION_KEYS)

export type PlatformTexts = { readonly [Key in CaptionKey]?: string }

/** The texts that a record has under the caption keys; `undefined` when one of them is no text. */
export function readPlatformTexts(value: unknown): PlatformTexts | undefined {
  if (!isRecord(value)) return undefined
  const texts: { [Key in CaptionKey]?: string } = {}
  for (const key of CAPTION_KEYS) {
    const text = value[key]
    if (text === undefined) continue
    if (typeof text !== 'string') return undefined
    texts[key] = text
  }
  return texts
}
