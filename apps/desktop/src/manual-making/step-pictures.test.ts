import { bundledExampleRecipes } from '@vellora/examples/bundled-recipes.ts'
import { hollowfernFiles } from '@vellora/examples/storybook/sample-files.ts'
import { storybookRecipe } from '@vellora/examples/storybook/storybook-recipe.ts'
import { TALKING_FILES } from '@vellora/records/footage/talking/talking.ts'
import { expect, test } from 'vitest'
import { mediaFolder } from '../runner/fixtures/test-media.ts'
import { stepPictureFileOf, stepPicturesOf } from './step-pictures.ts'

test('painted pictures are shown in the order of the list that they were painted from, without any other', async () => {
  const { path, write } = await mediaFolder()
  const { steps } = storybookRecipe(hollowfernFiles)
  const step = steps.find(({ settings }) => settings.action === 'plates')
  if (!step) throw new Error('The Example has no step that paints its plates.')
  const painted = ['plate_02', 'plate_10', 'plate_01']
  await write(step.reads[0] ?? '', { plates: painted.map(name => ({ name, prompt: 'A mill.' })) })
  for (const name of [...painted, 'hero']) await write(`${step.writes}/${name}.png`, name)

  const post = { folder: path('') }
  expect(await stepPicturesOf(post, step)).toHaveLength(3)
  const files = await Promise.all([1, 2, 3].map(number => stepPictureFileOf(post, step, number)))
  expect(files).toEqual(painted.map(name => path(`${step.writes}/${name}.png`)))
})

test('the 3D pictures of a talking Post are shown as its video has them: a topic has its own, or else its icon', async () => {
  const { path, write } = await mediaFolder()
  const { steps } = bundledExampleRecipes('talking', { name: 'The baker explains', goal: 'Bread' })
  const step = steps.find(({ writes }) => writes === TALKING_FILES.icons)
  if (!step) throw new Error('The Example has no step for its 3D pictures.')
  const topics = [
    { word: 4, icon: 'warning', what: 'a warning sign' },
    { word: 20, icon: 'calendar', what: 'three days' },
  ]
  await write(TALKING_FILES.plan, { topics })
  for (const name of ['warning', 'calendar', 'topic_20']) await write(`${step.writes}/${name}.png`, name)

  const post = { folder: path('') }
  expect(await stepPicturesOf(post, step)).toMatchObject([
    { ratio: '1:1', says: 'a warning sign' },
    { ratio: '1:1', says: 'three days' },
  ])
  const files = await Promise.all([1, 2, 3].map(number => stepPictureFileOf(post, step, number)))
  expect(files).toEqual([path(`${step.writes}/warning.png`), path(`${step.writes}/topic_20.png`), undefined])
})
