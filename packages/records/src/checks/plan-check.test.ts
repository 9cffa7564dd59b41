/*
 * Checks the plan of a video before it is made: the length of its shots, the pictures they name
 * and the cuts between them. The plans are given as bare lists of frames and small layouts, so no
 * picture is opened and the plates folder is a function that knows one name. Findings are
 * flattened to the problem with its place in brackets, which lets one string hold both to account.
 */
import { expect, test } from 'vitest'
import type { LayoutShot } from '../compositions/reel/reel-layout.ts'
import { spokenIn } from '../core/words.ts'
import type { Finding } from './checks.ts'
import { checkCameraMoves, checkPlan, checkSources } from './plan-check.ts'
import { checkSentenceWords } from './words/check-words.ts'

/**
 * At 30 frames a second, a shot of 30 frames lasts 1 s, so the frame counts below can be read as
 * seconds.
 */
const rules = { fps: 30, holdMin: 0.5, holdMax: 1, minShot: 1, minAverageShot: 1.5 }
const told = (findings: readonly Finding[]) =>
  findings.map(({ problem, where }) => `${problem}${where ? ` (${where})` : ''}`)

// Shots of 30 and 60 frames last 3 s, so a last word at 2 leaves a hold of 1 s, just the most
// allowed. Shots of 29 and 30 frames average 0.983 s, which is shown as 1 s beside the least of
// 1.5.
test.each<[string, readonly number[], number, readonly string[]]>([
  ['ends just in time', [30, 60], 2, []],
  [
    'goes on a little too long',
    [30, 60],
    1.999,
    ['The picture ends 1.001 s after the last word; it should end 0.5 to 1 s after it.'],
  ],
  [
    'ends before the voice',
    [30, 60],
    3.2,
    ['The picture ends 0.2 s before the last word is said; it should go on 0.5 to 1 s after it.'],
  ],
  [
    'has shots that are too short',
    [29, 30],
    1,
    [
      '1 shot is shorter than 1 s. (shot 1 (0.97 s))',
      'The shots average 1 s; the average must be at least 1.5 s.',
    ],
  ],
])('a plan that %s is told from a sound one', (_, shotFrames, lastWordEnd, expected) => {
  const findings = checkPlan({ shotFrames, lastWordEnd }, rules)
  expect(told(findings)).toEqual(expected)
  for (const { problem } of findings) {
    expect(spokenIn('he', () => checkSentenceWords(problem))).toBe(problem)
  }
})

const shot: LayoutShot = {
  frames: 30,
  plate: 'a.png',
  camera: 'locked',
  figures: [],
  life: [],
  captionY: 0.3,
  fitted: false,
  paintedIn: false,
  coverBoxes: [],
}

test('every missing plate is reported once, with the first shot that names it', () => {
  const shots = [
    shot,
    { ...shot, plate: null },
    { ...shot, plate: 'b.png', depth: 'b-depth.png' },
    { ...shot, plate: 'b.png' },
  ]
  // Shot 2 has no plate and names nothing. Shots 3 and 4 share b.png, so it is told once, under
  // shot 3.
  expect(told(checkSources({ shots }, name => name === 'a.png'))).toEqual([
    "Shot 3's plate b.png is not in the plates folder.",
    "Shot 3's depth map b-depth.png is not in the plates folder.",
  ])
})

test('a painting that moved may not be cut to itself', () => {
  const jump =
    'The camera jumps back at a cut: two shots in a row use the same painting after a camera move, so the move snaps back to where it began.'
  // The name has an underscore here and a blank in the finding.
  const moved = { ...shot, camera: 'drift_left' }
  expect(told(checkCameraMoves({ shots: [moved, shot] }))).toEqual([`${jump} (shots 1 and 2 (drift left))`])
  // A painted-in shot is moved although its camera is locked.
  expect(checkCameraMoves({ shots: [{ ...shot, paintedIn: true }, shot] })).toHaveLength(1)
  // Three cuts that are no jump: the same painting after a locked shot, a change from a painting
  // to none, and two shots in a row without any painting.
  expect(
    checkCameraMoves({ shots: [shot, shot, { ...moved, plate: null }, { ...shot, plate: null }] }),
  ).toEqual([])
})
