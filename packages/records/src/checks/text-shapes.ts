import { escapeRegExp } from '../core/escape-reg-exp.ts'
import { t, type WordValues } from '../core/words.ts'

/** Recognises a text that was filled in English; its values are the pattern's groups. */
export type TextShape = {
  readonly pattern: RegExp
  /** The English text, its places unfilled. */
  readonly sentence: string
  /** The names of the places, in the groups' order. */
  readonly places: readonly string[]
}

const PLACE = /\{(\w+)\}/g

/** A number, a number of seconds, a ratio (4:5) or a size (1080×1920). */
const VALUE = String.raw`(-?\d+(?:\.\d+)?(?:[:×]\d+| s)?)`
const SECONDS = String.raw`(-?\d+(?:\.\d+)? s)`
const SECONDS_VALUE = /^(-?\d+(?:\.\d+)?) s$/

const COUNT = String.raw`(\d+)`
const WORD = String.raw`(\S+)`
const ANYTHING = '(.*)'

/** Places that hold something other than a value. */
const PLACE_PATTERNS = new Map([
  ['seconds', SECONDS],
  ['count', COUNT],
  ['number', COUNT],
  ['first', COUNT],
  ['second', COUNT],
  ['name', WORD],
  ['time', WORD],
  ['word', ANYTHING],
  ['heardWord', ANYTHING],
  ['scriptWord', ANYTHING],
  ['words', ANYTHING],
  ['list', ANYTHING],
  ['creator', ANYTHING],
  ['reason', ANYTHING],
])

/** The shape of an English text with places. */
export function textShape(sentence: string, flags = ''): TextShape {
  const places = Array.from(sentence.matchAll(PLACE), ([, name = '']) => name)
  const between = sentence.split(PLACE).filter((_, index) => index % 2 === 0)
  const source = between.map((text, index) => {
    const before = places[index - 1]
    return (before === undefined ? '' : (PLACE_PATTERNS.get(before) ?? VALUE)) + escapeRegExp(text)
  })
  return { pattern: new RegExp(`^${source.join('')}$`, `s${flags}`), sentence, places }
}

/** What fills the places of a text that has the shape; its seconds are said in the language in force. */
export function valuesIn({ pattern, places }: TextShape, text: string): WordValues | undefined {
  const found = pattern.exec(text)
  if (!found) return undefined
  return Object.fromEntries(places.map((name, index) => [name, secondsTranslated(found[index + 1] ?? '')]))
}

function secondsTranslated(value: string): string {
  const [, seconds] = SECONDS_VALUE.exec(value) ?? []
  return seconds === undefined ? value : t('{seconds} s', { seconds })
}
