import { expect, test } from 'vitest'
import { agentWritingText, choicesHistoryLine, readChoiceSet, readChoices } from './chat-choices.ts'

function block(value: unknown) {
  return `<vellora-choices>${typeof value === 'string' ? value : JSON.stringify(value)}</vellora-choices>`
}

const TWO = { lead: ' Pick\none ', options: [{ title: 'Waves', why: 'Calm.' }, { title: 'Boards' }] }
const TWO_READ = {
  lead: 'Pick one',
  options: [
    { title: 'Waves', why: 'Calm.' },
    { title: 'Boards', why: '' },
  ],
}

test.each([
  [
    'two sets',
    `Hi\n${block(TWO)}\n${block(TWO)}`,
    'Hi\n\nPick one\n\n- **Waves** — Calm.\n- **Boards**',
    TWO_READ,
  ],
  ['a set in a code fence', block(`\`\`\`json\n${JSON.stringify(TWO)}\n\`\`\``), '', TWO_READ],
  [
    'a single idea',
    `Hi ${block({ options: [{ title: 'Waves', why: 'Calm.' }] })}`,
    'Hi \n\n- **Waves** — Calm.',
  ],
  ['words for a block', `Hi ${block('No ideas')} there`, 'Hi \n\nNo ideas\n\n there'],
  ['a block that stopped', 'Hi <vellora-choices>{"lead":"Pick', 'Hi'],
  ['no block', 'Hi', 'Hi'],
])('a reply with %s is shown whole', (_, reply, text, choices?: unknown) => {
  expect(readChoices(reply)).toEqual({ text, ...(choices ? { choices } : {}) })
})

test('a chat that offers no ideas drops them', () => {
  expect(readChoices(`Hi ${block(TWO)}there`, { ideas: false })).toEqual({ text: 'Hi there' })
})

test('in a chat with a Format, ideas are of that Format and for its platforms', () => {
  const option = {
    title: 'A',
    format: 'reel',
    pictures: 6,
    platforms: ['YouTube', ' instagram', 'instagram', 'myspace'],
  }
  const { choices } = readChoices(
    block({ options: [option, { title: 'B', format: 'reel', pictures: 99 }] }),
    {
      format: 'picture',
    },
  )
  expect(choices?.options).toEqual([
    { title: 'A', why: '', format: 'picture', pictures: 6, platforms: ['instagram'] },
    { title: 'B', why: '', format: 'picture' },
  ])
})

test('the first five different ideas are kept', () => {
  const options = ['a', 'A', 'constructor', 'c', '', 'd', 'e', 'f'].map(title => ({ title }))
  expect(readChoiceSet({ options })?.options.map(({ title }) => title)).toEqual([
    'a',
    'constructor',
    'c',
    'd',
    'e',
  ])
  expect(readChoiceSet({ options: options.slice(0, 2) })).toBeUndefined()
})

test.each([
  ['Some words <vellora', 'Some words'],
  ['Some words <', 'Some words'],
  ['Some words <b', 'Some words <b'],
  ['Some <b>words</b> <vellora-plan>{"round"', 'Some <b>words</b>'],
  ['A <vellora-build-again>{}</vellora-build-again> <vellora-choices>', 'A'],
])('of %j, "%s" is shown while it is written', (reply, text) => {
  expect(agentWritingText(reply)).toBe(text)
})

test('the chat so far says what was offered', () => {
  const options = [
    {
      title: 'Waves',
      why: 'Calm.',
      format: 'picture',
      pictures: 6,
      length: '30 s',
      platforms: ['x', 'tiktok'],
    },
    { title: 'Boards', why: '' },
  ] as const
  expect(choicesHistoryLine({ lead: 'Pick', options })).toBe(
    '[Options offered: Pick\n1. Waves — Calm. (Picture · 6; 30 s; X, TikTok)\n2. Boards]',
  )
})
