import { expect, test } from 'vitest'
import { typedDirection } from './typed-direction.ts'

test.each([
  ['Loaflist של המאפייה', 'auto', 'rtl'],
  ['Loaflist', 'auto', 'auto'],
  ['Our חלה', 'auto', 'auto'],
  ['Loaflist של המאפייה\n#bread', 'auto', 'auto'],
  ['Loaflist של המאפייה\n\n12:30, #לחם\nLoaflist ', 'auto', 'rtl'],
  ['https://example.com/לחם', 'ltr', 'ltr'],
])('%j in a field with the direction %s is written %s', (typed, dir, written) => {
  expect(typedDirection(typed, dir)).toBe(written)
})
