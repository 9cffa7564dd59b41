/*
 * Builds small chats and screens, hands them to agentChatPrompt or agentAccessLine, and compares
 * exact pieces of the returned text. The cases follow the parts of that text: the chat so far, the
 * screen, the access and the clock. The helper functions inside the tests vary one input, so that
 * a changed result can be traced to it.
 */
import { expect, test } from 'vitest'
import { QUOTED_NOTE } from '../../core/agent-quoted.ts'
import { type AgentMessage, parseAgentContext } from './agent-chat.ts'
import { agentAccessLine, agentChatPrompt } from './agent-prompt.ts'

/**
 * Messages can share one id and one time because the prompt is built from role, text and what
 * stands beside the text.
 */
const AT = '2026-03-02T10:00:00.000Z'
const person = (text: string): AgentMessage => ({ id: 'm', role: 'person', text, at: AT })

test('the chat so far goes along as far as there is room, its newest message always', () => {
  // With its "Person: " label this line has 50,008 characters, and "Person: Hello" brings the sum
  // to 50,021. AGENT_HISTORY_MAX has to stay below that sum for the older message to fall out.
  const long = person('a'.repeat(50_000))
  const asked = (earlier: readonly AgentMessage[]) =>
    agentChatPrompt({ earlier, message: 'And now?', language: 'en' })
  expect(asked([long])).toContain(`Earlier in this chat:\n\nPerson: ${long.text}\n`)
  // Lengths are summed from the newest line back. The long one is over the limit but exempt as the
  // last, so the cut falls on "Hello".
  expect(asked([person('Hello'), long])).toContain('Earlier in this chat (older messages are left out):')
  expect(asked([person('Hello'), long])).not.toContain('Hello')
})

test('problems and silent answers are no part of the chat so far, but offered ideas are', () => {
  const agent = { id: 'm', role: 'agent', at: AT } as const
  const prompt = agentChatPrompt({
    earlier: [
      { ...agent, text: 'It failed.', problem: true },
      { ...agent, text: '', plan: { askFormat: true } },
      {
        ...agent,
        text: '',
        choices: {
          lead: 'Ideas',
          options: [
            { title: 'Soup', why: '' },
            { title: 'Bread', why: '' },
          ],
        },
      },
    ],
    message: 'The first',
    language: 'en',
  })
  // The choices follow the heading directly, which shows that the failed answer and the one with
  // just a plan left no line behind.
  expect(prompt).toContain('Earlier in this chat:\n\nAgent: [Options offered: Ideas\n1. Soup\n2. Bread]')
})

test('the agent reads what Vellora refused, also where it wrote nothing itself', () => {
  const refusal = { kind: 'refusal', why: 'never', sentence: 'Only you can sign out.' } as const
  const earlier = [
    person('Sign me out'),
    { id: 'm', role: 'agent', at: AT, text: '', shown: [refusal] } as const,
  ]
  expect(agentChatPrompt({ earlier, message: 'Why?', language: 'en' })).toContain(
    'Person: Sign me out\n\nAgent: [Vellora refused it: ⟦Only you can sign out.⟧]',
  )
})

test('the note on quoted words stands once beside the screen and the access', () => {
  const access = { access: 'editor', pageName: 'Noa cooks' } as const
  const asked = (scope: string) =>
    agentChatPrompt({
      earlier: [],
      context: { section: 'Library', scope, pageId: 'page' },
      message: 'Tidy up',
      language: 'en',
      access,
    }).split('\n\n---\n\n')
  const line = agentAccessLine(access, 'en')
  // Part 0 is the language line, and an empty chat adds no part, so parts 1 and 2 are the screen
  // and the access. With an empty scope nothing on the screen line is quoted, and the note moves
  // to the access line.
  expect(asked('').slice(1, 3)).toEqual([
    'The Member is now looking at: Library (the Page with id page)',
    `${line} ${QUOTED_NOTE}`,
  ])
  expect(asked('Soups').slice(1, 3)).toEqual([
    `The Member is now looking at: Library · ⟦Soups⟧ (the Page with id page). ${QUOTED_NOTE}`,
    line,
  ])
})

test('the agent is told the time, the Page’s too where it is another, and the Pipeline that is open', () => {
  const told = (timeZone: string) =>
    agentChatPrompt({
      earlier: [],
      context: parseAgentContext({
        section: 'Pipelines',
        scope: 'Noa cooks',
        pipeline: { id: 'pipe', name: 'Soup\n⟧' },
      }),
      message: 'Pause this one',
      language: 'en',
      access: { access: 'editor', pageName: 'Noa cooks', timeZone },
      clock: { now: Date.parse('2026-12-30T23:30:00Z'), timeZone: 'Europe/London' },
    })
  // The leading line break shows that the time shares a part with the language line. Equal
  // readings on both clocks give one time; Tokyo, nine hours ahead, is already at 08:30 on
  // Thursday.
  expect(told('Europe/London')).toContain('\nIt is Wednesday 2026-12-30, 23:30 on the Member')
  expect(told('Asia/Tokyo')).toContain(
    "(Europe/London), and Thursday 2026-12-31, 08:30 on the Page's clock (Asia/Tokyo).\n",
  )
  // A line break in the name becomes a space and its closing mark a plain bracket, so a name
  // cannot end its own quotation early.
  expect(told('Asia/Tokyo')).toContain('· ⟦Noa cooks⟧. The Pipeline ⟦Soup ]⟧ (id pipe) is open there. Words')
})

test('a Viewer is refused in their own language, with the Page quoted', () => {
  // The Page's name is quoted before it goes into the refusal, so the marks end up inside the
  // Hebrew sentence while the instruction around it stays English.
  const line = agentAccessLine({ access: 'viewer', pageName: 'Noa' }, 'he')
  expect(line).toContain('"רק עורכים ומנהלים יכולים להעביר קבצים. אתה צופה ב-⟦Noa⟧."')
})
