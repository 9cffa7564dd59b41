/*
 * Checks which paths and locales call for a replacement, through a stubbed LC_ALL that the
 * `locale` command started by localeFor inherits.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { localeFor } from './utf8-locale.ts'

test.skipIf(process.platform !== 'linux').each([
  ['C', '/home/noa/הנתונים', { LC_ALL: 'C.UTF-8' }],
  ['xx_XX.UTF-8', '/home/noa/הנתונים', { LC_ALL: 'C.UTF-8' }],
  ['C.UTF-8', '/home/noa/הנתונים', {}],
  ['C', '/home/noa/data', {}],
])('in the locale %s, a browser whose data lies in %s is given %o', (locale, path, given) => {
  vi.stubEnv('LC_ALL', locale)
  onTestFinished(() => void vi.unstubAllEnvs())
  expect(localeFor(path)).toEqual(given)
})
