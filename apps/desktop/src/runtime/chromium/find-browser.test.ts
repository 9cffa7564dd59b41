/*
 * Runs `findBrowser` over a table of systems, environments and installed paths. The predicate
 * passed last replaces the look at the disk, so the browsers of the computer that runs the tests
 * don't matter.
 */
import { expect, test } from 'vitest'
import type { OperatingSystem } from '../runtime.ts'
import { type Environment, findBrowser } from './find-browser.ts'

const edge = 'C:\\Program Files (x86)\\Microsoft\\Edge\\Application\\msedge.exe'
const windows = { ProgramFiles: 'C:\\Program Files', 'ProgramFiles(x86)': 'C:\\Program Files (x86)' }
const macChrome = '/Users/noa/Applications/Google Chrome.app/Contents/MacOS/Google Chrome'

// In the first row, Chromium in the second folder wins over Chrome in the first. In the third, the
// override is returned though it isn't among the installed paths.
test.each<[OperatingSystem, Environment, readonly string[], string | undefined]>([
  [
    'linux',
    { PATH: '/usr/bin:/opt/bin' },
    ['/usr/bin/google-chrome', '/opt/bin/chromium'],
    '/opt/bin/chromium',
  ],
  ['linux', { PATH: '/usr/bin' }, ['/opt/google/chrome/chrome'], '/opt/google/chrome/chrome'],
  ['linux', { PATH: '/usr/bin', VELLORA_CHROMIUM: '/my/chromium' }, ['/usr/bin/chromium'], '/my/chromium'],
  ['win32', windows, [edge], edge],
  ['darwin', { HOME: '/Users/noa' }, [macChrome], macChrome],
  ['linux', {}, [], undefined],
])('on %s with %o and %o installed, the browser is %s', (platform, environment, installed, found) => {
  expect(findBrowser(platform, environment, path => installed.includes(path))).toBe(found)
})
