import { expect, test } from 'vitest'
import { judgeWatchedPicture, watchPicture } from './watch.ts'
import { WATCH_FRAME } from './watch-frame.ts'

const FORMAT = { width: 1080, height: 1920 }

type Paint = (x: number, y: number) => number

/** Fine grain around one level: detail everywhere, and no straight edge. */
const grain =
  (level: number): Paint =>
  (x, y) =>
    level + ((x * 7 + y * 13) % 9)

const SHOTS: Readonly<Record<string, Paint>> = {
  a: grain(40),
  b: grain(90),
  c: grain(140),
  _: () => 255,
  L: (x, y) => (y >= 60 && y < 132 ? grain(140)(x, y) : 0),
  P: (x, y) => (x >= 20 && x < 88 ? grain(140)(x, y) : 0),
  T: (x, y) => (y >= 60 ? grain(140)(x, y) : 0),
}

/** Each letter is half a second of a shot. */
function judged(script: string, { standIns = false, size = FORMAT } = {}) {
  const { width, height } = WATCH_FRAME
  const frames = [...script].map((letter, index) => ({
    second: index / 2,
    grey: Uint8Array.from(
      { length: width * height },
      (_, at) => SHOTS[letter]?.(at % width, Math.floor(at / width)) ?? 0,
    ),
  }))
  return judgeWatchedPicture(watchPicture(frames, { size, seconds: script.length / 2 }), FORMAT, standIns)
}

test.each([
  ['no frames', '', []],
  ['three different shots', 'aabbcc', []],
  ['two plain seconds', 'a____b', [['plain', 'must-fix', 0.5]]],
  ['a second and a half of white at the end', 'aab___', []],
  ['a shot that comes back for a quarter of the reel', 'aabbccaa', [['repeat', 'must-fix', 3]]],
  ['a shot that comes back for a tenth', 'aaabbbccca', [['repeat', 'worth-knowing', 4.5]]],
  ['fades through white', 'a__b__c__', []],
  ['a bar on one side only', 'TTT', []],
])('%s', (_, script, expected) => {
  expect(judged(script).map(({ rule, kind, seconds }) => [rule, kind, seconds])).toEqual(expected)
})

test.each([
  ['LLL', 'from 31% to 69% of the way down, with bars or a blurred copy of it above and below.'],
  ['PPP', 'from 18% to 81% of the way across, with bars or a blurred copy of it at the sides.'],
  ['____a'.repeat(5), 'for 10 s: 0–2 s, 2.5–4.5 s, 5–7 s, 7.5–9.5 s and 1 more. Show the footage'],
])('%s is told where it shows', (script, words) => {
  const [found] = judged(script)
  expect(`${found?.problem} ${found?.fix}`).toContain(words)
})

test('free Stand-ins excuse plain and repeated pictures, but not a wrong size', () => {
  const found = judged('aaa____aaa', { standIns: true, size: { width: 720, height: 1280 } })
  expect(found.map(({ rule, kind }) => `${rule} ${kind}`)).toEqual([
    'frame must-fix',
    'plain worth-knowing',
    'repeat worth-knowing',
  ])
})
