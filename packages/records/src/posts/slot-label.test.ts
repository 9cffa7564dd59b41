import { expect, test } from 'vitest'
import { homeSlotLabel } from './slot-label.ts'

const NOW = Date.parse('2025-03-05T12:00:00Z')

test.each([
  ['2025-03-05T23:30:00Z', 'UTC', 'Today 23:30'],
  ['2025-03-05T23:30:00Z', 'Asia/Jerusalem', 'Tomorrow 01:30'],
  ['2025-03-04T08:00:00Z', 'UTC', 'Yesterday 08:00'],
  ['2025-03-10T08:00:00Z', 'UTC', 'Mon 10 Mar 08:00'],
  ['2023-04-10T08:00:00Z', 'UTC', 'Mon 10 Apr 2023 08:00'],
])('the Slot %s in %s is %s', (slotAt, zone, label) => {
  expect(homeSlotLabel(slotAt, NOW, zone)).toBe(label)
})
