import { expect, test } from 'vitest'
import { followPushed } from './follow-pushed.ts'

test.each([
  [
    ['answer', 'push'],
    ['read', 'pushed'],
  ],
  [['push', 'answer'], ['pushed']],
  [
    ['fail', 'push'],
    ['unread', 'pushed'],
  ],
  [['push', 'fail'], ['pushed']],
  [['stop', 'answer', 'push'], []],
] as const)('after %j the window has shown %j', async (events, expected) => {
  const shown: string[] = []
  const read = Promise.withResolvers<string>()
  const listeners = new Set<(value: string) => void>()
  const onChange = (listener: (value: string) => void) => {
    listeners.add(listener)
    return () => listeners.delete(listener)
  }
  const happen = {
    stop: followPushed({ read: () => read.promise, onChange, ifUnread: 'unread' }, value =>
      shown.push(value),
    ),
    answer: () => read.resolve('read'),
    fail: () => read.reject(new Error('No answer.')),
    push() {
      for (const listener of listeners) listener('pushed')
    },
  }
  for (const event of events) await Promise.resolve(happen[event]())
  expect(shown).toEqual(expected)
})
