import { expect, test } from 'vitest'
import { checkAgainstSchema, parseStepSchema } from '../recipes/answer-schema.ts'
import { launchFilmTourSchema, readLaunchFilmTour, readLaunchFilmTourRest } from './tour-plan.ts'

const click = { do: 'click', role: 'button', name: ' New plan ' }
const wait = { do: 'wait', ms: 800 }

/** The problems of a tour through one feature. */
function problemsOf(...actions: readonly unknown[]) {
  const read = readLaunchFilmTour({ features: [{ heading: 'Other', actions }] }, ['Plan it'])
  return read.ok ? [] : read.problems.map(problem => problem.replace('Feature "Plan it": ', ''))
}

test("a tour is read under the brief's headings", () => {
  const type = {
    do: 'type',
    role: 'textbox',
    name: 'Title',
    text: ' Dinner ',
    hug: { role: 'row', name: 'New' },
  }
  const answer = { features: [{ heading: 'Other', actions: [click, wait, type] }] }
  expect(parseStepSchema(launchFilmTourSchema(1)).ok).toBe(true)
  expect(checkAgainstSchema(answer, launchFilmTourSchema(1))).toEqual([])
  expect(readLaunchFilmTour(answer, ['Plan it'])).toEqual({
    ok: true,
    value: {
      features: [
        {
          heading: 'Plan it',
          actions: [
            { do: 'click', target: { role: 'button', name: 'New plan' } },
            wait,
            {
              do: 'type',
              target: { role: 'textbox', name: 'Title' },
              text: ' Dinner ',
              hug: { role: 'row', name: 'New' },
            },
          ],
        },
      ],
    },
  })
})

test.each([
  ['a press', 'an action is not a click, a type or a wait.'],
  [{ do: 'wait', ms: 99 }, 'a wait is between 100 and 5000 milliseconds.'],
  [{ do: 'wait', ms: 800.5 }, 'a wait is between 100 and 5000 milliseconds.'],
  [{ ...click, role: 'banner' }, 'a click needs the role and the name of the control.'],
  [{ ...click, name: `${'a'.repeat(120)} ` }, 'a click needs the role and the name of the control.'],
  [
    { ...click, do: 'type', text: 'Dinner' },
    'a type needs the role and the name of a field that takes text.',
  ],
  [{ do: 'type', role: 'textbox', name: 'Title', text: '' }, 'a type needs a text of 1 to 200 characters.'],
  [{ ...click, hug: { role: 'row' } }, 'the part to highlight needs a role and a name.'],
  [
    { ...click, name: 'Log out' },
    'the tour presses "Log out", which Vellora never presses (it signs out, or deletes the account).',
  ],
  [wait, 'the tour has nothing to press.'],
])('the action %j is refused', (action, problem) => {
  expect(problemsOf(action)).toEqual([problem])
})

test('a tour has 8 actions in a feature and 30 presses in all', () => {
  const tour = (...counts: readonly number[]) =>
    readLaunchFilmTour(
      { features: counts.map(count => ({ actions: new Array(count).fill(click) })) },
      counts.map(count => `${count}`),
    )
  expect(tour(8, 8, 8, 6).ok).toBe(true)
  expect(tour(8, 8, 8, 7)).toEqual({
    ok: false,
    problems: ['The tour has 31 presses and a film needs at most 30.'],
  })
  expect(tour(9, 0)).toEqual({
    ok: false,
    problems: [
      'Feature "9": the tour has 9 actions and a feature has at most 8.',
      'Feature "0": the tour has nothing to press.',
    ],
  })
})

test('a feature that was pressed may end there', () => {
  const rest = (actions: readonly unknown[], pressed: number, left = 1) =>
    readLaunchFilmTourRest({ actions }, { heading: 'Plan it', pressed, left })
  expect(rest([], 1)).toEqual({ ok: true, value: [] })
  expect(rest([], 0)).toEqual({
    ok: false,
    problems: ['Feature "Plan it": the tour has nothing to press.'],
  })
  expect(rest([click, { do: 'wait' }], 0)).toEqual({
    ok: false,
    problems: [
      'Feature "Plan it": the tour has 2 more actions and the feature has 1 left.',
      'Feature "Plan it": a wait is between 100 and 5000 milliseconds.',
    ],
  })
})
