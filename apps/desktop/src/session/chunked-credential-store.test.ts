import { expect, test } from 'vitest'
import { chunkedCredentialStore } from './chunked-credential-store.ts'

/** A store in memory; `before` runs ahead of each of its operations and may make it fail. */
function storeOver(entries: Map<string, string>, before: (what: string, key: string) => void = () => {}) {
  return chunkedCredentialStore({
    read: async key => {
      before('read', key)
      return entries.get(key)
    },
    write: async (key, text) => {
      before('write', key)
      entries.set(key, text)
    },
    remove: async key => void entries.delete(key),
  })
}

test.each([
  ['', { n: '1|' }],
  ['a|b', { n: '1|a|b' }],
  ['x'.repeat(1000), { n: `1|${'x'.repeat(1000)}` }],
  ['x'.repeat(1001), { n: `2|${'x'.repeat(1000)}`, 'n#1': 'x' }],
  [`${'x'.repeat(999)}😀`, { n: `2|${'x'.repeat(999)}`, 'n#1': '😀' }],
])('a value is kept in pieces that the store takes', async (value, kept) => {
  const entries = new Map<string, string>()
  const store = storeOver(entries)
  await store.set('n', value)
  expect(Object.fromEntries(entries)).toEqual(kept)
  expect(await store.get('n')).toBe(value)
  await store.delete('n')
  expect(entries.size).toBe(0)
})

test('a shorter value takes the old one’s last pieces away', async () => {
  const entries = new Map<string, string>()
  const store = storeOver(entries)
  await store.set('n', 'x'.repeat(2500))
  await store.set('n', 'short')
  expect(Object.fromEntries(entries)).toEqual({ n: '1|short' })
})

test('what is no value of ours reads as none and is left in place', async () => {
  const entries = new Map([
    ['plain', 'text'],
    ['torn', '3|a'],
    ['torn#1', 'b'],
  ])
  const store = storeOver(entries)
  expect([await store.get('plain'), await store.get('torn')]).toEqual([undefined, undefined])
  await store.delete('plain')
  expect(entries.get('plain')).toBe('text')
})

test('a value that is replaced while it is read comes whole, old or new', async () => {
  const [old, next] = ['o'.repeat(2500), 'n'.repeat(2500)]
  const entries = new Map<string, string>()
  await storeOver(entries).set('n', old)
  const steps = [
    () => entries.set('n#2', 'n'.repeat(500)),
    () => entries.set('n#1', 'n'.repeat(1000)),
    () => entries.set('n', `3|${'n'.repeat(1000)}`),
  ]
  // The writer does one step between any two reads, from the second read on.
  let reads = 0
  const reader = storeOver(entries, () => {
    if (++reads > 1) steps.shift()?.()
  })
  expect([old, next]).toContain(await reader.get('n'))
})

test('a change that fails half way leaves the old value', async () => {
  const entries = new Map<string, string>()
  await storeOver(entries).set('n', 'o'.repeat(2500))
  let writes = 0
  const failing = storeOver(entries, what => {
    if (what === 'write' && ++writes === 2) throw new Error('locked')
  })
  await expect(failing.set('n', 'n'.repeat(3500))).rejects.toThrow('locked')
  expect(await storeOver(entries).get('n')).toBe('o'.repeat(2500))
  expect(entries.size).toBe(3)
})
