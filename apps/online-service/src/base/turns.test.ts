import { Socket } from 'node:net'
import { expect, test } from 'vitest'
import { createTurns } from './turns.ts'

const PACE = { error: 'too_many_attempts', free: 0, withinMs: 60_000, growsMs: 20, mostMs: 20, places: 4 }

test('another account keeps nobody from their turn, however many senders it makes up', async () => {
  const turns = createTurns(Date.now)
  const take = (account: string, sender: string) =>
    turns.take(PACE, 'noa', { request: { socket: new Socket() }, account, sender })
  const flood = (from: number) =>
    Array.from({ length: 60 }, (_, place) => take('other', `${from + place}`).catch(() => 'refused'))
  const all = [...flood(0), take('noa', 'this machine'), ...flood(100)]
  expect(await all[60]).toBeTypeOf('function')
  expect(await Promise.all(all)).toContain('refused')
})
