import { oneOf } from '../core/shape.ts'

export const YOUTUBE_PRIVACY = ['private', 'unlisted', 'public'] as const
export type YoutubePrivacy = (typeof YOUTUBE_PRIVACY)[number]
export const isYoutubePrivacy = oneOf(YOUTUBE_PRIVACY)
export const DEFAULT_YOUTUBE_PRIVACY: YoutubePrivacy = 'public'

export const YOUTUBE_PRIVACY_NAMES: Readonly<Record<YoutubePrivacy, string>> = {
  private: 'Private',
  unlisted: 'Unlisted',
  public: 'Public',
}
