import type { Piece } from '../choose-piece.ts'

/** What goes with a Post on the platforms. */
export type PostCopy = Piece & {
  readonly caption: string
  /** Two or three warm sentences, for Facebook and YouTube. */
  readonly story: string
  /** One short line, for TikTok. */
  readonly tease: string
  /** Four or five, with spaces between them. */
  readonly tags: string
}

export function postWords({ title, caption, story, tease, tags }: PostCopy) {
  const hashtags = tags.split(' ')
  const keep = /[\u05D0-\u05EA]/.test(title)
    ? 'שמרו לפעם הבאה, או שלחו למי שצריך.'
    : 'Save this, or send it to someone who needs it.'
  return {
    title,
    caption,
    hashtags,
    captions: {
      instagram: { caption: `${caption} ${keep}`, hashtags },
      facebook: { caption: story, hashtags: hashtags.slice(0, 3) },
      tiktok: { caption: tease, hashtags: hashtags.slice(0, 4) },
      x: { caption, hashtags: hashtags.slice(0, 1) },
    },
  }
}
