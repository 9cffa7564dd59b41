import { expect, test } from 'vitest'
import { pathWithMacPlaces } from './mac-path.ts'

test.each([
  ['darwin', '/usr/local/bin::/bin', '/usr/local/bin:/bin:/Users/ann/.local/bin:/opt/homebrew/bin'],
  ['linux', '/bin', '/bin'],
] as const)('on %s the path %s becomes %s', (platform, path, widened) => {
  expect(pathWithMacPlaces(path, platform, '/Users/ann')).toBe(widened)
})
