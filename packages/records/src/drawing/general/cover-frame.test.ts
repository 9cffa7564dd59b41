import { expect, test } from 'vitest'
import type { MeasuredLine, MeasuredPart, MeasuredWords } from '../../blueprint/measured-blueprint.ts'
import { lyricDirection } from '../../text-style/reading-direction.ts'
import { coverFrame } from './cover-frame.ts'

const FRAMES = 240
const safe = { left: 76, right: 1004, top: 76, bottom: 1274 }
const photo: MeasuredPart = {
  id: 'photo',
  kind: 'pictures',
  from: 0,
  to: FRAMES,
  items: [{ from: 0, to: FRAMES, data: {} }],
}

type Line = readonly [text: string, from: number, to: number]

function wordsOf(lines: readonly Line[], isSaid = false): MeasuredWords {
  const items = lines.map(([text, from, to]): MeasuredLine => {
    const words = text.split(' ').map((text, place) => ({ text, ...(isSaid && { from: from + place * 10 }) }))
    return { from, to, text, dir: lyricDirection(text), words, emphasis: [] }
  })
  return { id: 'words', kind: 'words', from: 0, to: FRAMES, zone: 'middle', motion: 'rise', box: safe, items }
}

const said = (lines: readonly Line[]) => wordsOf(lines, true)

/** A video of 8 seconds, whose middle is frame 120. */
test.each<[string, readonly MeasuredPart[], from: number, to: number]>([
  ['without words, its middle', [photo], 120, 120],
  [
    'its page, when the last word has come',
    [
      wordsOf([
        ['9 days', 0, 90],
        ['Cafe Zimt opens 15 January at 10', 90, 240],
      ]),
    ],
    140,
    155,
  ],
  [
    'a page that is built up line by line, when it is all there',
    [
      wordsOf([
        ['Give good things', 0, 240],
        ['the time they need', 150, 240],
      ]),
    ],
    185,
    215,
  ],
  [
    'one of the tips under a title',
    [
      wordsOf([['Three tips', 0, 240]]),
      wordsOf([
        ['Sit tall', 0, 118],
        ['Breathe', 118, 240],
      ]),
    ],
    100,
    112,
  ],
  [
    'a photo between captions',
    [
      photo,
      said([
        ['Give good things the', 80, 130],
        ['time they need.', 130, 170],
        ['Sleep well.', 176, 240],
      ]),
    ],
    79,
    79,
  ],
  [
    'a whole caption where there is no photo',
    [
      said([
        ['Give good things the', 60, 122],
        ['time', 122, 240],
      ]),
    ],
    91,
    115,
  ],
])('the cover of a video is %s', (_, parts, from, to) => {
  const frame = coverFrame({ size: [1080, 1350], fps: 30, frames: FRAMES, safe, parts })
  expect(frame).toBeGreaterThanOrEqual(from)
  expect(frame).toBeLessThanOrEqual(to)
})
