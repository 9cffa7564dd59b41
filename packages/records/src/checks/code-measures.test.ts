import { expect, test } from 'vitest'
import { heldStretches, printedFrames, readPictureMeasure, readSoundMeasure } from './code-measures.ts'
import { judgeCuts, judgePicture, judgeSound, measuresReport } from './step-measures.ts'

/** FFmpeg's output for frames at these times, each with its notes. */
function printed(...frames: readonly (readonly [time: number | string, ...notes: string[]])[]): string {
  return frames
    .flatMap(([time, ...notes], place) => [
      `frame:${place}    pts:${place}      pts_time:${time}`,
      ...notes.map(note => `lavfi.${note}`),
    ])
    .join('\r\n')
}

const sound = (silences: [number, number][], loud: [number, number][] = [], seconds = 20) => ({
  seconds,
  silences: silences.map(([start, end]) => ({ start, end })),
  loud: loud.map(([start, end]) => ({ start, end })),
})

test('notes belong to the frame before them', () => {
  const output = `lavfi.blur=1\n${printed(['2.08e-05', 'blur=3', 'blur=4=5', 'none='], ['-0.5'])}\nframe: odd`
  expect(printedFrames(output)).toEqual([
    { time: 0.0000208, keys: new Map([['lavfi.blur', '4=5']]) },
    { time: -0.5, keys: new Map() },
  ])
})

test('a silence that is left open lasts until the end, and an end without a start is none', () => {
  const output = printed(
    [0, 'silence_end=0.5'],
    [2, 'silence_start=-0.01'],
    [4, 'silence_end=4'],
    [9, 'silence_start=8'],
  )
  expect(readSoundMeasure(output, 20)).toEqual(
    sound([
      [0, 4],
      [8, 20],
    ]),
  )
  expect(readSoundMeasure(output, Number.NaN).seconds).toBe(9)
})

test('frames at full scale are held until the next frame', () => {
  const peak = (level: string) => `astats.Overall.Peak_level=${level}`
  const output = printed([0, peak('-0.1')], [0.05, peak('0')], [0.1, peak('-inf')], [0.2], [0.3, peak('0')])
  expect(readSoundMeasure(output, Number.NaN).loud).toEqual([
    { start: 0, end: 0.1 },
    { start: 0.3, end: 0.3 },
  ])
  expect(heldStretches([], () => true, 5)).toEqual([])
})

test.each<[string, 'voice' | 'music', ReturnType<typeof sound>, string[]]>([
  ['a late start', 'voice', sound([[0, 1.6]]), ['The voice goes silent for 1.6 s.']],
  ['a late start', 'music', sound([[0, 1.6]]), []],
  ['a pause of just the most', 'voice', sound([[3, 4.5]]), ['The voice goes silent for 1.5 s.']],
  ['a shorter pause', 'voice', sound([[3, 4.49]]), []],
  ['nothing at all', 'music', sound([[0, 20]]), ['The music is silent all through.']],
  [
    'bursts at full scale',
    'music',
    sound(
      [],
      [
        [1, 1.05],
        [2, 2.05],
      ],
    ),
    ['The music is clipped: it hits full scale for 0.1 s.'],
  ],
])('%s in a %s is told', (_, kind, measure, problems) => {
  expect(judgeSound(measure, kind).map(({ problem }) => problem)).toEqual(problems)
})

test('a black or still picture fails a video, a blurred one is only told', () => {
  const output = printed(
    [0, 'black_start=0', 'blur=12'],
    [0.5, 'black_end=0.5', 'blur=3', 'scd.time=0.5'],
    [4, 'freezedetect.freeze_start=1'],
  )
  const picture = readPictureMeasure(output, 4)
  expect(picture.cuts).toEqual([0.5])
  const findings = judgePicture(picture, { maxStill: 2 })
  expect(findings.map(({ measure, where }) => `${measure} ${where}`)).toEqual([
    'black 0–0.5 s',
    'frozen 1–4 s',
    'blur 0–0.5 s',
  ])
  expect(measuresReport(findings).passed).toBe(false)
  expect(measuresReport(findings.slice(2)).passed).toBe(true)
})

test.each<[number, number, string[]]>([
  [1.9, 0, ['The cut at 1.9 s comes 0.1 s before its bar at 2 s.']],
  [1.95, 0, []],
  [3, 0, ['The cut at 3 s comes 1 s after its bar at 2 s.']],
  [1.5, 1, ['The cut at 1.5 s comes 0.5 s after its bar at 1 s.']],
])('a cut at %d s of a video that begins at %d s of its track', (cut, start, problems) => {
  const beats = Array.from({ length: 20 }, (_, beat) => beat / 2)
  const told = judgeCuts([cut], { beats }, { on: 'bar', start, fps: 30 })
  expect(told.map(({ problem }) => problem)).toEqual(problems)
  expect(judgeCuts([cut], { beats: [] }, { on: 'beat', start, fps: 30 })).toEqual([])
})
