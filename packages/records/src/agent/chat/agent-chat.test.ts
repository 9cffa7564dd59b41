import { expect, test } from 'vitest'
import { defaultAiDefaults } from '../../accounts/ai-accounts.ts'
import type { ProposalCard } from '../../planning/proposal-card.ts'
import {
  type AgentChat,
  agentChatSummary,
  agentChatTitle,
  checkAgentMessage,
  closeOffUnanswered,
  isCardReplaced,
  mostRecentFirst,
  parseAgentContext,
  startAgentChat,
  withAgentMessage,
  withProposalDecision,
  withProposalYes,
} from './agent-chat.ts'
import { chatChoice, newChatChoice } from './agent-chat-choice.ts'
import { parseAgentChat } from './agent-chat-file.ts'

const AT = '2026-03-02T10:00:00.000Z'
const ROUND = { number: 1, questions: [{ ask: 'Which day?', suggestions: ['Monday', 'Friday'] }] }
const CARD: ProposalCard = {
  name: 'Soup of the day',
  goal: 'Show a soup',
  example: 'quote_picture',
  channels: [{ id: 'c1', platform: 'instagram', name: 'noa' }],
  cadence: [{ period: 'day', time: '09:00', channelTimes: [] }],
  autonomy: 'approve_first',
  endsOn: null,
  format: 'picture',
  picturesFrom: 1,
  picturesTo: 1,
  storyKind: 'picture',
  alsoStory: false,
  partDeclined: 'waiting',
}

function chatOf(stored: object): AgentChat {
  const read = parseAgentChat({ id: 'chat', ...stored })
  if (!read.ok) throw new Error(read.problems.join(' '))
  return read.value
}

test.each([
  ['  \n ', ['Type a message to send.']],
  ['a'.repeat(8001), ['A message can be 8,000 characters at most; this one is 8,001.']],
])('a message of %o is not sent', (typed, problems) => {
  expect(checkAgentMessage(typed)).toEqual({ ok: false, problems })
})

test.each([
  ['\n\r\n  Plan   my  week \n with soups', 'Plan my week'],
  [`${'a'.repeat(41)} ${'b'.repeat(18)}`, 'a'.repeat(41)],
  ['a'.repeat(60), 'a'.repeat(48)],
  ['🍲'.repeat(60), '🍲'.repeat(48)],
  [' ', 'New chat'],
])('a chat that begins with %j has a title', (text, title) => {
  expect(agentChatTitle(text)).toBe(title)
})

test('the first message of the Member names a chat, and no later one', () => {
  const first = { id: 'm1', role: 'person', text: 'Plan my week', at: '2026-03-02T10:01:00.000Z' } as const
  const second = { ...first, id: 'm2', text: 'Only Mondays', at: '2026-03-02T10:02:00.000Z' }
  const chat = withAgentMessage(withAgentMessage(startAgentChat({ id: 'chat', at: AT }), first), second)
  expect([chat.title, chat.updatedAt, chat.messages.length]).toEqual(['Plan my week', second.at, 2])
})

test('a question that Vellora was closed on is answered by saying so', () => {
  const asked = chatOf({ messages: [{ id: 'm1', role: 'person', text: 'Hello', at: AT }] })
  const closed = closeOffUnanswered(asked, { id: 'm2', at: AT })
  expect(closed.messages.at(-1)).toMatchObject({ role: 'agent', problem: true })
  expect(closeOffUnanswered(closed, { id: 'm3', at: AT })).toBe(closed)
})

test('a card is decided once', () => {
  const plan = { proposals: [CARD] }
  const chat = withAgentMessage(startAgentChat({ id: 'chat', at: AT }), {
    id: 'm1',
    role: 'agent',
    text: '',
    at: AT,
    plan,
  })
  const agreed = withProposalYes(chat, 'm1', 0)
  const made = agreed && withProposalDecision(agreed, 'm1', 0, { kind: 'accepted', pipelineId: 'pipe' })
  expect(made && agentChatSummary(made).pipelineIds).toEqual(['pipe'])
  expect(made && withProposalDecision(made, 'm1', 0, { kind: 'dropped' })).toBeUndefined()
  expect(agreed && withProposalYes(agreed, 'm1', 0)).toBeUndefined()
  expect(withProposalDecision(chat, 'm1', 1, { kind: 'dropped' })).toBeUndefined()
})

