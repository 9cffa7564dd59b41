import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { EXAMPLES } from '@vellora/records/recipes/examples.ts'
import { expect, test } from 'vitest'
import { bundledClipRecipe, bundledExampleRecipes, bundledFreshTail } from './bundled-recipes.ts'
import type { ExampleProject } from './example-project.ts'
import { stepsRenamed, withOwnSubject } from './own-subject.ts'

const BREAD = { name: 'Bread "in one line"', goal: 'One thing about bread.\n\nEvery {morning}, for $1.' }
const FLOUR = { name: 'Still an {idea} & $&', goal: 'Something about "flour".' }
const UNDESCRIBED = { name: 'Bread', goal: ' ' }

test.each(EXAMPLES.map(({ id }) => id))(
  'a %s Recipe that another Pipeline was given is about that Pipeline',
  example => {
    for (const storyKind of ['picture', 'video'] as const) {
      const made = (about: ExampleProject) => bundledExampleRecipes(example, { ...about, storyKind }).steps
      for (const other of [BREAD, UNDESCRIBED]) {
        const given = made(other).map(step => withOwnSubject(step, { ...FLOUR, page: FLOUR.name }))
        expect(given).toEqual(made(FLOUR))
      }
    }
  },
)

test.each(EXAMPLES.map(({ id }) => id))('what somebody wrote into a %s Recipe instead stays', example => {
  const about = { name: 'Bread', goal: 'One thing about bread.', page: 'Hollow Bakery' }
  const undescribed = { ...about, goal: '' }
  const made = (project: ExampleProject) => bundledExampleRecipes(example, project).steps
  const edits = [
    { made: about, from: 'One thing about bread.', to: 'One thing about bread. Only sourdough.' },
    { made: about, from: 'One thing about bread.', to: 'Only sourdough.' },
    { made: about, from: /This is the Pipeline ".*/, to: 'What it is for: Only sourdough.' },
    { made: about, from: /(?<=Pipeline ".*")\./, to: '. Its baker is called "Noa".' },
    { made: undescribed, from: /(Nobody has said|The Member has not described).*/, to: 'Only sourdough.' },
  ]
  for (const { made: project, from, to } of edits) {
    const loaves = { ...project, name: 'Loaves {new} & $&' }
    const asLoaves = made(loaves)
    for (const [place, step] of made(project).entries()) {
      const edited = { ...step, prompt: step.prompt?.replace(from, to) ?? '' }
      if (!edited.prompt.includes(to)) continue
      expect(withOwnSubject(edited, project)).toEqual(edited)
      const [now] = stepsRenamed([edited], [project.name], loaves.name)
      const told = withOwnSubject({ ...edited, ...fieldsOf(now) }, loaves).prompt
      expect(told).toBe(asLoaves[place]?.prompt?.replace(from, to))
    }
  }
  const renamed = made(about).map(step => withOwnSubject(step, { ...about, name: 'Loaves', page: 'Loaves' }))
  expect(renamed).toEqual(made({ ...about, name: 'Loaves' }))
})

test.each([
  { told: 'Pizza 12', formerNames: ['Pizza 12'], name: 'Pizza 12" a day' },
  { told: 'Pizza 12" a day', formerNames: ['Pizza 12'], name: 'Pizza 12" a day' },
  { told: 'Pizza 12" a day', formerNames: ['Pizza 12" a day', 'Pizza 12'], name: 'Pizza 12' },
])(
  'a Recipe that tells of $told tells of $name, also where one name holds the other',
  ({ told, formerNames, name }) => {
    const made = (called: string) => bundledExampleRecipes('kinetic', { name: called, goal: 'Pizza.' }).steps
    expect(stepsRenamed(made(told), formerNames, name)).toEqual(made(name))
  },
)

test.each<[string, (about: ExampleProject) => string | undefined]>([
  ['a Clip Recipe', about => bundledClipRecipe(about).steps.find(({ kind }) => kind === 'ai')?.prompt],
  ['a Recipe that was built fresh', about => bundledFreshTail(about).words.prompt],
  ['a Recipe of pictures that was built fresh', about => bundledFreshTail(about).pictures.words.prompt],
])('so are the words of %s', (_, promptFor) => {
  const step = { id: 'words', name: 'Words', kind: 'ai', settings: {}, reads: [], writes: 'words' } as const
  const given = withOwnSubject({ ...step, prompt: promptFor(BREAD) ?? '' }, { ...FLOUR, page: '' })
  expect(given.prompt).toBe(promptFor(FLOUR))
})

test('a long prompt that begins to tell of its Pipeline again and again is soon read', () => {
  const beginnings =
    '\n\nThis is the Pipeline "\n\nThe video is for the Pipeline "\nThe product:\n- Name:  goes out in the Pipeline "'
  const steps = [{ kind: 'ai', prompt: beginnings.repeat(10_000) }]
  expect(stepsRenamed(steps, ['Bread'], 'Loaves')).toEqual(steps)
})

test('a promo is about the Page, whatever its Pipeline is called', () => {
  const [brief] = bundledExampleRecipes('motion_promo', BREAD).steps
  const told = brief && withOwnSubject(brief, { ...FLOUR, page: 'Hollow Bakery' }).prompt
  expect(told).toContain(
    '\n- Name: Hollow Bakery\n- What it is: Something about "flour".\n- The Pipeline is called "Still',
  )
})
