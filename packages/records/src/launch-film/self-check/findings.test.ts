/*
 * Runs the self-check's finders on small made-up measurements and compares the problems they
 * report. Helpers build the traces and frame lists, mostly at 30 fps, so a frame number turns into
 * seconds by dividing by 30. Many cases come in pairs on either side of a limit, so a changed
 * limit or an off-by-one in a finder shows up here.
 */
import { expect, test } from 'vitest'
import type { DrawingBox } from '../../drawing/drawing-marks.ts'
import { cameraFindings } from './camera-findings.ts'
import { handOffFindings } from './hand-off-findings.ts'
import { logoFindings, pillFindings } from './mark-findings.ts'
import { blankFindings, pageFindings, wordsFindings } from './page-findings.ts'
import { type RestGroup, restFindings } from './rest-findings.ts'
import type { FilmRole, FilmTrace, PageFacts, SelfCheckFinding } from './self-check.ts'
import { typedFindings } from './typed-findings.ts'

/**
 * At 30 fps the second shot starts on frame 30.
 */
const SHOTS = [
  { id: 'one', start: 0 },
  { id: 'two', start: 1 },
]
const frames = <Value>(count: number, at: (frame: number) => Value) =>
  Array.from({ length: count }, (_, frame) => at(frame))
/**
 * The number and order of the findings must match exactly, but each text needs just to contain its
 * expected words.
 */
const says = (found: readonly SelfCheckFinding[], expected: readonly string[]) =>
  expect(found.map(({ problem }) => problem)).toEqual(expected.map(words => expect.stringContaining(words)))

/** One element for each stretch of frames, at its own left edge. */
function traceOf(role: FilmRole, ...stretches: (readonly number[])[]): FilmTrace {
  // The elements share one hand-off name, one box size and full opacity, so copies can differ only
  // in their left edge and in when they are shown. A stretch's end frame is not included.
  return {
    elements: stretches.map((_, place) => ({ role, handOff: 'title', label: `div#${place}` })),
    frames: frames(300, frame =>
      stretches.flatMap(([from = 0, end = 0, left = 0], element) =>
        frame >= from && frame < end ? [{ element, opacity: 1, box: [left, 0, 9, 9] as const }] : [],
      ),
    ),
  }
}

// The first copy is last seen on frame 29. A second one from frame 32 leaves 2 empty frames and
// still counts as a swap; from frame 33 it leaves 3 and the two are not compared. The overlapping
// copies test the distance: 1 px passes and 1.1 px does not.
test.each([
  [[25, 60, 1], []],
  [[25, 60, 1.1], ['in the shot "one" is 1.1 px off at 0.83 s: div#0 and div#1 are on screen together']],
  [[32, 60, 4], ['between the shots "one" and "two" is 4 px off']],
  [[33, 60, 4], []],
])('a hand-off to a copy at %j', (copy, expected) => {
  says(handOffFindings(traceOf('text', [0, 30], copy), SHOTS, 30), expected)
})

// At 30 fps two seconds are 60 frames, and one frame less is accepted: 59 pass, while 58 are
// reported as 1.93 s. For the logo, a gap of 30 frames separates two appearances and 29 is a
// flicker. The stretch [0, 0] is a logo that is marked but not shown.
test('pills hold two seconds, and the logo comes twice without a flicker', () => {
  says(pillFindings(traceOf('pill', [0, 59], [100, 158]), SHOTS, 30), [
    'pill div#1 is readable for only 1.93 s',
  ])
  says(logoFindings(traceOf('logo', [0, 30], [60, 90]), SHOTS, 30), [])
  says(logoFindings(traceOf('logo', [0, 30], [59, 90]), SHOTS, 30), ['flickers'])
  says(logoFindings(traceOf('logo', [0, 0]), SHOTS, 30), ['0 separate stretches (never)'])
})

