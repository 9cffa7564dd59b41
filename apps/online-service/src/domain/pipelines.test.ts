import { DatabaseSync } from 'node:sqlite'
import { bundledExampleRecipes } from '@vellora/examples/bundled-recipes.ts'
import { EXAMPLES, type ExampleId } from '@vellora/records/recipes/examples.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { expect, test } from 'vitest'
import { REFUSED_RECIPES } from './pipelines.ts'

test('of the stored Recipes, only those that no computer carries out any more go', () => {
  const steps = (id: ExampleId) => bundledExampleRecipes(id, { name: 'Tales', goal: '' }).steps
  const step = { name: '', kind: 'built_in', reads: [], writes: 'x/x.json' } as const
  const taken: Step = {
    ...step,
    id: 'clip',
    settings: { action: 'uploaded_video', source: '/home/noa/a.mp4' },
  }
  const page: Step = { ...step, id: 'page', settings: { action: 'write_text', text: '' } }
  const film = { action: 'launch_film_render', inputs: { page: 'page/page.json' } }
  const database = new DatabaseSync(':memory:')
  database.exec('CREATE TABLE recipeVersions (name TEXT, steps TEXT)')
  const insert = database.prepare('INSERT INTO recipeVersions VALUES (?, ?)')
  for (const { id } of EXAMPLES) insert.run(id, JSON.stringify(steps(id)))
  insert.run('a private video', JSON.stringify([...steps('kinetic'), taken]))
  insert.run('a page of anybody', JSON.stringify([page, { ...step, id: 'film', settings: film }]))
  database.exec(REFUSED_RECIPES)
  const left = database.prepare('SELECT name FROM recipeVersions').all()
  expect(left.map(({ name }) => name)).toEqual(EXAMPLES.map(({ id }) => id))
})
