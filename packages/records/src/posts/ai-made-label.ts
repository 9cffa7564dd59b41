import type { Platform } from '../channels/channel.ts'

/** The field of a platform's post request that carries the AI-made label, outermost name first. */
export type LabelPlace = { readonly path: readonly string[] }

const FIXED_PATHS: Readonly<Partial<Record<Platform, readonly string[]>>> = {
  youtube: ['status', 'containsSyntheticMedia'],
  instagram: ['is_ai_generated'],
  x: ['made_with_ai'],
}

const TIKTOK_PATHS = { pictures: ['is_aigc'], video: ['post_info', 'is_aigc'] } as const

/** `undefined` where the label can only be set by hand. */
export function aiMadeLabelPlace(
  platform: Platform,
  tiktokWay: 'direct_post' | 'inbox_draft' = 'inbox_draft',
  kind: 'video' | 'pictures' = 'video',
): LabelPlace | undefined {
  const path =
    platform === 'tiktok' && tiktokWay === 'direct_post' ? TIKTOK_PATHS[kind] : FIXED_PATHS[platform]
  return path && { path }
}
