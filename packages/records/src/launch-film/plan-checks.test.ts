import { expect, test } from 'vitest'
import { featuresOffPage, pageStarts } from './brief-page.ts'
import { launchFilmPlanProblems } from './plan-checks.ts'

const TRACK = {
  track: 'a.mp3',
  heardBpm: 120,
  tempoFrom: 'the file',
  bpm: 120,
  bars: { min: 30, max: 40 },
  barSeconds: 2,
} as const
const SCENES = [
  { id: 'problem', start: 0 },
  { id: 'meet', bar: 4 },
  { id: 'swap', bar: 5, start: 8.25 },
  { id: 'orders', start: 16 },
  { id: 'end', start: 24 },
]
const plan = (sound: object = {}, more: object = {}) => ({
  bpm: 120.04,
  bars: 32,
  sound: { open: 0.25, scenes: SCENES, ...sound },
  ...more,
})
const line = (text: string, start: number, more?: object) => ({ text, start, ...more })

test.each([
  [plan({}, { results: [{ scene: 'orders', lands: 22 }] }), []],
  [plan({ open: 2 }, { bpm: 'fast' }), ['bpm "fast" is not a tempo', 'sound.open is not']],
  [plan({ open: 0, scenes: [] }, { bpm: 120, bars: 24 }), ['make a 48.0 s film', 'has 24 bars']],
  [plan({}, { bpm: 120.1 }), ['use exactly 120']],
  [
    plan({
      scenes: [
        { id: 'a', start: 8.3, bar: 5 },
        { id: 'b', bar: 0 },
      ],
      typed: [line('x', 70)],
    }),
    ['two that agree', 'or a bar from 1', 'inside the film'],
  ],
  [plan({ scenes: SCENES.slice(1) }), ["film's first scene"]],
  [plan({ scenes: [...SCENES, { id: 'x', start: 7.25 }] }), ['is 1.0 s long']],
  [
    plan(
      {},
      {
        results: [
          { scene: 'orders', lands: 20 },
          { scene: 'orders', lands: 23 },
          { scene: 'orders', lands: 24 },
        ],
      },
    ),
    ['never a longer hold', 'time to be read', 'outside its scene'],
  ],
  [
    plan({ typed: [line('Made for', 9), line('a', 10), line('b', 325 / 30)] }),
    [
      'only 0.80 s; each swap word is read for at least 1 s after its last letter (rule 8). Start "b" at 11.04 s',
    ],
  ],
  [plan({ typed: [line('H', 10), line('rye', 12, { input: true })] }), ['Start "rye" at 12.44 s']],
])('the problems of a plan, case %#', (value, expected) => {
  expect(launchFilmPlanProblems(value, TRACK)).toEqual(expected.map(words => expect.stringContaining(words)))
})

test('a feature starts from a control that may be pressed, named as a whole word', () => {
  const controls = [
    ['heading', 'Orders'],
    ['button', 'Sign out'],
    ['link', 'Pricing'],
    ['link', 'pricing'],
    ['button', 'New (post)'],
  ].map(([role = '', name = '']) => ({ role, name }))
  expect(pageStarts(controls).map(start => start.name)).toEqual(['Pricing', 'New (post)'])
  const features = ['Press "new  (post)".', 'Repricing', 'Sign out'].map(shows => ({ heading: 'h', shows }))
  expect(featuresOffPage(features, controls).map(feature => feature.shows)).toEqual(['Repricing', 'Sign out'])
})
