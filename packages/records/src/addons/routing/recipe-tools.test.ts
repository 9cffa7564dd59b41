import { expect, test } from 'vitest'
import { DAY_ONE_ADDONS } from '../catalogue/addon-catalogue-seed.ts'
import { madeWith, VOICE_SLOT } from './recipe-slots.ts'
import { checkChangeRequest, designTools, stepToolFrom, toolRows, toolsPaidSteps } from './recipe-tools.ts'
import { type RouterWorld, UNKNOWN_COMPUTER } from './router-candidates.ts'
import { readStepTools } from './step-tools.ts'

const world: RouterWorld = {
  entries: DAY_ONE_ADDONS,
  standings: { higgsfield: { state: 'ready' }, canva: { state: 'ready' } },
  computer: UNKNOWN_COMPUTER,
}

test('every slot of an Example gets a tool that the making of a Post can use', () => {
  const tools = designTools('storybook', {}, world).map(({ tool }) => tool)
  expect(tools.map(({ stepId, tool }) => [stepId, tool])).toEqual([
    ['voice', 'kokoro'],
    ['plates', 'higgsfield'],
    ['music', 'stand-in:library-music'],
  ])
  expect(readStepTools(tools)).toEqual({ ok: true, value: tools })
  expect(toolsPaidSteps('storybook', tools).map(({ id, settings }) => [id, settings])).toEqual([
    ['plates', { action: 'plates' }],
  ])
  expect(designTools('kinetic', {}, world)).toEqual([])
})

test('a reason too long to be saved is cut', () => {
  const pick = designTools('storybook', {}, world)[0]?.pick
  if (!pick) throw new Error('no pick')
  const tool = stepToolFrom(VOICE_SLOT, { ...pick, reason: 'because '.repeat(50) })
  expect(readStepTools([tool]).ok).toBe(true)
})

test.each([
  ['chatterbox', true, 'chatterbox'],
  ['kokoro', false, 'kokoro'],
  ['kokoro', true, 'elevenlabs'],
  ['higgsfield', false, 'elevenlabs'],
  ['constructor', false, 'elevenlabs'],
])('a voice saved with %s (Hebrew: %s) is made with %s', (tool, hebrew, made) => {
  expect(madeWith(VOICE_SLOT, { tool, need: { words: 'A voice', hebrew } })).toBe(made)
})

test("the Recipe tab's rows follow the saved tools and the steps there are", () => {
  const tools = designTools('storybook', {}, world)
    .map(({ tool }) => tool)
    .filter(({ stepId }) => stepId !== 'voice')
  const shown = (rows: ReturnType<typeof toolRows>) =>
    rows.map(({ key, toolName, addonId, cost }) => [key, toolName, addonId, cost].join(' / '))
  expect(shown(toolRows('storybook', tools))).toEqual([
    'script / Your AI Account /  / built_in',
    'voice / ElevenLabs / elevenlabs / paid',
    'timings / Caption timing / transcriber / built_in',
    'plates / Higgsfield / higgsfield / paid',
    'music / Library music bed /  / free',
    "render / Vellora's video render /  / built_in",
  ])
  const steps = [{ id: 'voice' }, { id: 'plates', tool: 'grok' }]
  expect(toolRows('storybook', tools, steps).filter(({ cost }) => cost !== 'built_in')).toMatchObject([
    { key: 'voice' },
    {
      key: 'plates',
      toolName: 'Grok',
      cost: 'free',
      tool: null,
      words: expect.stringContaining('overnight'),
    },
  ])
})

test('a voice that cannot speak Hebrew gives way to the one that Posts are made and paid with', () => {
  const needs = { voice: { step: 'voice', words: 'A calm voice', hebrew: true } } as const
  const tools = designTools('storybook', needs, world).map(({ tool }) => tool)
  expect(tools[0]).toMatchObject({ tool: 'kokoro', cost: 'free' })
  expect(toolRows('storybook', tools).find(({ key }) => key === 'voice')).toMatchObject({
    toolName: 'ElevenLabs',
    cost: 'paid',
    tool: { tool: 'elevenlabs', reason: "Kokoro voice can't do this step, so ElevenLabs does it." },
  })
  expect(toolsPaidSteps('storybook', tools).map(({ id }) => id)).toEqual(['voice', 'plates'])
})

test.each([
  [{}, 'Free 3D icons / built_in'],
  [{ pictures: 'models' }, '3D models / built_in'],
  [{ pictures: 'made' }, 'Higgsfield / paid'],
  [{ pictures: 'off' }, undefined],
])('the 3D pictures of a Talking Recipe come from where its look says: %j', (chosen, shown) => {
  const steps = [{ id: 'tk_icons', settings: { action: 'talking_icons', ...chosen } }]
  const row = toolRows('talking', [], steps).find(({ key }) => key === 'icons')
  expect(row && `${row.toolName} / ${row.cost}`).toBe(shown)
})

test('a wish to change a Recipe is measured without its extra space', () => {
  const words = Array.from({ length: 96 }, () => 'calm')
  expect(checkChangeRequest(` ${words.join('  ')} `)).toEqual({ ok: true, value: words.join(' ') })
  expect(checkChangeRequest('a'.repeat(501))).toEqual({
    ok: false,
    problems: ['Say it in 500 characters or fewer.'],
  })
  expect(checkChangeRequest(' ').ok).toBe(false)
})
