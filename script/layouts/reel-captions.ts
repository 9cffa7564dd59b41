/*
 * Sets sample narrations as reel captions and outlines the box that each caption is given. The
 * sentences become timed words, the words become captions, and each caption gets a box whose lines
 * are drawn as SVG. Splitting and placing use the same RULES and the same width function, so both
 * reckon with equal widths.
 */
import { captionBox, sentenceCaptions } from '@vellora/records/compositions/reel/reel-captions.ts'
import { SCRIPT_FONT } from '@vellora/records/drawing/general/general-drawing-lines.ts'
import { lyricDirection } from '@vellora/records/text-style/reading-direction.ts'
import { narrationWords } from '@vellora/records/timings/narration-alignment.ts'
import { captionFontWidth } from '../../apps/desktop/src/steps/media-steps/caption-font-width.ts'
import { type LayoutPicture, svgText } from '../layout-picture.ts'

const FRAME = { width: 1080, height: 1920 }
const FACE = { family: 'Archivo Narrow', weight: 500 }
/**
 * The safe area is 840 wide and 1280 high. The tracking is also set as the SVG's letter spacing,
 * so the drawn letters stand as far apart as the rules say.
 */
const RULES = {
  height: FRAME.height,
  safe: { left: 120, right: 960, top: 220, bottom: 1500 },
  size: 44,
  line: 54,
  tracking: 0.4,
}

export const pictures: readonly LayoutPicture[] = [
  picture('Short and long sentences', [
    'Rain.',
    'Once upon a time, the forest was quiet.',
    'Nobody knew who lived behind the old wooden door, and nobody ever dared to knock on it after dark.',
  ]),
  picture('Long words', [
    'Extraordinarily responsible archaeologists misunderstood counterrevolutionaries everywhere.',
    'Incomprehensibilities-and-misunderstandings-all-over. Donaudampfschifffahrtselektrizitätenhaupt.',
  ]),
  picture('Hebrew', [
    'היה היה פעם יער שקט.',
    'איש לא ידע מי גר מאחורי דלת העץ הישנה, ואיש לא העז לדפוק עליה אחרי רדת החשכה.',
    'הילדים ראו את Jerusalem בלילה.',
  ]),
  picture('Emoji and marks', [
    'The well-known sun🌞 came out, and then... a party🎉🙂!',
    '“Run!” he said — and they ran…',
  ]),
]

/** The captions of a narration, one below the other. */
function picture(name: string, sentences: readonly string[]): LayoutPicture {
  // Each word lasts one unit of time and starts as the one before ends, so the number of words is
  // also the time at which the last one ends.
  const words = narrationWords(sentences.join(' ')).map((word, index) => ({
    word,
    start: index,
    end: index + 1,
  }))
  const captions = sentenceCaptions(words, words.length, RULES, captionFontWidth)
  // Spreads the captions evenly from 0.2 and stays below 0.8: three of them get 0.2, 0.4 and 0.6.
  const placed = captions.map(({ text }, index) =>
    captionBox(text, 0.2 + (index * 0.6) / captions.length, RULES, captionFontWidth),
  )
  // Lines are anchored at their middle, hence half the width. The baseline lies three quarters
  // down each line: 40.5 below the top for a line of 54. Direction is chosen line by line, as one
  // caption may mix Hebrew and Latin.
  const lines = placed.flatMap(({ lines, size, line, x, top, w }) =>
    lines.map(
      (text, index) =>
        `<text x="${x + w / 2}" y="${top + index * line + line * 0.75}" font-size="${size}" direction="${lyricDirection(text)}">${svgText(text)}</text>`,
    ),
  )
  const { left, right, top, bottom } = RULES.safe
  // Letters that the first family lacks fall to SCRIPT_FONT, so both are listed in `faces`.
  return {
    name,
    ...FRAME,
    drawing: {
      svg: `<rect x="${left}" y="${top}" width="${right - left}" height="${bottom - top}" fill="#ffffff10"/>
        <g fill="#fff" text-anchor="middle" font-family="${FACE.family}, ${SCRIPT_FONT.family}" font-weight="${FACE.weight}"
          letter-spacing="${RULES.tracking}">${lines.join('')}</g>`,
      faces: [FACE, SCRIPT_FONT],
    },
    boxes: placed.map(({ x, top: y, w, h }) => ({ x, y, width: w, height: h })),
  }
}
