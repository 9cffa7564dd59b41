import { expect, test } from 'vitest'
import { standInTrustSwitch } from './stand-in-trust.ts'

/**
 * 43 characters and one `=` are the base64 length of a 32-byte hash, the only form accepted.
 */
const keys = ['a', 'b', 'c', 'd', 'e', 'f'].map(letter => `${letter.repeat(43)}=`)
const file = { standIn: 'vellora-stand-in-download-1', spki: ['too short', ...keys] }

test.each([
  ['the first four good keys', false, file, keys.slice(0, 4).join(',')],
  ['nothing in an installed copy', true, file, undefined],
  ['nothing from another file', false, { ...file, standIn: 'other' }, undefined],
  ['nothing without a good key', false, { ...file, spki: ['too short'] }, undefined],
])('trusts %s', (_, isPackaged, read, trusted) => {
  expect(standInTrustSwitch(isPackaged, read)).toBe(trusted)
})
