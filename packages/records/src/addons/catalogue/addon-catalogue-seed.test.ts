import { expect, test } from 'vitest'
import { isPinned, readAddonCatalogue } from '../addon-entry.ts'
import { pipPackageCount } from '../pip-requirements.ts'
import { DAY_ONE_ADDONS } from './addon-catalogue-seed.ts'
import { requirements } from './addon-pins.ts'
import { MANIMGX_WHEELS } from './addon-wheels.ts'

test('the application reads every entry of the first catalogue', () => {
  expect(readAddonCatalogue({ entries: DAY_ONE_ADDONS })).toEqual({
    ok: true,
    value: { entries: DAY_ONE_ADDONS, skipped: 0, problems: [], updatedAt: null },
  })
})

test('a download whose fingerprints are not all known is never taken for one that can be checked', () => {
  expect(DAY_ONE_ADDONS.filter(entry => entry.download && isPinned(entry))).toEqual([])
  expect(requirements(MANIMGX_WHEELS)).toBeUndefined()
  const pinned = MANIMGX_WHEELS.map(wheel => ({ ...wheel, sha256: '0f'.repeat(32) }))
  expect(pipPackageCount(requirements(pinned) ?? '')).toBe(18)
})
