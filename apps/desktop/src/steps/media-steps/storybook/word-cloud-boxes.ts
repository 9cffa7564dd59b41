import type { ShownCaption } from '@vellora/records/checks/captions/shown-captions.ts'
import { MAIN_FONT } from '@vellora/records/compositions/word-cloud/word-cloud-shots.ts'
import { wordCloudTextWidth } from '@vellora/records/compositions/word-cloud/word-cloud-widths.ts'
import { roundHalfEven } from '@vellora/records/core/rounding.ts'

/** Layer 0 holds the steady words, layer 1 the flickers before a key word settles. */
const DIALOGUE = /^Dialogue: ([01]),([^,]*),([^,]*),(?:[^,]*,){6}(.*)$/
const PLACE = /\\an(\d)\\pos\((-?[\d.]+),(-?[\d.]+)\)/
const DEFAULT_SIZE = 60
/** Every word is measured in the widest font, with this much to spare. */
const WIDTH_MARGIN = 1.08

/** Where and when each word of a word cloud's subtitle file shows, in order of time. */
export function wordCloudBoxes(ass: string, tracking?: number): readonly ShownCaption[] {
  const firstFlickers = new Map<string, number>()
  const boxes: ShownCaption[] = []
  for (const line of ass.split(/\r?\n/)) {
    const [, layer, from = '', to = '', tagged = ''] = DIALOGUE.exec(line) ?? []
    const text = tagged.replace(/\{[^}]*\}/g, '').replaceAll('\\N', ' ')
    if (layer === '1' && !firstFlickers.has(text)) firstFlickers.set(text, secondsOf(from))
    const isAuthor = /^—|—$/.test(text)
    const box = layer === '0' && !isAuthor && boxOf(/^\{[^}]*\}/.exec(tagged)?.[0] ?? '', text, tracking)
    if (!box) continue
    const start = Math.min(secondsOf(from), firstFlickers.get(text) ?? Infinity)
    firstFlickers.delete(text)
    boxes.push({ text, start, end: secondsOf(to), ...box })
  }
  return boxes.sort((one, other) => one.start - other.start)
}

/** Alignments are laid out like a number pad: 1 is the bottom left, 9 the top right. */
function boxOf(tags: string, text: string, tracking: number | undefined) {
  const [, alignment, x, y] = PLACE.exec(tags)?.map(Number) ?? []
  if (alignment === undefined || x === undefined || y === undefined) return undefined
  const h = Number(/\\fs([\d.]+)/.exec(tags)?.[1] ?? DEFAULT_SIZE)
  const w = wordCloudTextWidth(MAIN_FONT, text, roundHalfEven(h), tracking) * WIDTH_MARGIN
  const [column, row] = [(alignment - 1) % 3, Math.floor((alignment - 1) / 3)]
  return { x: x - (w * column) / 2, y: y - (h * (2 - row)) / 2, w, h }
}

function secondsOf(clock: string): number {
  return clock.split(':').reduce((seconds, part) => seconds * 60 + Number(part), 0)
}
