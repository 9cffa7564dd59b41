import { expect, test } from 'vitest'
import { loadDemoSignIn, noteRefusedHost } from './demo-sign-in.ts'
import { createDemoSignInKeeper } from './demo-sign-in-keeper.ts'

const TYPED = { user: ' demo@shop.example ', password: 'open "sesame"' }

test('a sign-in is kept for its Pipeline and its host, and no answer holds it', async () => {
  const { keeper, store, secrets } = keeperWith()
  expect(await keeper.save('p1', { ...TYPED, address: 'https://App.Shop.example/in' })).toEqual({
    ok: true,
    saved: true,
  })
  expect(await keeper.status('p1')).toEqual({ ok: true, saved: true })
  expect(await keeper.status('p1', 'app.shop.example/home')).toEqual({ ok: true, saved: true })
  expect(await keeper.status('p1', 'other.example')).toEqual({ ok: true, saved: false })
  expect(await keeper.save('p2', { ...TYPED, address: '' })).toMatchObject({ ok: false })
  expect(await keeper.status('p2')).toEqual({ ok: true, saved: false })
  expect(await loadDemoSignIn(store, 'p1')).toEqual({
    ...TYPED,
    user: 'demo@shop.example',
    host: 'app.shop.example',
  })

  expect(await keeper.save('../session', TYPED)).toMatchObject({ ok: false })
  expect(await keeper.save('p1', {})).toMatchObject({ ok: false })
  expect([...secrets.keys()]).toEqual(['launch-film-demo-sign-in/p1'])
  secrets.set('launch-film-demo-sign-in/p1', '{"user":')
  expect(await keeper.status('p1')).toEqual({ ok: true, saved: false })
  await keeper.remove('p1')
  expect(secrets.size).toBe(0)
})

test('another site gets the sign-in once the person allows that very site, for as long as the product stays', async () => {
  const { keeper, store } = keeperWith()
  const address = 'app.shop.example'
  await keeper.save('p1', { ...TYPED, address })
  await noteRefusedHost(store, 'p1', 'shop.sign-in.example')
  expect(await keeper.status('p1')).toMatchObject({ refusedHost: 'shop.sign-in.example' })
  expect(await keeper.allow('p1', 'other.example')).toMatchObject({ refusedHost: 'shop.sign-in.example' })
  expect(await keeper.allow('p1', 'shop.sign-in.example')).toEqual({ ok: true, saved: true })

  await keeper.save('p1', { ...TYPED, password: 'new', address })
  expect(await loadDemoSignIn(store, 'p1')).toMatchObject({
    password: 'new',
    allowedHosts: ['shop.sign-in.example'],
  })
  await keeper.save('p1', { ...TYPED, address: 'other.example' })
  expect(await loadDemoSignIn(store, 'p1')).not.toHaveProperty('allowedHosts')
})

test('a store that fails is logged without the sign-in', async () => {
  const { keeper, store, lines } = keeperWith()
  store.set = (_, value) => Promise.reject(new Error(`cannot keep ${value}`))
  expect(await keeper.save('p1', TYPED)).toMatchObject({
    message: expect.stringContaining('nothing was kept'),
  })
  expect(lines).toEqual([expect.stringContaining('{"user":"[removed]","password":"[removed]"}')])
})

function keeperWith() {
  const secrets = new Map<string, string>()
  const lines: string[] = []
  const store = {
    get: async (name: string) => secrets.get(name),
    set: async (name: string, value: string): Promise<void> => void secrets.set(name, value),
    delete: async (name: string) => void secrets.delete(name),
  }
  return {
    keeper: createDemoSignInKeeper({ store, logger: { warn: line => lines.push(line) } }),
    store,
    secrets,
    lines,
  }
}
