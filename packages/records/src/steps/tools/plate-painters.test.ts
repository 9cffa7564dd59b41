/*
 * Checks that the record of who painted each plate survives being written and read back, and that
 * damaged records are refused with exact sentences. One valid record is the base for both.
 */
import { expect, test } from 'vitest'
import { type PlatePainters, platePaintersFile, readPlatePainters } from './plate-painters.ts'

/**
 * A painted plate carries no why; the second plate in the record is missing and must have one.
 */
const PLATE = { shot: 1, file: 'plate_01.png', key: '0123456789abcdef0123', painter: 'klein' } as const
const PAINTERS: PlatePainters = {
  version: 1,
  request: 'vellora-2026-10-28-0a1b2c3d-0a1b2c',
  plates: [PLATE, { ...PLATE, shot: 2, painter: 'missing', why: 'unreadable' }],
}

test('who painted each plate reads as it was written', () => {
  expect(readPlatePainters(platePaintersFile(PAINTERS))).toEqual({ ok: true, value: PAINTERS })
})

// Another version gives one problem, while faults within version 1 are gathered. Plates are
// counted from 1 in the sentences.
test.each<[object | string, string[]]>([
  ['{', ['The file of who painted each plate is not JSON.']],
  [{ version: 2 }, ['The file of who painted each plate is not version 1 of it.']],
  [
    { request: 'vellora', plates: [] },
    [
      'The file of who painted each plate has no request named vellora-<day>-<code>-<code>.',
      'The file of who painted each plate lists no plates.',
    ],
  ],
  [
    {
      plates: [
        { ...PLATE, why: 'unreadable' },
        { ...PLATE, file: '../plate_01.png', painter: 'missing' },
      ],
    },
    [
      'Plate 1 of the file of who painted each plate is painted and still says why it is a gap.',
      'Plate 2 of the file of who painted each plate has no plate file named plate_NN.png.',
      'Plate 2 of the file of who painted each plate is a gap and does not say why.',
    ],
  ],
])('a file with %o is refused', (change, problems) => {
  // A text row is the raw file; an object row replaces fields of the valid record, so only those
  // can cause the problems.
  const text = typeof change === 'string' ? change : JSON.stringify({ ...PAINTERS, ...change })
  expect(readPlatePainters(text)).toEqual({ ok: false, problems })
})
