/*
 * Tests the Recipe of talking videos where it meets other code: the first line of the plan prompt,
 * the schema that the plan is held to, the step that a change of captions starts from, and the
 * failure when the publisher numbers cannot be used. Most of it runs on the sample files of the
 * storybook.
 */
import { changePartFacts, changeRoutePrompt } from '@vellora/records/builds/build-change-question.ts'
import { changeStart } from '@vellora/records/builds/build-change-start.ts'
import { parsedJson } from '@vellora/records/core/parsed.ts'
import { talkingPlanSchemaNow } from '@vellora/records/footage/talking/talking-plan-prompt.ts'
import { exampleBlueprint } from '@vellora/records/pipelines/recipe/example-blueprints.ts'
import { checkAgainstSchema, parseStepSchema } from '@vellora/records/recipes/answer-schema.ts'
import { expect, test } from 'vitest'
import { hollowfernFiles } from '../storybook/sample-files.ts'
import { talkingRecipe } from './talking-recipe.ts'

/**
 * Gives undefined for an id that the Recipe does not have, so the tests read on with optional
 * chaining and then fail at their expectation.
 */
const stepOf = (id: string, goal = '') =>
  talkingRecipe(hollowfernFiles, { about: { name: 'Soup', goal } }).steps.find(step => step.id === id)

// A goal of spaces alone counts as none, and spaces around a real goal are dropped before the full
// stop.
test.each([
  [' ', 'You edit short videos for the Pipeline "Soup".'],
  [' more cooks ', 'You edit short videos for the Pipeline "Soup", whose goal is: more cooks.'],
])('with the goal "%s" the plan starts with: %s', (goal, line) => {
  expect(stepOf('tk_plan', goal)?.prompt?.split('\n')[0]).toBe(line)
})

test('the plan answers in the form that the edit is read from', () => {
  const schema = parseStepSchema(stepOf('tk_plan')?.settings.schema)
  // Throwing here shows the problems of the schema itself, and lets the type checker know that it
  // has a value below.
  if (!schema.ok) throw new Error(schema.problems.join(' '))
  const range = { from: 0, to: 9 }
  const plan = {
    keep: range,
    cut: [{ ...range, why: 'filler' }],
    key: [3],
    topics: [{ word: 4, icon: 'pot', what: 'a pot' }],
    hook: 'Salt late',
    more: [range],
    spelling: [{ word: 2, text: 'ladle' }],
  }
  expect(checkAgainstSchema(plan, schema.value)).toEqual([])
  // Two faults, two problems: a place below 0, and a field that the plan does not have.
  expect(checkAgainstSchema({ ...plan, key: [-1], zooms: [] }, schema.value)).toHaveLength(2)
  // The same object has to come back, so the schema made by the Recipe is one that
  // talkingPlanSchemaNow leaves as it is.
  expect(talkingPlanSchemaNow(schema.value)).toBe(schema.value)
})

test('a change of its captions goes to the edit plan, which is told what the Recipe sets', () => {
  const { steps } = talkingRecipe(hollowfernFiles, { about: { name: 'Soup', goal: '' } })
  const blueprint = exampleBlueprint('talking')
  const plan = { steps, endsAt: 'tk_text', ...(blueprint && { blueprint }) }
  expect(changeStart(['captions'], plan)?.from).toBe('tk_plan')
  const prompt = changeRoutePrompt('Lower', undefined, changePartFacts(plan, 'talking'), steps)
  // With the m flag the pattern may match at the start of any line, as the fact is one item in a
  // longer prompt.
  expect(prompt).toMatch(/^- colours and movement of the captions/m)
})

test('numbers that cannot be read stop the Recipe', () => {
  // The reader gives the real numbers with only MAX_MB spoiled, so the error can come from nothing
  // else.
  const files = (path: string) => JSON.stringify({ ...Object(parsedJson(hollowfernFiles(path))), MAX_MB: 0 })
  expect(() => talkingRecipe(files, { about: { name: 'Soup', goal: '' } })).toThrow(
    /^The measured checks the Talking Recipe is made with are not readable: .*MAX_MB 0/,
  )
})
