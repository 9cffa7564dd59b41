import { mkdtemp, readdir, readFile, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { type OnlineService, startOnlineService } from '@vellora/online-service/service.ts'
import type { SessionState } from '@vellora/records/people/session-state.ts'
import { expect, onTestFinished, test, vi } from 'vitest'
import { systemCredentialStore } from './credential-store.ts'
import { createSessionKeeper, type SessionKeeper } from './session-keeper.ts'

const TYPED = { username: 'ana', email: 'ana@mail.example', password: 'a long password', invitation: '' }
const LOGIN = { login: TYPED.username, password: TYPED.password }

test('a person signs up, stays signed in over restarts and outages, and is signed out from elsewhere', async () => {
  const dataFolder = await mkdtemp(join(tmpdir(), 'journey-'))
  onTestFinished(() => rm(dataFolder, { recursive: true, force: true }))
  let service = await startOnlineService({ dataFolder, port: 0 })
  onTestFinished(() => service.stop())
  const startKeeper = computerFor(service)

  const first = startKeeper()
  await first.start()
  expect(first.state()).toEqual({ phase: 'signed_out' })
  const confirm = { kind: 'confirm_email', email: TYPED.email }
  expect(await first.signUp(TYPED)).toEqual({ ok: false, failure: confirm })
  const body = new URLSearchParams({ password: TYPED.password })
  expect((await fetch(await linkMailedTo(dataFolder), { method: 'POST', body })).status).toBe(200)
  expect(await first.signIn(LOGIN)).toEqual({ ok: true })
  const signedIn = first.state()
  first.stop()

  const second = startKeeper()
  await second.start()
  expect(second.state()).toMatchObject({ phase: 'signed_in', user: { username: 'ana' } })
  expect(second.state()).toEqual(signedIn)

  await service.stop()
  await second.retry()
  expect(second.state().phase).toBe('unreachable')
  service = await startOnlineService({ dataFolder, port: Number(new URL(service.address).port) })
  await reached(second, 'signed_in')

  const headers = { authorization: `Bearer ${await second.token()}` }
  expect((await fetch(`${service.address}/session`, { method: 'DELETE', headers })).status).toBe(204)
  await second.retry()
  expect(second.state()).toMatchObject({ phase: 'signed_out', lastUsername: 'ana', hasEnded: true })
  expect(await second.token()).toBeUndefined()
})

/** A computer whose credential store outlives the keepers that are started on it. */
function computerFor({ address }: OnlineService): () => SessionKeeper {
  const entries = new Map<string, string>()
  const credentials = {
    read: async (_: string, key: string) => entries.get(key),
    write: async (_: string, key: string, text: string) => void entries.set(key, text),
    remove: async (_: string, key: string) => void entries.delete(key),
  }
  return () => {
    const vault = systemCredentialStore({ credentials, logger: console })
    const keeper = createSessionKeeper({ baseUrl: address, vault, computerName: 'Desk', retryAfterMs: 50 })
    onTestFinished(keeper.stop)
    return keeper
  }
}

async function linkMailedTo(dataFolder: string): Promise<string> {
  const [name] = (await readdir(join(dataFolder, 'outbox'))).sort()
  const letter = await readFile(join(dataFolder, 'outbox', String(name)), 'utf8')
  return String(letter.match(/http:\S+/)?.[0])
}

function reached(keeper: SessionKeeper, phase: SessionState['phase']) {
  return vi.waitFor(() => expect(keeper.state().phase).toBe(phase))
}
