import { expect, test } from 'vitest'
import type { DrawingMoment, DrawingThing } from './drawing-marks.ts'
import { type DrawingFrame, drawingFindings, drawingMoments } from './drawing-self-check.ts'

const FRAME: DrawingFrame = {
  size: [1000, 1000],
  safe: { left: 100, top: 100, right: 900, bottom: 900 },
  fps: 30,
  parts: [
    { id: 'lines', kind: 'words', items: 10 },
    { id: 'photo', kind: 'pictures', items: 1 },
    { id: 'song', kind: 'sound', items: 0 },
  ],
}

function line(more: Partial<DrawingThing> = {}, left = 200): DrawingThing {
  const box = [left, 200, 100, 50] as const
  return {
    kind: 'text',
    box,
    ink: box,
    clipped: 0,
    label: 'span',
    part: 'lines',
    item: '0',
    words: false,
    opacity: 1,
    ...more,
  }
}
const photo = (opacity: number) => line({ kind: 'media', ink: null, label: 'img', part: 'photo', opacity })

test.each<[string, Partial<DrawingMoment>, readonly string[]]>([
  ['no Drawing', { drawing: false }, ['drawing']],
  [
    'things without a mark',
    { things: [line({ part: null }), line({ part: null, label: 'b', opacity: 0.04 })] },
    ['unmarked'],
  ],
  [
    'wrong marks',
    { things: [line({ part: 'x' }), line({ part: 'song' }), line({ item: '10' })] },
    ['mark', 'mark', 'mark'],
  ],
  [
    'letters in a picture',
    { things: [line({ part: 'photo' }), line({ part: 'photo', label: 'b', words: true })] },
    ['unmarked'],
  ],
  ['words 1.5 px out', { things: [line({}, 98.5)] }, []],
  ['words 2.5 px out and cut', { things: [line({ clipped: 2 }, 97.5)] }, ['safe', 'clipped']],
  ['words off the frame', { things: [line({}, -3)] }, ['edge']],
  [
    'ten lines off the frame',
    { things: Array.from({ length: 10 }, (_, item) => line({ item: `${item}` }, -3)) },
    Array(4).fill('edge'),
  ],
  ['a faint picture over words', { things: [line(), photo(0.2)], over: [[1, 0]] }, []],
  ['a picture over words', { things: [line(), photo(0.3)], over: [[1, 0]] }, ['over']],
  ['words over their own line', { things: [line(), line()], over: [[1, 0]] }, []],
  [
    'two lines over each other',
    {
      things: [line(), line({ item: '1' })],
      over: [
        [1, 0],
        [0, 1],
      ],
    },
    ['over'],
  ],
])('%s, at two moments', (_, moment, rules) => {
  const moments = [15, 45].map(frame => ({ frame, drawing: true, things: [], over: [], ...moment }))
  expect(drawingFindings(FRAME, moments).map(({ rule, seconds }) => [rule, seconds])).toEqual(
    rules.map(rule => [rule, 0.5]),
  )
})

test('a line is measured after its last word, and a long Post at forty frames', () => {
  const lines = (count: number) =>
    Array.from({ length: count }, (_, n) => {
      const from = 100 * n
      return {
        from,
        to: from + 70,
        text: 'Hi',
        dir: 'ltr' as const,
        words: [{ text: 'Hi', from: from + 50 }],
        emphasis: [],
      }
    })
  const momentsOf = (count: number) =>
    drawingMoments({
      ...FRAME,
      frames: 10_000,
      parts: [{ id: 'a', kind: 'words', from: 0, to: 1, box: FRAME.safe, items: lines(count) }],
    })
  expect(momentsOf(2)).toEqual([60, 160])
  const many = momentsOf(100)
  expect([many.length, many[0], many.at(-1)]).toEqual([40, 60, 9960])
})
