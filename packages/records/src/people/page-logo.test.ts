import { expect, test } from 'vitest'
import {
  checkStoredLogo,
  PAGE_LOGO_MAX_BYTES,
  pageLogoProblemText,
  readPageLogoProblem,
} from './page-logo.ts'

const PNG_START = [137, 80, 78, 71, 13, 10, 26, 10, 0, 0, 0, 13, 73, 72, 68, 82]

function png(width: number, height: number, { size = 24, start = PNG_START } = {}): Uint8Array {
  // As files arrive: a view into a larger buffer.
  const bytes = new Uint8Array(size + 5).subarray(5)
  bytes.set(start)
  const sides = new DataView(bytes.buffer, bytes.byteOffset)
  sides.setUint32(16, width)
  sides.setUint32(20, height)
  return bytes
}

test.each([128, 512])('a square PNG of %i pixels is a logo', side => {
  expect(checkStoredLogo(png(side, side))).toEqual({ ok: true, value: { side } })
})

test.each([
  ['no bytes', new Uint8Array(), { rule: 'empty' }],
  [
    'a file too large, whatever it holds',
    new Uint8Array(PAGE_LOGO_MAX_BYTES + 1),
    { rule: 'too_large', bytes: 2_097_153, limit: 2_097_152 },
  ],
  ['a cut file', png(200, 200).subarray(0, 23), { rule: 'type' }],
  ['a JPEG', png(200, 200, { start: [255, 216, 255] }), { rule: 'type' }],
  ['a PNG without its header', png(200, 200, { start: PNG_START.slice(0, 12) }), { rule: 'type' }],
  ['a picture that is not square', png(512, 511), { rule: 'not_square', width: 512, height: 511 }],
  ['a small picture', png(127, 127), { rule: 'too_small', width: 127, height: 127 }],
  ['a large picture', png(513, 513), { rule: 'too_big_picture', width: 513, height: 513 }],
])('%s is no logo', (_, bytes, problem) => {
  expect(checkStoredLogo(bytes)).toEqual({ ok: false, problems: [problem] })
})

test("the online service's problem is read with its facts, or not at all", () => {
  expect(readPageLogoProblem({ rule: 'type', bytes: 3 })).toEqual({ rule: 'type' })
  expect(readPageLogoProblem({ rule: 'too_large', bytes: 3, limit: '2' })).toBeNull()
  expect(readPageLogoProblem({ rule: 'ugly' })).toBeNull()
})

test('a problem says what to do with its own numbers', () => {
  expect(pageLogoProblemText({ rule: 'too_large', bytes: 3 * 1024 ** 2, limit: PAGE_LOGO_MAX_BYTES })).toBe(
    'That file is 3 MB, and a logo can be at most 2 MB. Pick a smaller file, or save the picture again at a smaller size.',
  )
  expect(pageLogoProblemText({ rule: 'too_small', width: 90, height: 91 })).toBe(
    'That picture is 90 by 91 pixels. A logo needs at least 128 by 128 to stay sharp. Pick a bigger picture.',
  )
})
