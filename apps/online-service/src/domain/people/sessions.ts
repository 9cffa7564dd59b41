import { randomUUID } from 'node:crypto'
import { type RowOf, type Store, table } from '../../base/database.ts'
import { isDiskFull } from '../../base/disk-full.ts'
import { hashToken, newToken } from '../../base/secrets.ts'
import type { Service } from '../../base/service-context.ts'
import type { Person } from './people.ts'

const USE_NOTED_EVERY_MS = 60_000

/** A person's Computers stay known after a sign-out, so that the next one finds them again. */
export const computers = table('computers', {
  id: 'text',
  personId: 'text',
  name: 'text',
  lastSeenAt: 'text?',
})
export type Computer = RowOf<typeof computers>

/** Where several people sign in on one machine, each has a Computer of their own there. `machine` is the first one's id. */
export const sharedMachines = table('sharedMachines', { computerId: 'text', machine: 'text' })

/** A session has a Computer or is a phone's own. */
export const sessions = table('sessions', {
  id: 'text',
  tokenHash: 'text',
  personId: 'text',
  computerId: 'text?',
  phoneName: 'text?',
  phonePlatform: 'text?',
  phoneWay: 'text?',
  /** The Computer whose own browser shows the Phone page, where the phone is none. */
  browserOf: 'text?',
  startedAt: 'text',
  lastUsedAt: 'text',
})
export type Session = RowOf<typeof sessions>

/** The one code by which a person may sign a phone in just now. */
export const phoneCodes = table('phoneCodes', {
  personId: 'text',
  codeHash: 'text',
  expiresAt: 'number',
  /** The session that asked for it. */
  sessionId: 'text?',
})

/** Computers that do not make Posts for a Page; at first every Computer does. */
export const makingOff = table('makingOff', { computerId: 'text', pageId: 'text' })

export const SESSION_TABLES = `
  CREATE TABLE computers (
    id TEXT PRIMARY KEY,
    personId TEXT NOT NULL REFERENCES people (id) ON DELETE CASCADE,
    name TEXT NOT NULL,
    lastSeenAt TEXT
  ) STRICT;
  CREATE TABLE sessions (
    id TEXT PRIMARY KEY,
    tokenHash TEXT NOT NULL UNIQUE,
    personId TEXT NOT NULL REFERENCES people (id) ON DELETE CASCADE,
    computerId TEXT REFERENCES computers (id) ON DELETE CASCADE,
    phoneName TEXT,
    phonePlatform TEXT,
    phoneWay TEXT,
    startedAt TEXT NOT NULL,
    lastUsedAt TEXT NOT NULL
  ) STRICT;
  CREATE TABLE phoneCodes (
    personId TEXT PRIMARY KEY REFERENCES people (id) ON DELETE CASCADE,
    codeHash TEXT NOT NULL,
    expiresAt INTEGER NOT NULL
  ) STRICT;
`

/** Whoever was signed out does not come back in by a code of theirs. */
export const CODES_END_WITH_SESSIONS = `
  ALTER TABLE phoneCodes ADD COLUMN sessionId TEXT REFERENCES sessions (id) ON DELETE CASCADE;
`

export const SHARED_MACHINE_TABLE = `
  CREATE TABLE sharedMachines (
    computerId TEXT PRIMARY KEY REFERENCES computers (id) ON DELETE CASCADE,
    machine TEXT NOT NULL
  ) STRICT;
`

export const PHONES_IN_BROWSERS = `
  ALTER TABLE sessions ADD COLUMN browserOf TEXT REFERENCES computers (id) ON DELETE SET NULL;
`

/** The sessions of each Computer are counted whenever a Page's Computers are listed. */
export const SESSIONS_BY_COMPUTER = 'CREATE INDEX sessionsOfComputer ON sessions (computerId);'

type Device =
  | { readonly computerId: string }
  | {
      readonly phoneName: string
      readonly phonePlatform: string
      readonly phoneWay: string
      readonly browserOf?: string | null
    }

/** Opens a session and returns its token, which is kept nowhere. */
export function startSession({ store, now }: Service, person: Person, device: Device): string {
  const token = newToken()
  const at = new Date(now()).toISOString()
  const noDevice = { computerId: null, phoneName: null, phonePlatform: null, phoneWay: null, browserOf: null }
  const session = {
    id: randomUUID(),
    tokenHash: hashToken(token),
    personId: person.id,
    startedAt: at,
    lastUsedAt: at,
  }
  store.insert(sessions, { ...session, ...noDevice, ...device })
  return token
}

/** The session that a token opens. */
export function sessionOf({ store, now }: Service, token: string): Session | undefined {
  const session = store.find(sessions, { tokenHash: hashToken(token) })
  if (session && now() - Date.parse(session.lastUsedAt) > USE_NOTED_EVERY_MS) {
    try {
      store.change(sessions, { id: session.id }, { lastUsedAt: new Date(now()).toISOString() })
    } catch (error) {
      // People can go on reading while the disk is full.
      if (!isDiskFull(error)) throw error
    }
  }
  return session
}

/** The id by which all Computers on a Computer's machine know each other. */
export function machineOf(store: Store, computerId: string): string {
  return store.find(sharedMachines, { computerId })?.machine ?? computerId
}

/** A person's own Computer on the machine where this one is, which may be somebody else's. */
export function ownComputer(store: Store, personId: string, computerId: string | null): Computer | undefined {
  const machine = computerId === null ? undefined : machineOf(store, computerId)
  return store.list(computers, { personId }).find(({ id }) => machineOf(store, id) === machine)
}

/** Ends sessions and whatever they follow. Returns how many there were. */
export function endSessions({ store, live }: Service, ended: readonly Session[]): number {
  for (const { id } of ended) {
    store.remove(sessions, { id })
    live.end({ sessionId: id })
  }
  return ended.length
}
