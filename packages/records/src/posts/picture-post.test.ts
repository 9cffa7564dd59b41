import { expect, test } from 'vitest'
import { readMusicAnswer } from './picture-post.ts'

const line = { platform: 'instagram', text: 'Plays under the pictures.' }
const music = {
  on: true,
  own: false,
  track: null,
  previewVersion: 1,
  channels: [line],
  canRemove: true,
  canChange: true,
}
const answer = { music, choices: [{ assetId: 'a1', name: 'Waves' }] }

test.each([
  [{ redo: { version: 2, by: 'x' } }, { ...answer, redo: { version: 2 } }],
  [{}, answer],
  [{ redo: true }, undefined],
  [{ choices: [{ assetId: 'a1', name: '' }] }, undefined],
  [{ music: { ...music, track: '' } }, undefined],
  [{ music: { ...music, previewVersion: 0 } }, undefined],
  [{ music: { ...music, channels: [line, { ...line, platform: 'constructor' }] } }, undefined],
])('the music answer with %j reads as %j', (given, read) => {
  expect(readMusicAnswer({ ...answer, ...given })).toEqual(read)
})
