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

/** How a caption on Instagram ends: one of them for each title. */
const SAVE_OR_SEND = {
  en: [
    'Save this, or send it to someone who needs it.',
    'Know somebody who would nod at this? Send it on.',
    'Save it for a slower day.',
    'Send this to the person you would share a loaf with.',
  ],
  he: ['שמרו לפעם הבאה, או שלחו למי שצריך.', 'מכירים מישהו שיחייך מזה? שלחו לו.', 'שמרו ליום רגוע יותר.'],
}

export function postWords({ title, caption, story, tease, tags }: PostCopy) {
  const hashtags = tags.split(' ')
  const endings = SAVE_OR_SEND[/[\u05D0-\u05EA]/.test(title) ? 'he' : 'en']
  const ending = endings[title.length % endings.length]
  return {
    title,
    caption,
    hashtags,
    captions: {
      instagram: { caption: `${caption} ${ending}`, hashtags },
      facebook: { caption: story, hashtags: hashtags.slice(0, 3) },
      tiktok: { caption: tease, hashtags: hashtags.slice(0, 4) },
      x: { caption, hashtags: hashtags.slice(0, 1) },
    },
  }
}
