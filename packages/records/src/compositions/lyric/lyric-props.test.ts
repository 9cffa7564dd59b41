import { expect, test } from 'vitest'
import type { LinePlan, PlannedLine } from '../../footage/lyric/lyric-plan.ts'
import { DEFAULT_TEXT_STYLE } from '../../text-style/text-style.ts'
import { drawnTextStyle } from '../drawn-text-style.ts'
import { buildLyricProps, lyricCoverSeconds } from './lyric-props.ts'

const render = {
  width: 1080,
  height: 1920,
  fps: 30,
  look: {
    size: 112,
    minSize: 64,
    lineHeight: 1.08,
    maxLines: 2,
    zones: { upper: 0.27, middle: 0.5, lower: 0.66 },
    safeX: 90,
  },
}

function line(text: string, start: number, end: number, more: Partial<PlannedLine> = {}): PlannedLine {
  const words = text.split(' ')
  const step = (end - start) / words.length
  return {
    n: 1,
    text,
    motion: 'rise',
    zone: 'lower',
    emphasis: [],
    start,
    end,
    words: words.map((word, index) => ({
      word,
      start: start + index * step,
      end: start + (index + 1) * step,
    })),
    ...more,
  }
}

function planOf(...lines: readonly PlannedLine[]): LinePlan {
  const clip = { from: 1, to: lines.length, start: 20, end: 31.1, seconds: 11.1 }
  return { title: 'a', caption: 'a', hashtags: [], accent: 'gold', ...clip, lines }
}

const propsOf = (plan: LinePlan, style = {}, more = {}) =>
  buildLyricProps(
    { render, plan, footageFrames: 1000, ...more },
    drawnTextStyle('lyric', { ...DEFAULT_TEXT_STYLE, ...style }),
  )
const timesOf = (...lines: readonly PlannedLine[]) =>
  propsOf(planOf(...lines)).lines.map(({ from, to }) => [from, to])

test.each([
  ['holds a little after its singing', [line('la la', 2, 2.6)], [[54, 90]]],
  [
    'gives way to the next one of its zone',
    [line('la la', 2, 2.6), line('la', 3, 4)],
    [
      [54, 84],
      [84, 132],
    ],
  ],
  [
    'stays until its last word was seen',
    [line('la la', 2, 3), line('la', 3, 4)],
    [
      [54, 89],
      [84, 132],
    ],
  ],
  [
    'stays beside a line of another zone',
    [line('la la', 2, 2.6), line('la', 2.7, 4, { zone: 'upper' })],
    [
      [54, 90],
      [75, 132],
    ],
  ],
  ['ends with the clip', [line('la', 10.9, 11.1)], [[321, 333]]],
])('a line %s', (_, lines, expected) => {
  expect(timesOf(...lines)).toEqual(expected)
})

test('a line is drawn with its stress, its direction and its place', () => {
  const props = propsOf(planOf(line('שיר של אהבה גדולה', 1, 2, { emphasis: ['אהבה'], motion: 'fade' })), {
    animations: ['slam'],
  })
  expect(props).toMatchObject({
    frames: 333,
    footageFrom: 600,
    accent: '#ffc83d',
    ink: '#ffffff',
    look: 'shadow',
  })
  expect(props).not.toHaveProperty('shots')
  expect(props.lines).toMatchObject([
    {
      motion: 'slam',
      dir: 'rtl',
      y: 1267,
      width: 842,
      firstRow: 2,
      words: [{}, {}, { emphasis: true }, { emphasis: false }],
    },
  ])
})

test('a text box takes all lines, one after another', () => {
  const box = { x: 0.5, y: 0.4, width: 0.6, height: 0.1 }
  const lines = [line('la la', 2, 2.6), line('la', 2.7, 4, { zone: 'upper' })]
  const props = propsOf(planOf(...lines), { box })
  expect(props.lines).toMatchObject([
    { x: 540, y: 768, to: 83 },
    { x: 540, y: 768 },
  ])
})

test('footage that is not in time with the song is cut on its beat, from its start when it is short', () => {
  const beats = Array.from({ length: 23 }, (_, beat) => beat / 2)
  const props = propsOf(planOf(), {}, { beats, footageFrames: 400 })
  expect(props.footageFrom).toBe(0)
  expect(props.shots?.map(({ from }) => from)).toEqual([0, 120, 180])
})

test('a performance that ends a moment before its song stays in time with it', () => {
  const start = (playsThrough: boolean) =>
    propsOf(planOf(), {}, { playsThrough, footageFrames: 920 }).footageFrom
  expect([start(true), start(false)]).toEqual([600, 0])
})

test.each([
  ['long enough is played as it is', 340, []],
  [
    'shorter than the Post is slowed in place of starting again',
    200,
    [{ from: 0, footageFrom: 0, rate: 0.5 }],
  ],
  ['shorter than half the Post starts again', 150, []],
])('one take that is %s', (_, takeFrames, shots) => {
  const props = propsOf(planOf(), {}, { takeFrames, footageFrames: 1000 })
  expect(props.footageFrom).toBe(0)
  expect(props.shots ?? []).toMatchObject(shots)
})

test('the cover shows the first line with all its words', () => {
  expect(lyricCoverSeconds(propsOf(planOf(line('la la', 2, 4))))).toBe(3.4)
  expect(lyricCoverSeconds(propsOf(planOf(line('la', 10.9, 11.1))))).toBe(11.067)
  expect(lyricCoverSeconds(propsOf(planOf()))).toBe(0)
})
