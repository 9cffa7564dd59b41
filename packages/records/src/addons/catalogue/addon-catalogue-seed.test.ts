/*
 * Checks that the first catalogue passes the application's own reader without a skipped entry or a
 * problem, and that missing fingerprints are noticed.
 */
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

test('only a download whose fingerprints are all known is taken for one that can be checked', () => {
  const unpinned = DAY_ONE_ADDONS.filter(entry => entry.download?.when === 'install' && !isPinned(entry))
  // Earshot is the one expected exception; this list has to change when another download gains or
  // loses a fingerprint.
  expect(unpinned.map(({ id }) => id)).toEqual(['earshot'])
  expect(pipPackageCount(requirements(MANIMGX_WHEELS) ?? '')).toBe(18)
  // One wheel without a hash is enough to withhold the whole text.
  expect(requirements([...MANIMGX_WHEELS, { name: 'x', version: '1', sha256: [] }])).toBeUndefined()
})
