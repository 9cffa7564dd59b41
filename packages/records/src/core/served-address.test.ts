import { expect, test } from 'vitest'
import { askedAddress, servedAddress } from './served-address.ts'

test.each([
  ['vellora-media://manual/video?v=1-2', 'https://manual.media.vellora.localhost/video?v=1-2'],
  ['vellora-media://post-picture/p/a%20b/1', 'https://post-picture.media.vellora.localhost/p/a%20b/1'],
])('%s is served at %s, and known again there', (asked, served) => {
  expect(servedAddress(asked)).toBe(served)
  expect(askedAddress(served)).toBe(asked)
})

test.each(['https://example.com/a', 'blob:https://app.vellora.localhost/1', 'vellora-media:/manual/video'])(
  '%s is no media address and stays as it is',
  address => {
    expect(servedAddress(address)).toBe(address)
    expect(askedAddress(address)).toBe(address)
  },
)
