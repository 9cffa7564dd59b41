import { expect, test } from 'vitest'
import { LYRIC_INK } from '../../footage/lyric/lyric-type.ts'
import { LOOK_STEP_SECONDS } from '../../timings/shots/shot-starts.ts'
import type { LyricProps } from './lyric-props.ts'
import { lyricShades } from './lyric-shades.ts'

const FPS = 10
const SIDE = 16
const [NIGHT, PLATE] = [20, 250].map(light => new Array<number>(3 * SIDE ** 2).fill(light))
const still = { zoom: [1, 1], x: 50, y: 50 } as const

function line(from: number, to: number, y = 1267): LyricProps['lines'][number] {
  const words = ['Good', 'bread'].map(text => ({ text, at: from, emphasis: false }))
  return { n: 1, motion: 'fade', dir: 'ltr', from, to, y, width: 842, size: 112, lineHeight: 1.1, words }
}

function propsOf(...lines: LyricProps['lines']): LyricProps {
  return {
    width: 1080,
    height: 1920,
    fps: FPS,
    frames: 40,
    footage: 'footage.mp4',
    footageFrames: 400,
    footageFrom: 100,
    accent: '#ffd166',
    lines,
    font: { family: 'Archivo Narrow', weight: 700, width: 1 },
    ink: LYRIC_INK,
    look: 'shadow',
    capitals: false,
  }
}

/** The footage is dark for two seconds, then white. */
const looks = Array.from({ length: 8 }, (_, step) => (step * LOOK_STEP_SECONDS < 2 ? NIGHT : PLATE) ?? [])

test('a night sky is left as it is, and a white plate is shaded from its first frame on', () => {
  const [night, plate] = lyricShades(propsOf(line(0, 40)), { from: 100, looks, cuts: [120] })
  expect(night).toEqual({ from: 0, y: 1267, opacity: 0 })
  expect(plate?.from).toBe(20)
  expect(plate?.opacity).toBeGreaterThan(0.3)
})

test('without a cut the light stays as it is, and where no words stand nothing is shaded', () => {
  const seen = { from: 100, looks, cuts: [] }
  expect(lyricShades(propsOf(line(0, 40)), seen)).toHaveLength(1)
  expect(lyricShades(propsOf(line(0, 20)), seen)).toMatchObject([{ opacity: 0 }])
})

test('middling footage gets a little shade, since it may hide bright spots, and a stressed word more', () => {
  const seen = { from: 100, looks: [new Array<number>(3 * SIDE ** 2).fill(150)], cuts: [] }
  const stressed = { ...line(0, 40), words: [{ text: 'bread', at: 0, emphasis: true }] }
  const [plain] = lyricShades(propsOf(line(0, 40)), seen)
  const [coloured] = lyricShades({ ...propsOf(stressed), accent: '#ff7a66' }, seen)
  expect(plain?.opacity).toBe(0.2)
  expect(coloured?.opacity).toBeGreaterThan(0.3)
})

test('dark letters ask for light where the picture is dark, and shots are looked at where they play', () => {
  const shots = [
    { from: 0, footageFrom: 125, framing: still },
    { from: 20, footageFrom: 100, framing: still },
  ]
  const opacities = (ink: string) =>
    lyricShades({ ...propsOf(line(0, 40)), ink, shots }, { from: 100, looks, cuts: [] }).map(
      ({ opacity }) => opacity > 0,
    )
  expect(opacities('#ffffff')).toEqual([true, false])
  expect(opacities('#111111')).toEqual([false, true])
})
