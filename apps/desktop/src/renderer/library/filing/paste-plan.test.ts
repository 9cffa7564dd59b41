import { expect, test } from 'vitest'
import { libraryOf } from '../fixtures/library-of.ts'
import { clipOf } from './library-clipboard.ts'
import { planPaste } from './paste-plan.ts'

const { view, items } = libraryOf(
  'Brand/logo.png',
  'Trip/Song.mp3',
  'Trip/Day/Hour/beach.png',
  'Songs/song.mp3',
  'Songs/Song (copy).mp3',
  'A/B/C/',
  'Other/trip/',
)

function planned(mode: 'copy' | 'cut', paths: readonly string[], into: string | null, fromPage = 'page') {
  const { steps, left } = planPaste(clipOf(mode, fromPage, items(...paths), view), 'page', view, into)
  return [
    ...steps.map(({ kind, name }) => `${kind} ${name}`),
    ...left.map(({ name, why }) => `${name}: ${why.slice(0, 16)}`),
  ]
}

test.each([
  ['copy', ['Trip/Song.mp3'], 'Songs', ['copy Song (copy 2).mp3']],
  ['copy', ['Trip/Song.mp3', 'Songs/song.mp3'], 'A', ['copy Song.mp3', 'copy song (copy).mp3']],
  [
    'copy',
    ['Trip', 'Trip/Song.mp3'],
    null,
    ['makeFolder Trip (copy)', 'copy Song.mp3', 'makeFolder Day', 'makeFolder Hour', 'copy beach.png'],
  ],
  ['copy', ['Trip'], 'A/B/C', ['Trip: Folders go up to']],
  ['copy', ['Brand', 'Songs/song.mp3'], null, ['Brand: The Brand folder', 'song.mp3: Files go in a Fo']],
  ['copy', ['A'], 'Brand', ['A: The Brand folder']],
  ['cut', ['Trip', 'Songs/song.mp3'], 'A/B', ['moveFolder Trip', 'move song.mp3']],
  ['cut', ['Trip'], 'A/B/C', ['Trip: Folders go up to']],
  ['cut', ['Trip'], 'Trip/Day', ["Trip: A Folder can't g"]],
  ['cut', ['Trip'], 'Other', ['Trip: A Folder there a']],
  ['cut', ['Trip/Day', 'Trip/Song.mp3'], 'Trip', []],
] as const)('a %s of %j pasted into %s', (mode, paths, into, expected) => {
  expect(planned(mode, paths, into)).toEqual(expected)
})

test('a cut does not leave its Page, and copies that do not fit are not begun', () => {
  expect(planned('cut', ['Songs/song.mp3'], 'A', 'another')).toEqual(['song.mp3: Cut files move o'])
  const clip = clipOf('copy', 'page', items('Songs'), view)
  expect(planPaste(clip, 'page', { ...view, room: { usedBytes: 90, maxBytes: 109 } }, null)).toMatchObject({
    steps: [],
    full: 'The copies take 20 B, and this Library has 19 B of storage left.',
  })
})
