import { expect, test } from 'vitest'
import { readClipDetails } from './clip-details.ts'

const clip = {
  id: '2026-01-01_twitch_some_name_a1',
  createdAt: '2026-01-01T10:00:00Z',
  credit: { creator: 'Noa', platform: 'twitch', channelUrl: 'https://twitch.tv/noa' },
  source: { url: 'https://twitch.tv/videos/1', startS: 0, endS: 12.5 },
  durationS: 12.5,
  game: 'Chess',
  kind: 'fail',
  score: 10,
  reason: '',
  hook: '',
  facecam: { x: 0.5, y: 0, w: 10, h: 10.25 },
}

test('a Clip is kept as it was given', () => {
  expect(readClipDetails({ ...clip, more: 1 })).toEqual({ ok: true, value: clip })
  expect(readClipDetails({ ...clip, facecam: undefined })).toMatchObject({ value: { facecam: null } })
})

test.each([
  [{ id: '2026-02-30_twitch_x_a1' }, ['id']],
  [{ id: '2026-01-01_twitch_x/../../y_a1' }, ['id']],
  [{ id: '2026-01-01_twitch_x\\y_a1' }, ['id']],
  [{ credit: { ...clip.credit, creator: ' ' }, kind: 'constructor' }, ['credit', 'kind']],
  [{ source: { ...clip.source, endS: 0 } }, ['source']],
  [{ score: 7.5, game: '' }, ['game', 'score']],
  [{ facecam: { ...clip.facecam, w: 0 } }, ['facecam']],
])('a Clip with %j has no usable %j', (broken, fields) => {
  const problems = fields.map(field => `The Clip has no usable ${field}.`)
  expect(readClipDetails({ ...clip, ...broken })).toEqual({ ok: false, problems })
})
