import { expect, test } from 'vitest'
import {
  layoutSwipe,
  parseSwipePicturesRender,
  readSwipeAnswer,
  type Slide,
  swipePicturesCount,
} from './swipe-pictures.ts'

const ink = { background: '#14213d', text: '#f5efe6', accent: '#fca311' }
const render = {
  inputs: { carousel: 'carousel/carousel.json' },
  pictures: 5,
  width: 1080,
  height: 1350,
  safe: { x: 120, y: 190, width: 840, height: 970 },
  text: { maxSize: 100, minSize: 54, lineHeight: 1.18 },
  detail: { ratio: 0.42, minSize: 38, lines: 4 },
  number: { size: 90 },
  looks: { ink },
}
const reads = ['carousel/carousel.json']

const slide = (kind: Slide['kind'], text: string, detail = ''): Slide => ({ kind, text, detail })

test.each([
  [undefined, 6],
  [{ from: 1, to: 1 }, 3],
  [{ from: 2, to: 4 }, 4],
  [{ from: 3, to: 10 }, 6],
  [{ from: 8, to: 12 }, 8],
  [{ from: 15, to: 30 }, 15],
  [{ from: 25, to: 30 }, 20],
])('a Pipeline that asks for %j gets %i pictures', (range, count) => {
  expect(swipePicturesCount(range)).toBe(count)
})

test('the settings are read as they are written, or all that is wrong is reported', () => {
  const settings = { action: 'swipe_pictures', ...render }
  expect(parseSwipePicturesRender({ settings, reads })).toEqual({ ok: true, value: render })
  const wrong = { ...settings, inputs: {}, pictures: 2, detail: { ...render.detail, lines: 9 }, number: 90 }
  expect(parseSwipePicturesRender({ settings: wrong, reads })).toEqual({
    ok: false,
    problems: [
      'needs the carousel among its inputs, as the path of the file the AI step wrote.',
      'needs the number of pictures, a whole number from 3 to 20.',
      "needs detail type: a ratio of the text's size over 0 and up to 1, a minSize in pixels and the most lines it may take (1 to 8).",
      "needs number type: the size of a point's number in pixels.",
    ],
  })
})

test('everything that is wrong with a carousel is reported at once', () => {
  expect(readSwipeAnswer({ look: 'toString', points: [1, 2, 3, 4], ending: {} }, { ink }, 5)).toEqual({
    ok: false,
    problems: [
      'The carousel\'s look is "toString", which is not one of ink.',
      'The carousel has no hook, as an object with its words.',
      'The carousel has 4 points, and a carousel of 5 pictures has 3 (the hook and the ending are the other two).',
      "The carousel's ending has no words as text.",
    ],
  })
  const points = [{ text: 'One', detail: 1 }]
  expect(
    readSwipeAnswer({ look: 'ink', hook: { text: 'Go' }, points, ending: { text: 'Bye' } }, { ink }, 3),
  ).toEqual({ ok: false, problems: ["The carousel's point 1 has smaller words that are not text."] })
})

test('a point has its number above its words, and the smaller words in their colour', () => {
  const slides = [slide('hook', 'Go 🦊'), slide('point', 'Walk', 'Slowly 🦊 →'), slide('ending', 'Bye')]
  const laid = layoutSwipe({ look: 'ink', slides }, render)
  expect(laid).toMatchObject({
    ok: true,
    value: { leftOut: ['🦊', '→'], pictures: [{ says: 'Go' }, { says: '1 Walk Slowly' }, { says: 'Bye' }] },
  })
  const { lead, lines, author, authorTone } = (laid.ok && laid.value.pictures[1]?.layout) || {}
  expect(lead).toMatchObject([{ text: '1', size: 90 }])
  expect(lead?.[0]?.y).toBeLessThan(lines?.[0]?.y ?? 0)
  expect(author).toHaveLength(1)
  expect(authorTone).toBe('text')
})

test('a carousel tells of every picture that cannot be laid out', () => {
  const slides = [
    slide('hook', '好面包', 'Go 好'),
    slide('point', '🍞'),
    slide('point', 'W'.repeat(40)),
    slide('ending', 'Bye'),
  ]
  expect(layoutSwipe({ look: 'ink', slides }, render)).toEqual({
    ok: false,
    problems: [
      "Picture 1 (hook): Vellora's fonts cannot draw 好 面 包, so the words would come out wrong.",
      "Picture 1 (hook): Vellora's fonts cannot draw 好, so the words would come out wrong.",
      "Picture 2 (point 1) has no letters Vellora's font can draw, so there is nothing to set on the picture.",
      'Picture 3 (point 2): The words cannot be set on the picture even in the smallest type the Recipe allows (54): it is too long, or has a word too long to set across the safe box.',
    ],
  })
})
