/*
 * Turns sample narrations into word cloud subtitles and shows each at a single second, with a box
 * round every word that stands then. The boxes are read back out of the finished subtitle text, so
 * they follow what was written there, and only the widths are measured anew.
 */
import { RULES_FILE } from '@vellora/records/compositions/fixtures/word-cloud-rules.ts'
import { type WordCloudInput, wordCloudAss } from '@vellora/records/compositions/word-cloud/word-cloud.ts'
import { trackingOf } from '@vellora/records/compositions/word-cloud/word-cloud-layout.ts'
import { parseWordCloudRules } from '@vellora/records/compositions/word-cloud/word-cloud-rules.ts'
import {
  WORD_CLOUD_FONTS,
  WORD_CLOUD_TRACKING,
  wordCloudFontName,
  wordCloudTextWidth,
} from '@vellora/records/compositions/word-cloud/word-cloud-widths.ts'
import type { LayoutPicture, PictureBox } from '../layout-picture.ts'

/**
 * Late enough for all words to be in: at 0.1 s each, the longest sample, 21 words, is over at 2.1
 * s, while its shot lasts until 60.
 */
const SHOWN_AT = 30

/**
 * Finds lines of layer 0 whose tags begin with a bottom-centre anchor and a fixed place, so `x` is
 * the middle of the word and `bottom` its lower edge. The pattern depends on the order in which
 * the tags are written: a change there can leave the pictures without boxes.
 */
const STEADY_WORD =
  /^Dialogue: 0,[\d:.]+,(?<end>[\d:.]+),.*?\{\\an2\\pos\((?<x>\d+),(?<bottom>\d+)\)\\fs(?<size>\d+)(?:.*?\\fn(?<font>[^\\}]+))?.*?\}(?<text>.*)$/gm
const TAGS = /\{[^}]*\}/g

export const pictures: readonly LayoutPicture[] = [
  picture('Short words', 'Once upon a time the forest was quiet'),
  picture('A right-hand shot', 'and nobody knew who lived there', { shots: [shot(-2), shot(0)] }),
  picture('Long words', 'Extraordinarily responsible archaeologists misunderstood counterrevolutionaries'),
  picture(
    'Many words',
    'so we all went out to see if the old moon was still up there over the hill by the sea',
  ),
  picture('A quote and its author', 'as she always said stay curious', {
    quote: 'stay curious',
    author: 'The Old Poet',
  }),
  picture('The key word', 'only one moon rose that night', { keyWord: 'moon' }),
  picture('Hebrew', 'היה היה פעם יער שקט מאוד ואיש לא ידע מי גר בו'),
  picture('Hebrew and English', 'הילדים ראו את Jerusalem בלילה'),
  picture('A Hebrew quote', 'סבתא תמיד אמרה הישארו סקרנים', {
    quote: 'הישארו סקרנים',
    author: 'המשוררת',
  }),
  picture('Other letters', 'Привет Ελλάδα nghiệp Łódź'),
  picture('Emoji', 'the sun 🌞 came out 🙂🎉'),
]

function shot(start: number) {
  // A negative start gives a shot that ends at 0 when it starts at -2, just where `shot(0)`
  // begins.
  return { start, end: start + (start < 0 ? 2 : 60) }
}

function picture(name: string, narration: string, more: Partial<WordCloudInput> = {}): LayoutPicture {
  const rules = parseWordCloudRules(RULES_FILE)
  if (!rules.ok) throw new Error(rules.problems.join('\n'))
  const words = narration
    .split(' ')
    .map((word, index) => ({ word, start: index / 10, end: index / 10 + 0.1 }))
  // `more` is spread last, so a sample can replace the defaults, as the right-hand shot does with
  // `shots`.
  const ass = wordCloudAss({
    words,
    shots: [shot(0)],
    rules: rules.value,
    width: wordCloudTextWidth,
    brightness: () => undefined,
    ...more,
  })
  const { width, height } = rules.value
  return { name, width, height, drawing: { ass, at: SHOWN_AT }, boxes: boxesOf(ass) }
}

function boxesOf(ass: string): readonly PictureBox[] {
  return [...ass.matchAll(STEADY_WORD)].flatMap(({ groups = {} }) => {
    // Lines that are over by the shown second get no box.
    if (seconds(groups.end) <= SHOWN_AT) return []
    const size = Number(groups.size)
    // A line that names no font, or one not in the list, is measured as `arial-black`.
    const font = WORD_CLOUD_FONTS.find(each => wordCloudFontName(each) === groups.font) ?? 'arial-black'
    const text = groups.text?.replace(TAGS, '') ?? ''
    const width = wordCloudTextWidth(font, text, size, trackingOf(text, { tracking: WORD_CLOUD_TRACKING }))
    // From the anchor to the top left corner: a word 200 wide at x 540 starts at 440.
    return { x: Number(groups.x) - width / 2, y: Number(groups.bottom) - size, width, height: size }
  })
}

/**
 * Folds hours, minutes and seconds from the left: 0:01:05.20 gives 65.2. A missing time counts as
 * 0.
 */
function seconds(time = ''): number {
  return time.split(':').reduce((sum, part) => sum * 60 + Number(part), 0)
}
