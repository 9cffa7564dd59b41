/*
 * Tests the window's bridge over a fake host, without a real window. `apiOver` records what the
 * bridge asks of the app and lets a test push messages the other way, before or after the page
 * starts to listen. The last test compares the bridge's operations with the lists of agent
 * actions.
 */
import { CHANGES } from '@vellora/records/actions/action-list-changes.ts'
import { READS } from '@vellora/records/actions/action-list-reads.ts'
import { NEVER_THE_AGENTS, NOT_MOVED_YET } from '@vellora/records/actions/action-list-waiting.ts'
import { expect, test } from 'vitest'
import { createListeners } from '../base/listeners.ts'
import type { BridgeHost } from '../runtime/runtime.ts'
import { api } from './api.ts'

function apiOver(...pageArguments: string[]) {
  const asked: unknown[][] = []
  const channels = new Map<string, ReturnType<typeof createListeners<[unknown]>>>()
  // Makes a channel on first use, from either side, so a push before anybody listens is simply
  // lost unless the bridge itself was listening.
  const channel = (name: string) => {
    const listeners = channels.get(name) ?? createListeners<[unknown]>()
    channels.set(name, listeners)
    return listeners
  }
  const host: BridgeHost = {
    platform: 'linux',
    pageArguments,
    invoke: async (...request) => void asked.push(request),
    listen: (name, listener) => channel(name).add(listener),
    pathOfFile: () => '',
    expose: () => {},
  }
  return { api: api(host), asked, push: (name: string, message?: unknown) => channel(name).emit(message) }
}

test.each([
  [['--vellora-language=he'], 'he'],
  [['--vellora-language=en'], 'en'],
  [['--vellora-language=', 'he'], 'en'],
  [[], 'en'],
])('a window started with %j speaks %s', (pageArguments, language) => {
  // Without a language argument the window falls back to English.
  expect(apiOver(...pageArguments).api.language).toBe(language)
})

test('the bridge answers about unsaved changes only while the page does not listen', () => {
  const { api, asked, push } = apiOver()
  const received: unknown[] = []
  push('unsaved:ask', { id: 1 })
  const stops = [1, 2].map(() => api.unsaved.onAsk(question => received.push(question.id)))
  stops[0]?.()
  // Removing the same listener twice must count once. Otherwise the bridge would think the page
  // had stopped listening and answer question 2 itself, although the second listener is still
  // there.
  stops[0]?.()
  push('unsaved:ask', { id: 2 })
  stops[1]?.()
  push('unsaved:ask', { id: 3 })
  expect(received).toEqual([2])
  expect(asked).toEqual([
    ['unsaved:answer', 1, 'nothing'],
    ['unsaved:answer', 3, 'nothing'],
  ])
})

test('the menu asks only for screens that the window knows', () => {
  const { api, push } = apiOver()
  const received: unknown[] = []
  api.menu.onAsk(ask => received.push(ask))
  // Neither an unknown screen nor a missing one reaches the page; only "settings" does.
  for (const ask of ['home', undefined, 'settings']) push('menu:ask', ask)
  expect(received).toEqual(['settings'])
})

test('what the menu asked before the page listened is heard once', () => {
  const { api, push } = apiOver()
  const received: unknown[] = []
  push('menu:ask', 'settings')
  // Listens and stops at once, so the early ask has to be delivered during `onAsk` itself. The
  // second listener then shows that it is not delivered again.
  api.menu.onAsk(ask => received.push(ask))()
  api.menu.onAsk(ask => received.push(ask))
  expect(received).toEqual(['settings'])
})

test('each operation has its place on the list of what the agent may do', () => {
  const namesIn = (group: object): readonly string[] =>
    Object.entries(group).flatMap(([name, member]) => {
      // Nested groups give dotted names, such as `unsaved.onAsk`; plain values like `language` are
      // no operations and are left out.
      if (typeof member === 'object') return namesIn(member).map(inner => `${name}.${inner}`)
      return typeof member === 'function' ? [name] : []
    })
  const operations = namesIn(apiOver().api)
  const listed = new Set(
    [...READS, ...CHANGES, ...NOT_MOVED_YET, ...NEVER_THE_AGENTS].flatMap(({ calls }) => calls),
  )
  // Filtering, rather than comparing counts, makes a failure name the operations that are on none
  // of the four lists.
  expect(operations.filter(name => !listed.has(name))).toEqual([])
})
