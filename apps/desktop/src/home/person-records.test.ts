import type { SessionState } from '@vellora/records/people/session-state.ts'
import { expect, test } from 'vitest'
import {
  createBellSeenKeeper,
  createFirstRunKeeper,
  createGuidesKeeper,
  createPageChoiceKeeper,
} from './person-records.ts'

const ANA: SessionState = {
  phase: 'signed_in',
  user: {
    id: 'ana',
    username: 'ana',
    email: 'a@b.c',
    emailConfirmedAt: null,
    displayName: 'Ana',
    photo: null,
  },
  computer: { id: 'c1', name: 'Desk' },
}

function parts() {
  let stored: unknown
  return {
    session: { state: () => ANA },
    store: {
      read: async () => stored,
      write: async (value: unknown) => {
        stored = value
      },
    },
  }
}

test('what the window sends is kept as it reads, and not at all when it does not', async () => {
  const firstRun = createFirstRunKeeper(parts())
  await firstRun.keep({ step: 'done', route: 'other', skipped: ['pipeline', 'ai', 'ai'], pipelineId: 'p1' })
  await firstRun.keep({ step: 'elsewhere' })
  expect(await firstRun.read()).toEqual({ step: 'done', route: 'own', skipped: ['ai', 'pipeline'] })

  const guides = createGuidesKeeper(parts())
  await guides.keep({ seen: ['home', 'x'.repeat(41)] })
  expect(await guides.read()).toEqual({ seen: ['home'], showOnNewScreens: true })

  const pageChoice = createPageChoiceKeeper(parts())
  await pageChoice.remember({ kind: 'page' })
  expect(await pageChoice.read()).toBeUndefined()
})

test('a seen list holds 500 keys of at most 200 characters, each once', async () => {
  const bellSeen = createBellSeenKeeper(parts())
  expect(await bellSeen.read()).toEqual([])
  const keys = Array.from({ length: 600 }, (_, number) => `key ${number}`)
  await bellSeen.keep(['', 'x'.repeat(201), 'key 0', ...keys])
  expect(await bellSeen.read()).toEqual(keys.slice(0, 500))
})
