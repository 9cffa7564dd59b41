import { expect, test } from 'vitest'
import { credentialService, libraryLoopback, onlineAddress } from './online-address.ts'

const BUILT_IN = 'https://built.in/path'

test.each([
  [true, 'http://localhost:1', 'https://built.in'],
  [false, undefined, 'https://built.in'],
  [false, 'http://localhost:4100/some/path', 'http://localhost:4100'],
  [false, 'http://[::1]:4100', 'http://[::1]:4100'],
  [false, 'http://elsewhere.example', undefined],
  [false, 'http://localhost.elsewhere.example', undefined],
  [false, 'ftp://localhost', undefined],
  [false, '', undefined],
])('packaged %s with VELLORA_ONLINE_URL %j talks to %j', (isPackaged, address, expected) => {
  expect(onlineAddress(isPackaged, { VELLORA_ONLINE_URL: address }, BUILT_IN)).toBe(expected)
})

test('only a run from source may use plain http, and only to this computer', () => {
  expect(libraryLoopback(false, 'http://127.0.0.1:80/x')).toBe('http://127.0.0.1')
  expect(libraryLoopback(true, 'http://127.0.0.1')).toBe(false)
  expect(libraryLoopback(false, 'https://elsewhere.example')).toBe(false)
  expect(libraryLoopback(false, undefined)).toBe(false)
})

test.each([
  [true, 'Mine', 'Vellora Beta', 'Vellora Beta'],
  [true, 'Mine', '', 'Vellora'],
  [false, 'Mine', 'Vellora', 'Mine'],
  [false, '', 'Vellora', 'VelloraDev'],
])('packaged %s, named %j, product %j keeps its secrets under %j', (isPackaged, named, product, expected) => {
  expect(credentialService(isPackaged, { VELLORA_CREDENTIAL_SERVICE: named }, product)).toBe(expected)
})
