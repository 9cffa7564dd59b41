import { expect, test } from 'vitest'
import { wantsLaunchFilm } from './film-requests.ts'
import { readLaunchFilmSelfCheck, readLaunchFilmSound, SELF_CHECK_NOT_RUN } from './step-reports.ts'

test.each([
  [undefined, SELF_CHECK_NOT_RUN],
  [
    { ran: false, note: ' Skipped. ' },
    { ran: false, note: 'Skipped.' },
  ],
  [{ ran: true, note: 'Done.' }, SELF_CHECK_NOT_RUN],
  [
    { ran: true, passed: true, fixed: -1 },
    { ran: true, passed: true, fixed: 0, note: '' },
  ],
])('the self-check %j reads as %j', (value, read) => {
  expect(readLaunchFilmSelfCheck(value)).toEqual(read)
})

test('only the first twelve notes of a self-check are read', () => {
  const notes = [
    { seconds: 'soon', problem: `${'a'.repeat(399)}😀` },
    { problem: ' ' },
    ...new Array(13).fill({ problem: 'b' }),
  ]
  const read = readLaunchFilmSelfCheck({ ran: true, passed: true, notes })
  const kept = read.ran ? read.notes : []
  expect(kept).toHaveLength(11)
  expect(kept?.[0]).toEqual({ seconds: null, problem: 'a'.repeat(399) })
})

test('no music is claimed without its title', () => {
  expect(
    readLaunchFilmSound({ music: { title: ' ', licence: 'CC0' }, keyTaps: 'yes', note: ' Quiet. ' }),
  ).toEqual({
    keyTaps: false,
    note: 'Quiet.',
  })
  expect(readLaunchFilmSound({ music: { title: 'Dawn' }, keyTaps: true })).toEqual({
    music: { title: 'Dawn', licence: '' },
    keyTaps: true,
    note: '',
  })
})

test.each([
  ['make a Demo  Video of my app', true],
  ['a video that launches it', true],
  ['אני רוצה סרטון השקה', true],
  ['a demo of my film', false],
  ['a demo videography course', false],
])('"%s" asks for a launch film: %s', (text, wants) => {
  expect(wantsLaunchFilm(text)).toBe(wants)
})
