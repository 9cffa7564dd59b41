/*
 * Checks how a close-up's clip is placed and how a stored list of screens is read. The reader
 * tests hand raw objects to `readLaunchFilmScreens`, and so show which damage drops a whole entry
 * and which drops just an optional part of it. The last test passes the features it has read on to
 * `launchFilmFields`.
 */
import { expect, test } from 'vitest'
import { closeUpClip, launchFilmFields, readLaunchFilmScreens } from './screens.ts'

const box = { x: 100, y: 200, width: 120, height: 40 }
const press = {
  id: 'f1-p1',
  kind: 'type',
  role: 'textbox',
  name: 'Title',
  before: 'a.png',
  after: 'b.png',
  box,
  field: { box, size: 16, color: '#000', bg: '#fff' },
  closeUp: { scale: 6, clip: box, before: 'c.png', after: 'd.png' },
}
const list = (features: unknown) => ({ source: 'captured', pictures: [], note: '', features })

// In the third row the width with its margins rounds up to 496, a multiple of 16, so the height is
// 496 × 9 / 16 = 279 and x is 500 + (400 − 496) / 2 = 452. In the second row the centred clip
// would start at 1740, 940 and is pushed back to stay in the frame.
test.each([
  [
    [100, 200, 120, 40],
    [0, 130, 320, 180],
  ],
  [
    [1800, 1000, 200, 60],
    [1600, 900, 320, 180],
  ],
  [
    [500, 300, 400, 30],
    [452, 176, 496, 279],
  ],
  [
    [0, 0, 545, 10],
    [0, 0, 640, 360],
  ],
])('a close-up of %j shows %j', ([x = 0, y = 0, width = 0, height = 0], clip) => {
  expect(Object.values(closeUpClip({ x, y, width, height }))).toEqual(clip)
})

test('what is damaged in a list of screens is left out', () => {
  const picture = { file: 'a.png', width: 3840, height: 2160 }
  const read = readLaunchFilmScreens({
    source: 'captured',
    pictures: [
      { ...picture, content: box },
      { ...picture, content: { ...box, width: 0 } },
      { ...picture, width: '1' },
    ],
    frame: { width: 1920, height: 1080, scale: 0, closeScale: 6 },
    features: [
      {
        heading: 'Plan it',
        start: 's.png',
        presses: [press, { ...press, closeUp: { ...press.closeUp, clip: {} } }],
      },
      { heading: 'Share it', start: 's.png', presses: [{ ...press, kind: 'drag' }] },
    ],
  })
  // The box without width costs its picture just the `content`, while a width given as text costs
  // the whole picture. "Share it" goes because its one press has an unknown kind, which leaves it
  // without presses.
  expect(read).toEqual({
    source: 'captured',
    pictures: [{ ...picture, content: box }, picture],
    note: '',
    features: [{ heading: 'Plan it', start: 's.png', presses: [press] }],
  })
  expect(readLaunchFilmScreens({ source: 'drawn', pictures: [] })).toBeUndefined()
})

test('the film types over the fields that were measured', () => {
  // A field without width is dropped but its press stays, hence four presses and two fields.
  const flat = { ...press, field: { ...press.field, box: { ...box, width: 0 } } }
  const presses = [press, { ...press, text: 'Dinner' }, flat, { ...press, kind: 'click' }]
  const features = readLaunchFilmScreens(list([{ heading: 'Plan it', start: 's.png', presses }]))?.features
  const field = { screen: 'a.png', box: [100, 200, 120, 40], size: 16, color: '#000', bg: '#fff' }
  expect(features?.[0]?.presses).toHaveLength(4)
  expect(launchFilmFields(features)).toEqual([field, { ...field, text: 'Dinner' }])
})
