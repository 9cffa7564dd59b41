import { expect, test } from 'vitest'
import { DEFAULT_TEXT_STYLE, type TextStyle } from '../../text-style/text-style.ts'
import { pulseBeats } from '../../timings/beat-grid.ts'
import { drawnTextStyle } from '../drawn-text-style.ts'
import { kineticLines } from './kinetic-lines.ts'
import { buildKineticProps, kineticCoverSeconds } from './kinetic-props.ts'
import type { KineticMove } from './kinetic-sheet.ts'
import type { KineticRender } from './kinetic-steps.ts'

const render: KineticRender = {
  inputs: { sheet: 'beats/sheet.json', beats: 'music/beats.json', music: 'music/music.wav' },
  width: 1080,
  height: 1920,
  fps: 30,
  safe: { left: 140, right: 880, top: 340, bottom: 1380 },
  type: { max: 320, min: 72 },
  minWordSeconds: 0.75,
  endSeconds: 1.2,
  loudness: -14,
  maxTruePeak: -1,
  palettes: {
    ember: {
      base: { background: '#111014', ink: '#f5f1ea', shade: '#ff4d2e' },
      alt: { background: '#ff4d2e', ink: '#111014', shade: '#7a1a08' },
    },
  },
}
const pulse = { bpm: 112, beats: pulseBeats(112, 60) }
const WORDS = ["It's", 'never', 'too late.', 'W'.repeat(12), 'to', 'begin']

function built(
  moves: readonly KineticMove[] = [],
  {
    hold = 1,
    beats = pulse.beats,
    ...style
  }: Partial<TextStyle> & { hold?: 1 | 2; beats?: readonly number[] } = {},
) {
  const sheet = {
    line: '',
    palette: 'ember',
    beats: WORDS.map((words, index) => ({
      words,
      move: moves[index] ?? 'slam',
      hold: index === WORDS.length - 1 ? 2 : hold,
    })),
  }
  return buildKineticProps(
    render,
    sheet,
    { bpm: 112, beats },
    drawnTextStyle('kinetic', { ...DEFAULT_TEXT_STYLE, ...style }),
  )
}

function propsOf(...asked: Parameters<typeof built>) {
  const props = built(...asked)
  if (!props.ok) throw new Error(props.problems.join(' '))
  return props.value
}

test('the words land on the beats of the music, and the shots fill the Reel', () => {
  const { shots, frames } = propsOf()
  expect(shots.map(({ from }) => from)).toEqual([0, 48, 80, 113, 145, 177])
  expect(shots.map(shot => shot.frames)).toEqual([48, 32, 33, 32, 32, 100])
  expect(shots.map(({ landsAt }) => landsAt)).toEqual([16, 0, 0, 0, 0, 0])
  expect(frames).toBe(277)
})

test('a number keeps its unit', () => {
  const type = { ...render.type, scale: 1, fontWidth: 1, extraWidth: 0 }
  expect(kineticLines('proof at 25 °C.', render.safe, type).lines).toEqual(['PROOF', 'AT', '25 °C.'])
  expect(kineticLines('רק 3 ק"ג', render.safe, type).lines).toEqual(['רק', '3 ק"ג'])
  expect(kineticLines('ב-2024 ארה"ב ניצחה', render.safe, type).lines).toEqual(['ב-2024', 'ארה"ב', 'ניצחה'])
  expect(kineticLines('רק 2000 ש"ח', render.safe, type).lines).toEqual(['רק', '2000 ש"ח'])
  expect(kineticLines('ב-5 אחה"צ', render.safe, type).lines).toEqual(['ב-5 אחה"צ'])
  expect(kineticLines('within 5 minutes', render.safe, type).lines).toEqual(['WITHIN', '5', 'MINUTES'])
})

test('the letters are as large as fits, on the lines that let them be largest', () => {
  const sizes = (style: Partial<TextStyle>) => propsOf([], style).shots.map(({ size }) => size)
  expect(propsOf().shots[2]).toMatchObject({ lines: ['TOO', 'LATE.'], size: 287 })
  expect(sizes({}).slice(0, 4)).toEqual([320, 229, 287, 72])
  expect(sizes({ size: 'big' })[0]).toBe(371)
  expect(sizes({ size: 'small' })[0]).toBe(269)
  expect(sizes({ look: 'box' })[1]).toBe(199)
})

test('a flip swaps the sides, unless the Pipeline does without it', () => {
  const moves = ['slam', 'whip', 'flip', 'slam', 'slam', 'flip'] as const
  expect(propsOf(moves).shots.map(({ side }) => side)).toEqual(['base', 'base', 'alt', 'alt', 'alt', 'base'])
  const without = propsOf(moves, { animations: ['slam', 'whip'] }).shots
  expect(without.map(({ move }) => move)).toEqual(['slam', 'whip', 'slam', 'slam', 'slam', 'whip'])
  expect(new Set(without.map(({ side }) => side))).toEqual(new Set(['base']))
})

test("the Member's colour is used on the side on which it can be read", () => {
  const { palette } = propsOf([], { colour: '#cccccc' })
  expect([palette.base.ink, palette.alt.ink]).toEqual(['#cccccc', '#111014'])
})

test.each([
  [[0, 0.2], 1, 'The music has no beat after its first quarter second.'],
  [
    pulse.beats.slice(0, 20),
    2,
    "The music's beats end at 10.2 s, before the 6 beats of the sheet have landed.",
  ],
] as const)('music that is too short is told', (beats, hold, problem) => {
  expect(built([], { beats, hold })).toEqual({ ok: false, problems: [problem] })
})

test('the cover shows the longest words shortly after they have landed', () => {
  const { shots, fps } = propsOf()
  expect(kineticCoverSeconds({ shots, fps })).toBe((113 + 12) / 30)
  const short = shots.map(shot => ({ ...shot, lines: ['SAME'], frames: 10 }))
  expect(kineticCoverSeconds({ shots: short, fps })).toBe(9 / 30)
})
