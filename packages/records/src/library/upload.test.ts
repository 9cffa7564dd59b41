/*
 * Checks how an interrupted upload is taken up again: which held parts are read, which are paired
 * with ours, and until when it can go on.
 */
import { expect, test } from 'vitest'
import { cpuMsOf } from '../fixtures/cpu-time.ts'
import { canResumeUpload, heldPartIsSame, partsToCompare, readHeldParts } from './upload.ts'

const MD5 = 'a'.repeat(32)
const part = (number: string, size: string, etag: string) =>
  `<Part><PartNumber>${number}</PartNumber><Size>${size}</Size><ETag>${etag}</ETag></Part>`

test('the parts that the storage holds are sent again unless their bytes are ours', () => {
  // Part 1 matches once unquoted and in lower case. The tag of part 2 is no plain MD5, and part 3
  // differs in size. Number 0, an empty size and an unclosed element are not read.
  const list = [
    part('1', '8', `&quot;${MD5.toUpperCase()}&quot;`),
    part('2', '8', `"${MD5}-2"`),
    part('3', '9', MD5),
    part('0', '8', MD5),
    part('4', '', MD5),
    '<Part><PartNumber>5',
  ]
  const held = readHeldParts(`<ListPartsResult>${list.join('\n')}`)
  expect(held.map(({ partNumber }) => partNumber)).toEqual([1, 2, 3])
  // In reverse, to show that the pairs keep our order.
  const ours = [3, 2, 1].map(partNumber => ({ partNumber, size: 8 }))
  const pairs = partsToCompare(ours, held)
  expect(pairs.map(pair => [pair.part.partNumber, heldPartIsSame(pair.held, MD5)])).toEqual([
    [2, false],
    [1, true],
  ])
})

test('the parts of a large file are compared at once', () => {
  // Searching the whole list for each part would take about five billion steps.
  const held = Array.from({ length: 100_000 }, (_, index) => ({ partNumber: index + 1, size: 8, etag: MD5 }))
  expect(cpuMsOf(() => expect(partsToCompare(held, held).length).toBe(held.length))).toBeLessThan(3000)
})

// Exactly six days is already too late, and an unreadable time gives NaN, which is never less than
// the limit.
test.each([
  ['2025-03-01T13:00:00Z', true],
  ['2025-03-01T12:00:00Z', false],
  ['once', false],
])('an upload begun at %s can go on: %s', (startedAt, can) => {
  expect(canResumeUpload(startedAt, Date.parse('2025-03-07T12:00:00Z'))).toBe(can)
})
