/** What emoji are drawn in: the words' own fonts have none, and neither have many computers. */
export const EMOJI_FONT = { family: 'Noto Color Emoji', file: 'noto-color-emoji.woff2' } as const

/** The same in one colour, for libass, which draws no coloured letters. */
export const PLAIN_EMOJI_FONT = { family: 'Noto Emoji', file: 'NotoEmoji-Bold.ttf' } as const

/** How wide an emoji is, in em. */
export const EMOJI_EM = 1.25

export function hasEmoji(text: string): boolean {
  return /\p{RGI_Emoji}/v.test(text)
}
