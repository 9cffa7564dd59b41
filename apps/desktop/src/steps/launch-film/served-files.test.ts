/*
 * Checks which bytes of a 10 MiB file answer a range header: a range is cut at 4 MiB or at the
 * file's end, and a suffix range gets the whole file.
 */
import { expect, test } from 'vitest'
import { partToAnswer } from './served-files.ts'

const SIZE = 10 * 1024 * 1024

test.each([
  ['bytes=0-', { status: 206, start: 0, end: 4_194_303 }],
  ['bytes=10485000-99999999', { status: 206, start: 10_485_000, end: SIZE - 1 }],
  ['bytes=0-0', { status: 206, start: 0, end: 0 }],
  ['bytes=-500', { status: 200, start: 0, end: SIZE - 1 }],
  ['bytes=100-50', undefined],
  ['bytes=20000000-', undefined],
])('the range %s of a large file', (range, part) => {
  expect(partToAnswer(SIZE, range)).toEqual(part)
})
