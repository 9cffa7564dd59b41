import { createHash } from 'node:crypto'
import { expect, test } from 'vitest'
import { sha1Hex } from './sha1.ts'

test('texts of every length around a block have the digest that others give them', () => {
  const texts = [
    'Grüße, שלום 🎬',
    'half \uD83D',
    ...Array.from({ length: 130 }, (_, length) => 'a'.repeat(length)),
  ]
  for (const text of texts) {
    expect(sha1Hex(text)).toBe(createHash('sha1').update(text).digest('hex'))
  }
})
