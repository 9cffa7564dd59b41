import { channel, postSheet } from '@vellora/records/agent/fixtures/post-sheet.ts'
import type { PostChannel } from '@vellora/records/posts/post-channels.ts'
import { expect, test } from 'vitest'
import { choiceLines } from './choice-lines.ts'

const skipped = { state: 'skipped', skipReason: 'login_expired' } as const

test.each<[string, Partial<PostChannel>, 'scheduled' | 'publishing' | 'failed', boolean]>([
  ['is connected', { login: 'connected' }, 'scheduled', true],
  ['has to be connected again', { login: 'login_expired' }, 'scheduled', false],
  ['has to be, and comes after the others', { login: 'login_expired' }, 'publishing', false],
  ['was skipped', { ...skipped, login: 'login_expired' }, 'failed', false],
  ['was skipped, and waits for "Publish now"', { ...skipped, login: 'connected' }, 'failed', true],
])("a Post's choices are named only where it goes: a Channel that %s", (_, how, state, isNamed) => {
  const channels = [{ ...channel, choices: { aiMadeLabel: true }, ...how }]
  expect(choiceLines({ ...postSheet, state }, channels)).toHaveLength(isNamed ? 1 : 0)
})
