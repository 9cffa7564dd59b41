import { expect, test } from 'vitest'
import { RHYTHM_SHAPES, rhythmFindings } from './reading-hold.ts'
import type { ReadingMeasures } from './reading-measures.ts'

type Facts = {
  seconds?: number
  average?: number
  count?: number
  onBeat?: number
  slow?: number
  zooms?: number
}

function measures({
  seconds = 10,
  average = 1,
  count = 9,
  onBeat,
  slow = 0,
  zooms = 0,
}: Facts): ReadingMeasures {
  const segment = { from: 0, to: 1, direction: 'in' as const }
  return {
    seconds,
    cuts: {
      count,
      perSecond: count / seconds,
      shotSeconds: { average, shortest: average, longest: average },
    },
    beat: onBeat === undefined ? { found: false } : { found: true, bpm: 120, onBeatShare: onBeat },
    slowMotion: { share: slow, segments: [] },
    zooms: { count: zooms, segments: new Array(zooms).fill(segment) },
  }
}

test.each<[string, Facts, Facts, string[]]>([
  ['not slow enough', { average: 1.2 }, { average: 1.7 }, []],
  ['slower', { average: 1.2 }, { average: 1.9 }, ['must-fix pace']],
  ['faster', { average: 3 }, { average: 1.9 }, ['must-fix pace']],
  ['a hair apart', { average: 0.3 }, { average: 0.5 }, []],
  ['just enough on the beat', { onBeat: 0.9 }, { onBeat: 0.6 }, []],
  ['too few on the beat', { onBeat: 0.6 }, { onBeat: 0.29 }, ['must-fix beat']],
  ['one cut off the beat', { onBeat: 0.9 }, { onBeat: 0, count: 1 }, []],
  ['no beat', { onBeat: 0.6 }, {}, ['worth-knowing beat']],
  ['little longer', { seconds: 5 }, { seconds: 7.6 }, []],
  ['much shorter', { seconds: 20 }, { seconds: 10 }, ['worth-knowing length']],
  [
    'no effects',
    { slow: 0.2, zooms: 2 },
    { slow: 0.09 },
    ['worth-knowing slow_motion', 'worth-knowing zooms'],
  ],
])('a try that is %s than the liked video', (_, liked, tried, expected) => {
  const findings = rhythmFindings(measures(liked), measures(tried))
  expect(findings.map(({ kind, rule }) => `${kind} ${rule}`)).toEqual(expected)
})

test('a rhythm sentence is known again with its numbers', () => {
  const [finding] = rhythmFindings(measures({ onBeat: 0.6 }), measures({ onBeat: 0.295 }))
  const sentence = 'Fewer cuts land on the beat than in the video you like: 30% of them, against 60%.'
  expect(finding?.sentence).toBe(sentence)
  const shape = RHYTHM_SHAPES.find(({ pattern }) => pattern.test(sentence))
  expect(shape?.places).toEqual(['tried', 'reading'])
  expect(shape?.pattern.exec(sentence)?.slice(1)).toEqual(['30', '60'])
  const slower = rhythmFindings(measures({ average: 1.2 }), measures({ average: 2 }))[0]
  expect(slower).toMatchObject({
    sentence:
      'The cuts are slower than in the video you like: a new shot about every 2 s, against about 1.2 s.',
    fix: 'Plan it so that a new shot or line lands about every 1.2 s, as in the video the Member likes.',
  })
})
