import { roundHalfEven } from '../../core/rounding.ts'
import type { TimeStretch } from '../../timings/time-stretches.ts'
import { assClock } from '../ass-clock.ts'
import { type CloudSide, trackingOf } from './word-cloud-layout.ts'
import type { WordCloudRules } from './word-cloud-rules.ts'
import { type CloudWord, FONT_OF_STYLE } from './word-cloud-shots.ts'
import { wordCloudFontName } from './word-cloud-widths.ts'

/** A word where it is drawn, and what the picture behind it asks for. */
export type DrawnWord = CloudWord & {
  readonly size: number
  readonly x: number
  readonly bottom: number
  readonly ink: { readonly dark: boolean; readonly edge: string }
}

const FLICKER_FONTS = ['georgia-italic', 'courier-new-bold', 'dm-serif-display'] as const
const FLICKERS = 6
const FLICKER_FRAMES = 2

/** The style's dark edge would thicken dark letters into blots. */
const NO_EDGE = '\\bord0\\shad0'

const AUTHOR_SIZE = 54
const AUTHOR_DELAY = 0.35
/** Where the next words follow closely, the author comes sooner, so as to be read. */
const AUTHOR_STAYS = 1.2
const TOP_CORNER: Readonly<Record<CloudSide, string>> = { left: '\\an7', right: '\\an9' }

/** The lines that show a word: its flickers, if it has any, and the word as it stays. */
export function wordLines(
  word: DrawnWord,
  { start, end }: TimeStretch,
  shotIndex: number,
  rules: WordCloudRules,
): readonly string[] {
  const tags = tagsOf(word, rules)
  const text = withOpenPairs(textOf(word, rules), spacingOf(word, rules))
  const flickerSeconds = FLICKER_FRAMES / rules.fps
  const flickers = Array.from({ length: word.flickers ? FLICKERS : 0 }, (_, index) => {
    const font = FLICKER_FONTS[(index + shotIndex) % FLICKER_FONTS.length] ?? FLICKER_FONTS[0]
    const from = start + index * flickerSeconds
    const look = `${tags}\\fn${wordCloudFontName(font)}\\c${letterColour(word, rules)}`
    return eventLine(1, { start: from, end: from + flickerSeconds }, look, text)
  })
  const steady = start + flickers.length * flickerSeconds
  return [...flickers, eventLine(0, { start: steady, end }, `${tags}\\c${fillOf(word, rules)}`, text)]
}

/** The line with a quote's author, which follows its last word. `from` is when its page begins. */
export function authorLine(
  author: string,
  lastWord: DrawnWord,
  { start, end, from }: TimeStretch & { readonly from: number },
  top: number,
  side: CloudSide,
  rules: WordCloudRules,
): string {
  const appears = Math.max(from, Math.min(start + AUTHOR_DELAY, end - AUTHOR_STAYS))
  const x = side === 'left' ? rules.marginLeft : rules.width - rules.marginRight
  const edge = hasDarkLetters(lastWord) ? NO_EDGE : ''
  const look = `${TOP_CORNER[side]}\\pos(${x},${top})\\fs${AUTHOR_SIZE}${edge}\\c${fillOf(lastWord, rules)}`
  return eventLine(0, { start: appears, end }, look, `— ${author}`)
}

function tagsOf(word: DrawnWord, rules: WordCloudRules): string {
  const { size, x, bottom, ink, style, flickers } = word
  const isSerif = style === 'serif' || style === 'quote'
  return [
    `\\an2\\pos(${x},${bottom})\\fs${size}\\fsp${spacingOf(word, rules)}`,
    hasDarkLetters(word) ? NO_EDGE : ink.edge,
    style === 'gold' ? rules.goldEdge : '',
    isSerif ? `\\fn${wordCloudFontName(FONT_OF_STYLE[style])}` : '',
    flickers ? rules.goldEdge : '',
  ].join('')
}

function hasDarkLetters({ ink, style, flickers }: DrawnWord): boolean {
  return ink.dark && style !== 'gold' && !flickers
}

function spacingOf({ shown, size }: DrawnWord, rules: WordCloudRules): number {
  return roundHalfEven(trackingOf(shown, rules) * size)
}

/** Set close, "rn" reads as "m". The pad of a word's measure has room for the gap. */
function withOpenPairs(text: string, spacing: number): string {
  return spacing < 0 ? text.replace(/r(?=[nm])/g, `{\\fsp0}r{\\fsp${spacing}}`) : text
}

/** The text, with a quote's marks in their own colour. */
function textOf(word: DrawnWord, rules: WordCloudRules): string {
  const { open, close } = rules.quoteMarks
  if (word.style !== 'quote') return word.shown
  const mark = `{\\c${markColour(word, rules)}}`
  const letters = `{\\c${quoteColour(word, rules)}}`
  return word.shown
    .replaceAll(open, () => `${mark}${open}${letters}`)
    .replaceAll(close, () => `${mark}${close}${word.shown.endsWith(close) ? '' : letters}`)
}

function fillOf(word: DrawnWord, rules: WordCloudRules): string {
  if (word.flickers || word.style === 'gold') return markColour(word, rules)
  return word.style === 'quote' ? quoteColour(word, rules) : letterColour(word, rules)
}

function letterColour({ ink }: DrawnWord, { colours }: WordCloudRules): string {
  return ink.dark ? colours.ink : colours.white
}

function markColour({ ink }: DrawnWord, { colours }: WordCloudRules): string {
  return ink.dark ? colours.deepGold : colours.gold
}

function quoteColour({ ink }: DrawnWord, { colours }: WordCloudRules): string {
  return ink.dark ? colours.ink : colours.cream
}

function eventLine(layer: 0 | 1, { start, end }: TimeStretch, look: string, text: string): string {
  return `Dialogue: ${layer},${assClock(start)},${assClock(end)},Cloud,,0,0,0,,{${look}}${text}`
}
