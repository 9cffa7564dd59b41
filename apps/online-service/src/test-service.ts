import { randomUUID } from 'node:crypto'
import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join as pathOf } from 'node:path'
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { onTestFinished } from 'vitest'
import { startOnlineService } from './service.ts'
import { type Person, people } from './store/people.ts'
import { computers, startSession } from './store/sessions.ts'

type Asked = {
  readonly token?: string
  readonly json?: unknown
  readonly form?: Readonly<Record<string, string>>
  readonly bytes?: Uint8Array
  readonly headers?: Readonly<Record<string, string>>
}
export type TestPerson = { readonly id: string; readonly computerId: string; readonly token: string }
export type Reply = { readonly status: number; readonly body: unknown; readonly headers: Headers }

/** A service on a folder of its own that both go when the test is over, with a clock that the test moves. */
export async function testService({ dataFolder = mkdtempSync(pathOf(tmpdir(), 'vellora-online-')) } = {}) {
  let moved = 0
  const { address, service, stop } = await startOnlineService({
    dataFolder,
    port: 0,
    now: () => Date.now() + moved,
  })
  onTestFinished(async () => {
    await stop()
    rmSync(dataFolder, { recursive: true, force: true })
  })

  async function ask(method: string, path: string, asked: Asked = {}): Promise<Reply> {
    const { token, json, form, bytes } = asked
    const headers = {
      ...(json !== undefined && { 'content-type': 'application/json' }),
      ...(token && { authorization: `Bearer ${token}` }),
      ...asked.headers,
    }
    const body = bytes ? Buffer.from(bytes) : form ? new URLSearchParams(form) : JSON.stringify(json)
    const response = await fetch(new URL(path, address), { method, headers, body, redirect: 'error' })
    const text = await response.text()
    const isJson = response.headers.get('content-type')?.startsWith('application/json')
    return { status: response.status, headers: response.headers, body: isJson ? JSON.parse(text) : text }
  }

  /** Somebody new who is signed in on a Computer of their own, without the story of sign-up. */
  function join(username: string): TestPerson {
    const person: Person = {
      id: randomUUID(),
      username,
      email: `${username}@example.com`,
      displayName: username,
      passwordHash: '',
      language: 'en',
      photo: null,
      emailConfirmedAt: new Date().toISOString(),
      letIn: true,
    }
    const computerId = randomUUID()
    service.store.insert(people, person)
    service.store.insert(computers, { id: computerId, personId: person.id, name: 'Test', lastSeenAt: null })
    return { id: person.id, computerId, token: startSession(service, person, { computerId }) }
  }

  /** A Page of this person, by its id. */
  async function makePage({ token }: TestPerson, name: string): Promise<string> {
    const { body } = await ask('POST', '/pages', {
      token,
      json: { name, colour: '#5b3fd9', timeZone: 'Europe/London' },
    })
    return String(fieldsOf(fieldsOf(body).page).id)
  }

  return {
    address,
    dataFolder,
    service,
    stop,
    ask,
    join,
    makePage,
    passTime(ms: number) {
      moved += ms
    },
    /** The mails that went out, the oldest first. */
    mails: () => {
      const outbox = pathOf(dataFolder, 'outbox')
      return readdirSync(outbox)
        .toSorted()
        .map(name => readFileSync(pathOf(outbox, name), 'utf8'))
    },
  }
}
