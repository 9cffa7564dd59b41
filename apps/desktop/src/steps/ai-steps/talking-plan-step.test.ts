import { expect, test } from 'vitest'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { mediaFolder } from '../../runner/fixtures/test-media.ts'
import { testStep } from '../../runner/fixtures/test-recipe.ts'
import type { StepExecutor } from '../../runner/run-types.ts'
import { talkingPlanAi } from './talking-plan-step.ts'

const TOPICS = [{ word: 5, icon: 'pizza', what: 'a pizza' }]
const GOOD = { keep: { from: 0, to: 9 }, cut: [], key: [], topics: TOPICS, hook: 'Listen', more: [] }
const SPELLED = { ...GOOD, spelling: [] }
const BAD = { ...SPELLED, key: [99] }

async function planning(answers: readonly object[], { count = 10, snap = {}, settings = {} } = {}) {
  const post = await mediaFolder()
  const words = Array.from({ length: count }, (_, n) => ({ word: `w${n}`, start: n / 2, end: n / 2 + 0.4 }))
  await post.write('words.json', words)
  const prompts: string[] = []
  const sessions: unknown[] = []
  const ai: StepExecutor = ({ prompt = '' }, { resume }) => {
    sessions.push(resume?.id)
    return post.write('plan.json', answers[prompts.push(prompt) - 1])
  }
  const step = testStep('plan', 'ai', {
    settings: { talking: 'plan', ...settings },
    reads: ['words.json'],
    writes: 'plan.json',
  })
  const resume = { account: 'claude', id: 'earlier' } as const
  const plan = post.run(talkingPlanAi({ ai, ...snap }), step, { resume }).then(() => post.json('plan.json'))
  return { plan, prompts, sessions }
}

test.each([
  ['breaks a rule', [BAD, SPELLED], 'Key word 99 is not a kept word.'],
  ['has no spelling, and the second is worse', [GOOD, BAD], 'spelling is missing'],
])('when the first plan %s, the AI is told so once and the good plan is used', async (_, answers, flaw) => {
  const { plan, prompts, sessions } = await planning(answers)
  expect(await plan).toEqual(SPELLED)
  // One that is carried on would not be told.
  expect(sessions).toEqual(['earlier', undefined])
  expect(prompts).toEqual([expect.not.stringContaining(flaw), expect.stringContaining(flaw)])
})

test('two bad plans fail the step in a way that is tried again', async () => {
  const error = await (await planning([BAD, { ...SPELLED, hook: '' }])).plan.catch(thrown => thrown)
  expect(error.message).toMatch(/rules twice: The hook must be 1 to 8 words\.$/)
  expect(error).not.toBeInstanceOf(PermanentStepFailure)
})

test('with pictures off the plan keeps no topics', async () => {
  expect((await (await planning([SPELLED], { settings: { pictures: 'off' } })).plan).topics).toEqual([])
})

test('a snapped part may end four words past what is heard now, and no more', async () => {
  expect(await (await planning([SPELLED], { snap: { snap: { from: 0, to: 13 } } })).plan).toEqual(SPELLED)
  const { plan } = await planning([SPELLED], { snap: { snap: { from: 0, to: 14 } } })
  await expect(plan).rejects.toThrow('has 10 words when heard again')
})

test('the AI is not asked about a clip without words', async () => {
  const { plan, prompts } = await planning([], { count: 0 })
  await expect(plan).rejects.toThrow('No words were heard in this clip')
  expect(prompts).toEqual([])
})
