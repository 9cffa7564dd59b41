/*
 * Checks how a goal becomes a name, how its length is held, and that answers naming another Page
 * are refused.
 */
import { expect, test } from 'vitest'
import { readWizardChannels } from '../channels/wizard-channels.ts'
import { checkFirstPipelineGoal, pipelineNameFromGoal, readMadePipeline } from './first-pipeline.ts'

// The cases cover a clause cut at a comma or a spaced dash, a hyphen inside a word that does not
// cut, and a control character turned into a space. In the last, the runner symbol takes two
// UTF-16 units and is left out whole, not halved.
test.each([
  ['daily tips for new runners, with a weekly recap', 'Daily tips for new runners'],
  ['night runs – every Friday', 'Night runs'],
  ['well-known trails - one a day', 'Well-known trails'],
  ['bread\u0007 and cake!\r\nsecond line', 'Bread  and cake'],
  ['...!?', 'First Pipeline'],
  [`${'word '.repeat(11)}wordwordword`, 'Word word word word word word word word word word word'],
  [`${'w'.repeat(59)}🏃 runs`, `W${'w'.repeat(58)}`],
])('the goal %j names its Pipeline %j', (goal, name) => {
  expect(pipelineNameFromGoal(goal)).toBe(name)
})

test('a goal is held to its length', () => {
  expect(checkFirstPipelineGoal(' g ')).toEqual({ ok: true, value: { goal: 'g', name: 'G' } })
  expect(checkFirstPipelineGoal('g'.repeat(501))).toEqual({ ok: false, rule: 'too_long' })
})

test('the wizard reads only what belongs to its Page', () => {
  const channel = { id: 'c1', pageId: 'p1', platform: 'x', name: '', state: 'connected', coverNote: '' }
  expect(readWizardChannels({ channels: [channel] }, 'p1')).toEqual({
    ok: true,
    value: [{ id: 'c1', platform: 'x', name: '', connected: true }],
  })
  // Channels are counted from 1 in the message, and one of another Page refuses the whole answer.
  expect(readWizardChannels({ channels: [channel, { ...channel, pageId: 'p2' }] }, 'p1')).toEqual({
    ok: false,
    problems: ["Channel 2 in the online service's answer is not a Channel of this Page."],
  })
  const pipeline = { id: 'l1', pageId: 'p2', name: 'Runs', goal: '' }
  expect(readMadePipeline({ pipeline }, 'p1')).toEqual({
    ok: false,
    problems: ['The online service answered with a Pipeline of another Page than the one asked for.'],
  })
})