test('a changed plan takes the place of the open card of its name, or of the name that it had, until the Member passes on it', () => {
  const bread = { ...CARD, name: 'Bread of the day' }
  const renamed = { ...CARD, name: 'Ladle', replaces: 'soup of the Day' }
  const plans = [CARD, bread, { ...CARD, name: 'soup of the Day' }, renamed]
  const chat = plans.reduce(
    (before, card, n) =>
      withAgentMessage(before, {
        ...{ id: `m${n}`, role: 'agent', text: '', at: AT },
        plan: { proposals: [card] },
      }),
    startAgentChat({ id: 'chat', at: AT }),
  )
  const replacedIn = (now: AgentChat | undefined) => now?.messages.map(({ id }) => isCardReplaced(now, id, 0))
  expect(replacedIn(chat)).toEqual([true, false, true, false])
  const passedOn = withProposalDecision(chat, 'm3', 0, { kind: 'dropped' })
  expect(replacedIn(passedOn)).toEqual([true, false, false, false])
  const onBoth = passedOn && withProposalDecision(passedOn, 'm2', 0, { kind: 'dropped' })
  expect(replacedIn(onBoth)).toEqual([false, false, false, false])
})

test('a chat file reads as far as it is whole', () => {
  const chat = chatOf({
    account: 'other',
    model: 'opus --yes',
    effort: 'high',
    messages: [
      { id: 'm1', role: 'agent', text: '', at: AT, plan: { round: ROUND } },
      { id: 'm2', role: 'agent', text: 'no time' },
      { id: 'm3', role: 'person', text: 'Friday', at: AT, picks: [1], problem: true, fix: { pageId: 'p' } },
      { id: 'm4', role: 'person', text: 'Or Monday', at: AT, picks: [0] },
      { id: 'm5', role: 'agent', text: 'It failed.', at: AT, problem: true, plan: { round: ROUND } },
      null,
    ],
  })
  expect(chat).toMatchObject({ account: 'claude', effort: 'high', startedAt: AT, title: 'Friday' })
  expect(chat.model).toBeUndefined()
  expect(chat.messages).toEqual([
    { id: 'm1', role: 'agent', text: '', at: AT, plan: { round: ROUND } },
    { id: 'm3', role: 'person', text: 'Friday', at: AT, picks: [1] },
    { id: 'm4', role: 'person', text: 'Or Monday', at: AT },
    { id: 'm5', role: 'agent', text: 'It failed.', at: AT, problem: true },
  ])
  expect(parseAgentChat([]).ok).toBe(false)
  expect(parseAgentChat({ id: '../chat' }).ok).toBe(false)
})

test('a title that was cut with dots is made again', () => {
  const messages = [{ id: 'm1', role: 'person', text: 'Plan my week', at: AT }]
  expect(chatOf({ title: 'Plan my … ', messages }).title).toBe('Plan my week')
  expect(chatOf({ title: 'Plan my ...' }).title).toBe('Plan my')
  expect(chatOf({ title: 'Soups', messages }).title).toBe('Soups')
})

test('what the Member looks at is short, on one line, and of a screen', () => {
  expect(parseAgentContext({ section: '', pageId: 'page', fix: 'pipe' })).toBeUndefined()
  expect(
    parseAgentContext({ section: 'Pipe\u0000lines', scope: `${'a'.repeat(79)}🍲`, fix: 'pipe' }),
  ).toEqual({
    section: 'Pipe lines',
    scope: 'a'.repeat(79),
  })
})

test('the newest chats come first, whatever way their times are written', () => {
  const chats = ['2026-03-02T10:00:00+02:00', '2026-03-02T09:00:00Z'].map((updatedAt, index) => ({
    id: `c${index}`,
    title: 'Chat',
    updatedAt,
  }))
  expect(mostRecentFirst(chats).map(({ id }) => id)).toEqual(['c1', 'c0'])
})

test('a chat asks with a Model that is still offered', () => {
  const defaults = defaultAiDefaults()
  expect(newChatChoice({ ...defaults, account: 'codex' }, ['claude']).account).toBe('claude')
  const chosen = chatChoice({ account: 'claude', model: 'claude-fable-5-1', effort: 'gone' }, defaults)
  expect(chosen).toEqual({ account: 'claude', model: 'claude-fable-5-2', effort: 'high' })
  expect(chatChoice({ account: 'codex', model: 'opus' }, defaults).model).toBe('gpt-5-codex')
})
