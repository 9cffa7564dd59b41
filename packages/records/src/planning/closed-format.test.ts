import { expect, test } from 'vitest'
import { formatWithoutChannelWords } from './closed-format.ts'

test('a Format without a Channel is told with the platforms that take it', () => {
  expect(formatWithoutChannelWords('film', [{ platform: 'instagram' }])).toContain('YouTube and X')
  expect(formatWithoutChannelWords('film', [{ platform: 'instagram' }, { platform: 'x' }])).toBeUndefined()
})
