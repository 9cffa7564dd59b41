import type { AnyShownChange } from '@vellora/records/agent/changes/agent-changes.ts'
import { type AgentMessage, startAgentChat } from '@vellora/records/agent/chat/agent-chat.ts'
import type { AgentChatState, AgentWriting } from '@vellora/records/agent/chat/agent-chat-state.ts'
import { expect, test } from 'vitest'
import { NO_MEMORY, remembered, splitAtCards } from './chat-log-memory.ts'
import { PACING_START, paceStep } from './paced-text.ts'
import { withUnchangedKept } from './use-chat-state.ts'

const SETTINGS = { lagMs: 300, leastPace: 90, jump: 600, fadeMs: 150 }
const CARD: AnyShownChange = {
  kind: 'change',
  id: 'card',
  action: 'remove_page_logo',
  pageId: '',
  what: { id: '', name: '' },
}

function stateOf(
  id: string,
  texts: readonly string[],
  writing?: Omit<AgentWriting, 'chatId'>,
): AgentChatState {
  const messages = texts.map(
    (text, index): AgentMessage => ({ id: `m${index}`, at: '', role: 'agent', text }),
  )
  return {
    phase: 'ready',
    chats: [],
    account: { name: 'claude', state: 'ready' },
    choice: { account: 'claude', model: 'opus', effort: 'high' },
    current: { ...startAgentChat({ id, at: '' }), messages },
    writing: writing && { ...writing, chatId: id },
  }
}

test.each([
  { what: 'too much left shows at once', left: 601, complete: true, frameMs: 10, written: 601 },
  { what: 'the rest runs down within the lag', left: 600, complete: true, frameMs: 10, written: 20 },
  { what: 'the last letters keep the least pace', left: 10, complete: true, frameMs: 10, written: 0.9 },
  { what: 'a stalled frame bursts nothing out', left: 900, complete: false, frameMs: 5000, written: 150 },
  { what: 'words that got shorter are followed', left: -20, complete: false, frameMs: 10, written: -20 },
])('pacing: $what', ({ left, complete, frameMs, written }) => {
  const { shown } = paceStep(
    { ...PACING_START, shown: 50, at: 0 },
    'a'.repeat(50 + left),
    frameMs,
    complete,
    SETTINGS,
  )
  expect(shown - 50).toBeCloseTo(written)
})

test('the words before the first change card are remembered for the kept reply, until another chat opens', () => {
  const memory = [
    stateOf('a', ['ask'], { text: 'Moving' }),
    stateOf('a', ['ask'], { text: 'Moving it.', changes: [CARD] }),
    stateOf('a', ['ask'], { text: 'Moving it.\n\nDone.', changes: [CARD] }),
    stateOf('a', ['ask', 'Moving it.\n\nDone.']),
    stateOf('a', ['ask', 'Moving it.\n\nDone.', 'ask'], { text: '' }),
  ].reduce(remembered, NO_MEMORY)
  expect(memory).toMatchObject({ openedCount: 0, streamedIds: ['m1'], before: undefined })
  expect([...memory.beforeOf]).toEqual([['m1', 'Moving it.']])
  expect(remembered(memory, stateOf('b', ['x', 'y']))).toEqual({ ...NO_MEMORY, chatId: 'b', openedCount: 2 })
})

test.each([
  ['Moving it.\n\nDone.', 'Moving it.', 'Moving it.', 'Done.'],
  ['Moving **it** now.\nDone.', 'Moving **i', 'Moving **it** now.', 'Done.'],
  ['Done.', '', '', 'Done.'],
  ['Done.', 'Let me look.', '', 'Done.'],
])('%j is split at cards that came after %j', (words, before, above, under) => {
  expect(splitAtCards(words, before)).toEqual({ above, under })
})

test('a push keeps the messages that did not change, and their list when none did', () => {
  const last = stateOf('a', ['one', 'two'])
  const kept = (texts: readonly string[]) => withUnchangedKept(last, stateOf('a', texts)).current?.messages
  expect(kept(['one', 'two'])).toBe(last.current?.messages)
  expect(kept(['one', 'TWO'])?.map((message, index) => message === last.current?.messages[index])).toEqual([
    true,
    false,
  ])
  expect(kept(['one'])).toHaveLength(1)
})
