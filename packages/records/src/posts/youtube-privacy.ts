import { isOneOf } from '../core/parsed.ts'

export const YOUTUBE_PRIVACY = ['private', 'unlisted', 'public'] as const
export type YoutubePrivacy = (typeof YOUTUBE_PRIVACY)[number]
export const DEFAULT_YOUTUBE_PRIVACY: YoutubePrivacy = 'public'

export function isYoutubePrivacy(value: unknown): value is YoutubePrivacy {
  return isOneOf(YOUTUBE_PRIVACY, value)
}
