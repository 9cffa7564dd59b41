import { expect, test } from 'vitest'
import { type LookTile, lookFrames, shotMoments } from './look-frames.ts'

const sheets = { shotsPerSheet: 4 }
const times = (tiles: readonly LookTile[] | undefined) =>
  tiles?.map(({ shot, part, at }) => `${shot} ${part} ${at.toFixed(3)}`)

test('each shot is shown at its start, middle and end, and again around its cut', () => {
  const { sheets: shown, strip, cuts, closeUps } = lookFrames([15, 30], 30, 1.5, sheets)
  expect(times(shown[0])).toEqual([
    '1 start 0.150',
    '1 middle 0.250',
    '1 end 0.350',
    '2 start 0.650',
    '2 middle 1.000',
    '2 end 1.350',
  ])
  expect(times(cuts?.[0])).toEqual([
    '1 end 0.450',
    '2 start 0.500',
    '2 start 0.517',
    '2 end 0.500',
    '2 end 1.000',
    '2 end 1.450',
  ])
  expect(strip).toEqual([0.5])
  expect(closeUps).toBeUndefined()
})

test('no frame lies after the last of the video, whatever the plan says', () => {
  const { sheets: shown, cuts } = lookFrames([250, 250, 100], 25, 12, sheets)
  expect(Math.max(...[...shown.flat(), ...(cuts ?? []).flat()].map(({ at }) => at))).toBe(11.96)
  // One cut lies inside the video, and the ending is always shown.
  expect(cuts?.flat()).toHaveLength(6)
  expect(shotMoments([250, 250, 100], 25, 12)).toEqual([5, 11, 11.96])
})

test('nine shots fill three sheets, and their close-ups five', () => {
  const plan = lookFrames(new Array(9).fill(30), 30, 9, { ...sheets, closeUp: { width: 1080, height: 960 } })
  expect(plan.sheets.map(({ length }) => length)).toEqual([12, 12, 3])
  expect(plan.closeUps?.map(({ length }) => length)).toEqual([2, 2, 2, 2, 1])
})

test.each([
  [0.6, [0.5]],
  [2.4, [0.5, 1.5]],
  [Number.NaN, [0.5, 1.5, 2.5]],
])('a video of %d s has a strip of a frame a second', (seconds, strip) => {
  expect(lookFrames([90], 30, seconds, sheets).strip).toEqual(strip)
})
