import { type Platform, platformName } from '../../channels/channel.ts'
import { utf8Bytes } from '../../core/utf8-bytes.ts'
import { t } from '../../core/words.ts'
import type { CaptionKey } from './platform-texts.ts'
import { fitXText, X_CAPTION_LIMIT, xWeightedLength } from './x-caption.ts'

type CaptionNoun = 'title' | 'description' | 'caption'

/** What a platform takes under a caption key. */
export type CaptionRule = {
  readonly limit: number
  readonly noun: CaptionNoun
  readonly label: string
  /** What is counted, an English text for `t`. */
  readonly unit: 'characters' | 'bytes'
  /** X counts some characters and every link in its own way. */
  readonly weighted: boolean
  readonly count: (text: string) => number
  /** Cuts a text to what the platform takes, or to less. */
  readonly fit: (text: string, most?: number) => string
}

/** The longest that any platform takes. */
export const FACEBOOK_CAPTION_LIMIT = 63_206

const LIMITS: Readonly<Record<CaptionKey, number>> = {
  instagram: 2200,
  facebook: FACEBOOK_CAPTION_LIMIT,
  tiktok: 2200,
  youtube: 100,
  x: X_CAPTION_LIMIT,
  youtube_description: 5000,
}

const NOUNS: Readonly<Partial<Record<CaptionKey, CaptionNoun>>> = {
  youtube: 'title',
  youtube_description: 'description',
}

export function captionRule(key: CaptionKey): CaptionRule {
  const limit = LIMITS[key]
  const noun = NOUNS[key] ?? 'caption'
  const named = { limit, noun, label: captionLabel(captionPlatform(key), noun) }
  if (key === 'x') {
    return {
      ...named,
      unit: 'characters',
      weighted: true,
      count: xWeightedLength,
      fit: (text, most = limit) => fitXText(text, most),
    }
  }
  const inBytes = key === 'youtube_description'
  const sizeOf = inBytes ? utf8Bytes : characterCount
  return {
    ...named,
    unit: inBytes ? 'bytes' : 'characters',
    weighted: false,
    count: sizeOf,
    fit: (text, most = limit) => fitText(text, most, sizeOf),
  }
}

export function captionPlatform(key: CaptionKey): Platform {
  return key === 'youtube_description' ? 'youtube' : key
}

export function captionLabel(platform: Platform, noun: CaptionNoun): string {
  const values = { platform: platformName(platform) }
  if (noun === 'title') return t('{platform} title', values)
  return noun === 'description' ? t('{platform} description', values) : t('{platform} caption', values)
}

function characterCount(text: string): number {
  let count = 0
  for (const _ of text) count += 1
  return count
}

function fitText(text: string, most: number, sizeOf: (character: string) => number): string {
  let size = 0
  let end = 0
  for (const character of text) {
    size += sizeOf(character)
    if (size > most) return text.slice(0, end).trimEnd()
    end += character.length
  }
  return text
}
