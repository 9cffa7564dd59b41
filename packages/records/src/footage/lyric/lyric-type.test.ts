/*
 * Checks where a line breaks into two rows, which size its words are set in, and how wide Hebrew
 * is measured.
 */
import { expect, test } from 'vitest'
import { ARCHIVO_FIT, lyricFontSize, lyricRowBreak, lyricRowWidth } from './lyric-type.ts'

// `walk into the` would balance better, 13 characters against 14, but ending a row on `the` costs
// 10, so the break after `wild` wins with 9 against 11.
test.each([
  ['Hold me now', undefined],
  ['I hold you, and never let go', 3],
  ['one two six ten', 2],
  ['walk into the wild night now', 4],
])('%j keeps %s words on its first row', (line, firstRow) => {
  expect(lyricRowBreak(line.split(' '))).toBe(firstRow)
})

const sizes = { size: 112, minSize: 64, lineHeight: 1.08, maxLines: 2 }

// Sizes go down in steps of 4. The low box gets 80 because two rows take 2 × 80 × 1.08 = 172.8 of
// its 180 pixels, while 84 would take 181.44. The larger style is scaled last: 112 × 1.16 rounds
// to 130.
test.each([
  ['a short line', 'Hold me', {}, 112],
  ['a long word', 'Extraordinarily', {}, 100],
  ['wide emoji', 'Hold 🔥🔥🔥🔥🔥🔥', {}, 84],
  ['a line of three rows', 'Hold me now and never let me go away', {}, 76],
  ['a low box', 'Hold me now and never', { height: 180 }, 80],
  ['a row break', 'Hold me and never let me go', { firstRow: 5 }, 72],
  [
    'a line too long for two rows',
    'Hold me now and never let me go away from all of this again tonight',
    {},
    64,
  ],
  [
    'two rows that only fit as they are drawn',
    'Hold me now and never let me go away from all of this again',
    { firstRow: 8 },
    60,
  ],
  ['a larger style', 'Hold me', { scale: 1.16 }, 130],
  ['a size past all measure', 'Hold me', { size: 1e15 }, 388],
  ['sizes that are all past it', 'Hold me and never', { size: 1e15, minSize: 1e15, firstRow: 2 }, 1e15],
])(
  '%s is set in a fitting size',
  (_, line, { height, firstRow, scale = 1, ...more }: Record<string, number>, expected) => {
    // Cases without a height or a first row pass `undefined`, so the height has no limit.
    const fitted = lyricFontSize(
      line.split(' '),
      700,
      { ...sizes, ...more },
      { ...ARCHIVO_FIT, scale },
      height,
      firstRow,
    )
    expect(fitted).toBe(expected)
  },
)

test('Hebrew letters are wider, and their points take no room', () => {
  const latin = lyricRowWidth(['shalom'], 100)
  // The word has four letters besides its points, each 1.44 times as wide as a Latin one.
  expect(lyricRowWidth(['שָׁלוֹם'], 100)).toBeCloseTo((latin / 6) * 4 * 1.44)
})
