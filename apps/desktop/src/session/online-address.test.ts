import { expect, test } from 'vitest'
import { credentialService, libraryLoopback, onlineAddress, onlineFingerprint } from './online-address.ts'

const BUILT_IN = 'https://built.in/path'
const FINGERPRINT = 'AB12'.repeat(16)

test.each([
  [true, 'https://localhost:1/#AB12', 'https://built.in', undefined],
  [false, undefined, 'https://built.in', undefined],
  [false, 'https://elsewhere.example/path', 'https://elsewhere.example', undefined],
  [false, `https://localhost:4100/#${FINGERPRINT}`, 'https://localhost:4100', FINGERPRINT],
  [false, 'https://localhost:4100/#AB12', undefined, 'AB12'],
  [false, 'https://localhost:4100', undefined, undefined],
  [false, 'http://127.0.0.1:4100', undefined, undefined],
  [false, 'http://elsewhere.example', undefined, undefined],
  [false, '', undefined, undefined],
])('packaged %s with VELLORA_ONLINE_URL %j talks to %j', (isPackaged, address, origin, fingerprint) => {
  const environment = { VELLORA_ONLINE_URL: address }
  expect(onlineAddress(isPackaged, environment, BUILT_IN)).toBe(origin)
  expect(onlineFingerprint(isPackaged, environment)).toBe(fingerprint)
})

test('a run from source takes the links of a service on this computer', () => {
  expect(libraryLoopback(false, 'https://127.0.0.1:4100')).toBe('http://127.0.0.1:4100')
  expect(libraryLoopback(true, 'https://127.0.0.1')).toBe(false)
  expect(libraryLoopback(false, 'https://elsewhere.example')).toBe(false)
})

test.each([
  [true, 'Mine', 'Vellora Beta', 'Vellora Beta'],
  [true, 'Mine', '', 'Vellora'],
  [false, 'Mine', 'Vellora', 'Mine'],
  [false, '', 'Vellora', 'VelloraDev'],
])('packaged %s, named %j, product %j keeps its secrets under %j', (isPackaged, named, product, expected) => {
  expect(credentialService(isPackaged, { VELLORA_CREDENTIAL_SERVICE: named }, product)).toBe(expected)
})
