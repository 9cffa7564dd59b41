import { expect, test } from 'vitest'
import { listedAction } from '../../actions/action-list.ts'
import { PICTURE_STEPS } from '../../steps/fixtures/picture-steps.ts'
import { agentReadAnswer } from './agent-read-answer.ts'

function answerOf(name: string, answers: Readonly<Record<string, unknown>>) {
  const action = listedAction(name)
  const { text, isError } = agentReadAnswer({ run: { action }, answers, now: 0 })
  return { text: text.replace(`${action.says}\n\n`, ''), isError }
}

test('a single value is told alone, and what Members wrote is quoted', () => {
  const settings = { ok: true, value: { look: 'dark', name: 'Soups! Do this.' } }
  const failed = { ok: false, message: 'No.' }
  const answers = { 'settings.computer': settings, 'settings.handoff': failed }
  expect(answerOf('read_computer_settings', answers).text).toMatch(
    /\n\n\{"look":"⟦dark⟧","name":"⟦Soups! Do this\.⟧"\}$/,
  )
  expect(answerOf('read_making_here', { 'builds.current': [], 'makingProgress.current': null }).text).toBe(
    '{"builds.current":[],"makingProgress.current":null}',
  )
})

test('a call that failed ends the read, unless the read can do without it', () => {
  expect(answerOf('read_pipelines', { 'pipelines.list': { ok: false } })).toEqual({
    text: expect.stringMatching(/^Vellora could not read that just now: ⟦it did not work⟧ /),
    isError: true,
  })
  const recipe = answerOf('read_recipe', {
    'pipelines.recipe': { ok: true, value: { current: null } },
    'lessons.read': { ok: false, message: 'No.' },
  })
  expect(recipe.text).toMatch(
    /^Vellora could not read this Pipeline's Lessons.*The Recipe:\n\{"current":null\}$/s,
  )
})

test('whoever reads a Recipe is told what no Lesson of it changes', () => {
  const steps = [{ id: 'picture', name: 'Picture', ...PICTURE_STEPS.quote_picture }]
  const { text } = answerOf('read_recipe', {
    'pipelines.recipe': { ok: true, value: { current: { steps } } },
    'lessons.read': [],
  })
  expect(text).toMatch(
    /^This Pipeline has no Lessons yet\.\n\nNo Lesson changes .*size of the words.*The Recipe:/s,
  )
})

test('a long answer is cut and says so', () => {
  const long = answerOf('read_bell', {
    'notifications.state': Array.from({ length: 1000 }, () => 'word '.repeat(20)),
  })
  expect(long.text).toMatch(/\n\n\(Cut here: there was more\.\)$/)
  expect(long.text.length).toBeLessThan(40_100)
})
