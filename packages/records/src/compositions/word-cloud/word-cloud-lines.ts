import { hasHebrew } from '../../core/has-hebrew.ts'
import { roundHalfEven } from '../../core/rounding.ts'
import { HEBREW_SUBTITLES } from '../../text-style/hebrew-subtitles.ts'
import { lyricDirection } from '../../text-style/reading-direction.ts'
import type { TimeStretch } from '../../timings/time-stretches.ts'
import { assClock } from '../ass-clock.ts'
import { type CloudSide, type TextMeasure, trackingOf } from './word-cloud-layout.ts'
import type { WordCloudRules } from './word-cloud-rules.ts'
import { type CloudWord, FONT_OF_STYLE, MAIN_FONT } from './word-cloud-shots.ts'
import type { Ink, PlacedText } from './word-cloud-tone.ts'
import { type WordCloudFont, wordCloudFontName } from './word-cloud-widths.ts'

/** A word where it is drawn, and what the picture behind its page asks for. */
export type DrawnWord = CloudWord & PlacedText & { readonly ink: Ink }

const FLICKER_FONTS = ['georgia-italic', 'courier-new-bold', 'dm-serif-display'] as const
const FLICKERS = 6
const FLICKER_FRAMES = 2

/** What light letters lie on where the picture is bright or mixed: an edge alone would leave their outlines. */
const SHADE = '\\bord28\\blur28\\shad0\\3a&H98&'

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
    const look = `${tags}${fontTags(word.shown, font)}\\c${letterColour(word, rules)}`
    return eventLine(1, { start: from, end: from + flickerSeconds }, look, text)
  })
  const steady = start + flickers.length * flickerSeconds
  return [
    ...flickers,
    eventLine(0, { start: steady, end }, `${tags}\\c${fillOf(word, rules)}`, text),
    ...shadeLines(word, { start, end }, tags, word.shown, rules),
  ]
}

/** The lines with a quote's author, who follows its last word. `from` is when its page begins. */
export function authorLines(
  author: string,
  lastWord: DrawnWord,
  { start, end, from }: TimeStretch & { readonly from: number },
  top: number,
  side: CloudSide,
  rules: WordCloudRules,
): readonly string[] {
  const span = { start: Math.max(from, Math.min(start + AUTHOR_DELAY, end - AUTHOR_STAYS)), end }
  const edge = hasDarkLetters(lastWord) ? NO_EDGE : ''
  const font = hasHebrew(author) ? HEBREW_SUBTITLES.tags : ''
  const look = `${TOP_CORNER[side]}\\pos(${authorEdge(side, rules)},${top})\\fs${AUTHOR_SIZE}${font}${edge}`
  const text = signed(author)
  return [
    eventLine(0, span, `${look}\\c${fillOf(lastWord, rules)}`, text),
    ...shadeLines(lastWord, span, look, text, rules),
  ]
}

/** Where the author's line lies, as a word is placed. */
export function authorPlace(
  author: string,
  top: number,
  side: CloudSide,
  rules: WordCloudRules,
  measure: TextMeasure,
): PlacedText {
  const shown = signed(author)
  const half = measure(MAIN_FONT, shown, AUTHOR_SIZE, 0) / 2
  const x = authorEdge(side, rules) + (side === 'left' ? half : -half)
  return { shown, size: AUTHOR_SIZE, x, bottom: top + AUTHOR_SIZE }
}

function authorEdge(side: CloudSide, { width, marginLeft, marginRight }: WordCloudRules): number {
  return side === 'left' ? marginLeft : width - marginRight
}

/** A subtitle runs from the left, where a name in Hebrew ends. */
function signed(author: string): string {
  return lyricDirection(author) === 'rtl' ? `${author} —` : `— ${author}`
}

function shadeLines(
  { ink }: DrawnWord,
  span: TimeStretch,
  look: string,
  text: string,
  { colours }: WordCloudRules,
): readonly string[] {
  if (ink.edge === '') return []
  return [eventLine(-1, span, `${look}${SHADE}\\3c${colours.ink}\\c${colours.ink}`, text)]
}

function tagsOf(word: DrawnWord, rules: WordCloudRules): string {
  const { size, x, bottom, ink, style, flickers } = word
  const isSerif = style === 'serif' || style === 'quote'
  return [
    `\\an2\\pos(${x},${bottom})\\fs${size}\\fsp${spacingOf(word, rules)}`,
    hasDarkLetters(word) ? NO_EDGE : ink.edge,
    style === 'gold' ? rules.goldEdge : '',
    isSerif || hasHebrew(word.shown) ? fontTags(word.shown, FONT_OF_STYLE[style]) : '',
    flickers ? rules.goldEdge : '',
  ].join('')
}

function fontTags(text: string, font: WordCloudFont): string {
  return hasHebrew(text) ? HEBREW_SUBTITLES.tags : `\\fn${wordCloudFontName(font)}`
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

function eventLine(layer: -1 | 0 | 1, { start, end }: TimeStretch, look: string, text: string): string {
  return `Dialogue: ${layer},${assClock(start)},${assClock(end)},Cloud,,0,0,0,,{${look}}${text}`
}