test.each([
  [{}, []],
  [{ found: false }, ['is never on the screen']],
  [{ letters: frames(50, frame => (frame < 5 ? 0 : 3)) }, ['all of its 3 letters']],
  [{ letters: frames(50, frame => Math.min(3, Math.max(0, frame - 4) / 2)) }, ['comes 3 frames late']],
  [{ caret: frames(50, frame => frame === 4) }, ['still being typed']],
  [{ opacity: frames(50, frame => (frame <= 7 + 26 ? 1 : 0)) }, ['readable for only 0.87 s']],
  [{ heading: false }, ['only 0.67 s after its screen is on']],
])('a typed line measured, case %#', (measured, expected) => {
  // The probe's frame 0 is film frame 27. Its first letter shows at index 3, which is film frame
  // 30 and so the planned start of 1 s, and the third at index 7. The late case reaches three
  // letters at index 10, hence 3 frames late.
  const probe = {
    found: true,
    heading: true,
    from: 27,
    letters: frames(50, frame => Math.min(3, Math.floor((frame - 1) / 2))),
    opacity: frames(50, () => 1),
    caret: [],
    ...measured,
  }
  // The screen comes on at frame 10, or 0.33 s, which is 0.67 s before the typing starts. That is
  // reported only in the case that is not a heading.
  const camera = frames(40, frame =>
    frame < 10
      ? null
      : { picture: 'a.png', box: [0, 0, 1920, 1080] as const, natural: [1920, 1080] as const },
  )
  says(typedFindings({ text: 'Rye', start: 1, framesPerLetter: 2 }, probe, 30, SHOTS, camera), expected)
})

// At 120 BPM and 30 fps, 60 frames are 4 beats, so one more frame makes the zoom too slow. The
// wider picture has pixels to spare at these zooms, which keeps the blur check out of the other
// cases.
test.each([
  ['a zoom of four beats', 3840, (frame: number) => 1 + Math.min(frame, 60) / 100, []],
  ['a slower one', 3840, (frame: number) => 1 + Math.min(frame, 61) / 100, ['zooms from 1.00 to 1.61']],
  ['a stop past the pixels', 1920, () => 1.5, ['blurred and its edges are cut']],
  ['a stop that cuts the edges', 3840, () => 1.1, ['about 87 px of the screen is cut off']],
])('the camera: %s', (_, width, zoomAt, expected) => {
  const camera = frames(90, frame => ({
    picture: 'a.png',
    box: [0, 0, 1920 * zoomAt(frame), 1080 * zoomAt(frame)] as const,
    natural: [width, (width * 9) / 16] as const,
  }))
  says(cameraFindings(camera, SHOTS, 30, 120), expected)
})

test('words at rest keep off the edge and off each other, and each fault is reported once', () => {
  const group = (role: RestGroup['role'], label: string, box: DrawingBox, clipped = 0) => ({
    role,
    label,
    box,
    clipped,
    opacity: 1,
  })
  // The pill starts at x 800 and y 120, inside the heading that reaches to 900 and 150. The text
  // ends at 1900 + 60 = 1960, which is 40 px past a 1920 px frame.
  const groups = [
    group('typed', 'h1', [400, 50, 500, 100]),
    group('pill', 'p', [800, 120, 300, 60]),
    group('text', 't', [1900, 500, 60, 20], 3),
  ]
  const moment = {
    seconds: 2,
    groups,
    others: [{ kind: 'media', label: 'img', opacity: 1, box: [380, 40, 50, 50] } as const],
  }
  // The same moment is given again a second later and adds nothing to the list.
  says(restFindings([moment, { ...moment, seconds: 3 }], SHOTS), [
    "heading h1 is only 50 px from the frame's edge",
    'overlapped by a picture img',
    'The heading h1 and the pill p overlap',
    'text t is off the frame by 40 px',
    'cut off by 3 px',
  ])
})

test('the page as a whole: its words, its files, its length and its empty frames', () => {
  const facts: PageFacts = {
    timeline: true,
    timelineSeconds: 64,
    rootSeconds: 64.02,
    texts: ['Lorem...', 'Wait…', 'Fine'],
    cutWithEllipsis: [],
    errors: ['boom'],
    missing: ['x.png'],
    network: [],
  }
  says(wordsFindings(facts), ['stand-in word', 'has an ellipsis'])
  says(pageFindings(facts, 64.5), ['boom', 'x.png'])
  says(pageFindings({ ...facts, rootSeconds: null }, 66), [
    'boom',
    'x.png',
    'would not end together',
    'no data-duration',
  ])
  // Without a timeline the missing file gets no finding of its own.
  says(pageFindings({ ...facts, timeline: false }), ['boom', 'never registered'])
  const level = (seconds: number, min: number, max: number) => ({ seconds, min, max, average: min })
  // A black frame at 0.2 s is accepted, while one at 1 s is reported although its brightest value
  // is 40.
  says(blankFindings([level(0.2, 0, 0), level(1, 0, 40), level(2, 250, 254), level(3, 0, 255)], SHOTS), [
    '1.00 s is black',
    'one flat colour',
  ])
})
