/*
 * Checks what a sent Recipe edit becomes once read, and the sentences a person sees when it is
 * refused.
 */
import { expect, test } from 'vitest'
import { checkRecipeSaveBody, recipeSaveProblemText } from './recipe-save.ts'

const step = {
  id: 'one',
  name: 'Copy',
  kind: 'built_in',
  settings: { action: 'copy' },
  reads: [],
  writes: 'one',
}
const edit = { basedOn: 3, steps: [step] }
/**
 * Eleven ids, one more than a save may be applied to.
 */
const others = Array.from({ length: 11 }, (_, place) => `pipeline-${place}`)

/**
 * Gives an empty list for an accepted save, so a row that should be refused cannot pass by
 * accident.
 */
function textsOf(typed: unknown): readonly string[] {
  const checked = checkRecipeSaveBody(typed)
  return checked.ok ? [] : checked.problems.map(recipeSaveProblemText)
}

test('a save holds what the edit had, and each other Pipeline once', () => {
  // Eleven entries but ten different ids: repeats go before the limit is applied.
  const alsoApplyTo = [...others.slice(0, 10), 'pipeline-0']
  // Null and the empty list must both stay in the result, as neither means that the field was left
  // out.
  expect(checkRecipeSaveBody({ ...edit, blueprint: null, tools: [], start: 'adapted', alsoApplyTo })).toEqual(
    {
      ok: true,
      value: {
        basedOn: 3,
        recipe: { steps: [step] },
        tools: [],
        blueprint: null,
        start: 'adapted',
        alsoApplyTo: others.slice(0, 10),
      },
    },
  )
  expect(checkRecipeSaveBody(edit)).toEqual({
    ok: true,
    value: { basedOn: 3, recipe: { steps: [step] }, alsoApplyTo: [] },
  })
})

// Texts are compared in order, which is that of the checks: version, steps, Blueprint, tools,
// start, other Pipelines. Null reads as an edit without fields, so only the two required ones are
// reported.
test.each<[string, unknown, readonly string[]]>([
  [
    'nothing',
    null,
    ['The Recipe edit does not say which version it was made from.', 'The Recipe edit has no steps.'],
  ],
  [
    'a bad step, whose Blueprint is not read',
    { ...edit, steps: [{ ...step, name: '' }], blueprint: 7 },
    ['Step "one": has no name.'],
  ],
  ['a bad Blueprint', { ...edit, blueprint: 7 }, ['The Blueprint is not an object with Parts.']],
  [
    'bad choices',
    { ...edit, start: 'new', alsoApplyTo: ['a b'] },
    [
      'The Recipe says how it was made in a way Vellora cannot read.',
      'The Pipelines to also apply the Recipe to are not ones Vellora can name.',
    ],
  ],
  [
    'too many Pipelines',
    { ...edit, alsoApplyTo: others },
    ['Tick at most 10 Pipelines to also apply the Recipe to.'],
  ],
])('%s is refused', (_, typed, texts) => {
  expect(textsOf(typed)).toEqual(texts)
})
