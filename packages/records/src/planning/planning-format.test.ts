import { expect, test } from 'vitest'
import { type FormatMessage, type FormatStage, formatLine, planningFormat } from './planning-format.ts'

const ASKS: FormatMessage = { role: 'agent', text: 'First things first.', plan: { askFormat: true } }

const ROUND: FormatMessage = {
  role: 'agent',
  text: 'One question first.',
  plan: { round: { number: 1, questions: [{ ask: 'How often?', suggestions: ['Daily', 'Weekly'] }] } },
}

function said(text: string): FormatMessage {
  return { role: 'person', text }
}

function settled(format: Extract<FormatStage, { stage: 'chosen' }>['format']): FormatStage {
  return { stage: 'chosen', format }
}

test.each([
  ['a wish for no Format', [said('Something nice')], { stage: 'unasked' }],
  ['a word of another', [said('Something surreel')], { stage: 'unasked' }],
  ['a carousel', [said('A Carousel of my boards')], settled('picture')],
  ['two Formats', [said('A carousel'), said('or a reel')], { stage: 'unasked' }],
  ['a word for another in a plan', [said('A reel'), ROUND, said('with our quote cards')], settled('reel')],
  ['a word for another in a launch film', [said('A demo video'), ROUND, said('no reel')], settled('film')],
  ['a launch video', [said('A launch video for my app')], settled('film')],
  ['a Hebrew reel', [said('תעשה לי ריל')], settled('reel')],
  ['a Hebrew word with a reel in it', [said('לחם ריליש')], { stage: 'unasked' }],
  ['an answer', [said('A carousel'), ASKS, said(' REEL\n')], settled('reel')],
  ['an answer with a full stop', [ASKS, said('Picture.')], settled('picture')],
  ['an answer in more words', [ASKS, said('reels please')], { stage: 'asked' }],
  ['a question asked again', [ASKS, said('reel'), ASKS], { stage: 'asked' }],
  ['a question that failed', [{ ...ASKS, problem: true }, said('reel')], settled('reel')],
] as const)('the Format after %s', (_, messages, stage) => {
  expect(planningFormat(messages)).toEqual(stage)
})

test('the agent is told which Channels can take the Format', () => {
  const instagram = { platform: 'instagram' } as const
  const film = formatLine(settled('film'), [instagram, { platform: 'youtube' }, instagram])
  expect(film).toContain('It can post to Channel 2, and not to Instagram; ')
  expect(film).toContain('only from these Examples: launch_film; or it copies')
  expect(formatLine(settled('film'), [instagram])).toContain('connect one that can (YouTube or X)')
  expect(formatLine(settled('reel'), [instagram, instagram])).toContain('It can post to Channels 1 and 2; ')
})
