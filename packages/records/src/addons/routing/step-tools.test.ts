/*
 * Checks the readers of step tools and the check of them against a Recipe's steps, all from one
 * valid sample. Each refused case spoils one part of that sample and expects one exact sentence,
 * so a reworded problem or a second problem for the same fault fails here. The list tests then
 * cover what a single tool cannot show: the limit of 20, repeated steps and steps that the Recipe
 * lacks.
 */
import { expect, test } from 'vitest'
import { checkStepTools, readOneStepTool, readStepTool, readStepTools, type StepTool } from './step-tools.ts'

const voice: StepTool = {
  stepId: 'voice',
  step: 'voice',
  need: { words: 'A calm voice', hebrew: false },
  tool: 'chatterbox',
  toolName: 'Chatterbox',
  cost: 'free',
  standIn: 'kokoro',
  standInName: 'Kokoro voice',
  reason: 'Chatterbox scores 4 of 5 for a calm voice.',
  by: 'vellora',
}

test('a step tool is read without what does not belong to it', () => {
  // Unknown keys must be dropped at both levels, at the top and inside need; a reader that passed
  // the object through would fail the comparison with voice.
  const read = readStepTool({ ...voice, extra: 1, need: { ...voice.need, step: 'voice' } }, 0)
  expect(read).toEqual({ ok: true, value: voice })
})

// Most rows sit just past a rule: 81 letters where TOOL_ID ends at 80, a reason with one space
// after it, and toString, which any plain object inherits and which must not count as a kind of
// step.
test.each<[unknown, string]>([
  [{ ...voice, stepId: 'Voice/1' }, 'names a step that is not a plain folder name.'],
  [{ ...voice, step: 'toString' }, 'is for a kind of step Vellora does not have.'],
  [
    { ...voice, need: { words: 'A calm voice' } },
    'has no need of 1 to 80 characters and a yes or no for Hebrew.',
  ],
  [{ ...voice, tool: 'a'.repeat(81) }, 'has a tool that is not an id.'],
  [{ ...voice, standIn: '../kokoro' }, 'has a Stand-in that is not an id.'],
  [{ ...voice, toolName: ' ' }, 'has a tool or Stand-in with no name.'],
  [{ ...voice, cost: 'cheap' }, 'has a cost that is not free, on your plan or paid.'],
  [{ ...voice, reason: `${voice.reason} ` }, 'has no reason of up to 300 characters.'],
  [{ ...voice, by: undefined }, 'does not say whether Vellora or a Member decided it.'],
  [[voice], 'is not an object.'],
])('a step tool with something wrong is refused: %#', (value, problem) => {
  // Places count from 0 and sentences from 1, so place 2 reads as Step tool 3.
  expect(readStepTool(value, 2)).toEqual({ ok: false, problems: [`Step tool 3 ${problem}`] })
  expect(readOneStepTool(value)).toEqual({ ok: false, problems: [`The step's tool ${problem}`] })
})

test('a Recipe has one tool for a step, and not more than 20', () => {
  // Every tool needs its own stepId, as the reader refuses a second tool for the same step.
  const tools = Array.from({ length: 20 }, (_, place) => ({ ...voice, stepId: `voice-${place}` }))
  expect(readStepTools(tools)).toEqual({ ok: true, value: tools })
  // The length is checked before any item is read, so the null in place 21 adds no problem of its
  // own.
  expect(readStepTools([...tools, null])).toEqual({
    ok: false,
    problems: ['A Recipe has at most 20 steps with a tool.'],
  })
  expect(readStepTools([voice, voice])).toEqual({
    ok: false,
    problems: ['The step "voice" has more than one tool.'],
  })
  expect(checkStepTools([voice], [{ id: 'music' }])).toEqual([
    'The tool of the step "voice" is for a step the Recipe does not have.',
  ])
})
