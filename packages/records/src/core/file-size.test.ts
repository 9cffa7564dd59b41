import { expect, test } from 'vitest'
import { describeFileSize } from './file-size.ts'

test.each([
  [Number.NaN, '0 B'],
  [-5, '0 B'],
  [1023, '1023 B'],
  [1024, '1 KB'],
  [10188, '9.9 KB'],
  [10189, '10 KB'],
  [1048575, '1 MB'],
  [1024 ** 5, '1024 TB'],
])('%d bytes are %s', (bytes, expected) => {
  expect(describeFileSize(bytes)).toBe(expected)
})
