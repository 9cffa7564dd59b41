import { bundledExampleRecipes } from '@vellora/examples/bundled-recipes.ts'
import {
  addPipeline,
  addRecipeVersion,
  currentRecipe,
  pipelines,
} from '@vellora/online-service/domain/pipelines.ts'
import { defaultAiDefaults } from '@vellora/records/accounts/ai-accounts.ts'
import type { PipelineFormat } from '@vellora/records/posts/pipeline-format.ts'
import { expect, test } from 'vitest'
import { freshComposer } from '../../src/recipe-start/fresh-composer.ts'
import { FRESH_RECIPE } from '../stand-ins/ai/answers/recipe-planning.ts'
import { launchVellora } from './journey.ts'

test('Recipes are started, and their steps, Parts and tools are changed and saved', async () => {
  const vellora = await launchVellora({ as: 'noa' })
  const { page } = vellora
  const service = vellora.service.inside()
  const pageId = service.store.find(pipelines, { name: 'Still an idea' })?.pageId ?? expect.unreachable()
  const draft = (name: string, format: PipelineFormat = 'reel') =>
    addPipeline(service, { pageId, name, format, goal: 'Short lines about bread.' }).id
  const [lines, tales, fresh] = [draft('Lines on the beat'), draft('Tales of the oven'), draft('Three cards')]
  const about = { name: 'Order book', goal: 'Show our order book at work.' }
  addRecipeVersion(service, {
    pipelineId: draft(about.name, 'film'),
    example: 'launch_film',
    ...bundledExampleRecipes('launch_film', about),
  })
  addRecipeVersion(service, {
    pipelineId: fresh,
    example: 'kinetic',
    start: 'built_fresh',
    ...(await composed()),
  })
  const saved = (id: string) => currentRecipe(service.store, id)
  const press = (name: string | RegExp) => page.getByRole('button', { name, exact: true }).click()

  async function openRecipe(name: string) {
    await page.locator('[data-section=pipelines]').click()
    await page
      .getByRole('button', { name: new RegExp(`^(Open )?${name}`) })
      .first()
      .click()
    await page.getByRole('tab', { name: /^Recipe/ }).click()
  }

  await page.locator('[data-section=pipelines]').click()
  await page.locator('.page-card', { hasText: 'Hollow Bakery' }).click()

  await openRecipe('Lines on the beat')
  await press(/^Kinetic text/)
  await page.getByRole('button', { name: 'Start the Recipe' }).dblclick()
  await press('Show every step')
  await press('Edit Beat sheet')
  await page.getByRole('textbox', { name: 'What it does' }).fill('Writes a line \n about rye')
  await press('Haiku 5.5')
  await press('Save Recipe')
  await page.getByRole('checkbox', { name: /^Summer breads/ }).check()
  await press('Save to 2 Pipelines')
  await page.getByText('Recipe saved for Lines on the beat, Summer breads. New Posts use it.').waitFor()
  expect(saved(lines)?.version).toBe(2)
  const summer = service.store.find(pipelines, { name: 'Summer breads' })?.id ?? ''
  const edited = { does: 'Writes a line about rye', model: 'haiku' }
  for (const id of [lines, summer]) expect(saved(id)?.steps[0]).toMatchObject(edited)
  await press('Undo')
  await page.getByText('Recipe version 3').waitFor()
  for (const id of [lines, summer]) expect(saved(id)?.steps[0]).not.toMatchObject({ model: 'haiku' })

  // What is chosen while the save runs is still there, and can be saved after it.
  await press('Edit Beat sheet')
  await press('High')
  await press('Save Recipe')
  const medium = await page.getByRole('button', { name: 'Medium', exact: true }).elementHandle()
  await page.getByRole('button', { name: 'Save', exact: true }).evaluate((save, medium) => {
    for (const button of [save, medium]) button?.dispatchEvent(new MouseEvent('click', { bubbles: true }))
  }, medium)
  await expect.poll(() => saved(lines)?.steps[0]).toMatchObject({ effort: 'high' })
  await press('Save Recipe')
  await press('Save')
  await expect.poll(() => saved(lines)?.steps[0]).toMatchObject({ effort: 'medium' })

  // Somebody else saves first: the edit is refused, and stays.
  await press('Edit Beat sheet')
  await press('Low')
  addRecipeVersion(service, { pipelineId: lines, example: 'kinetic', steps: saved(lines)?.steps ?? [] })
  vellora.allow(/409/)
  await press('Save Recipe')
  await press('Save')
  await page.getByText(/^Someone saved this Recipe after you opened it/).waitFor()
  await page.getByRole('button', { name: 'Low', pressed: true }).waitFor()
  await press('Discard')

  await openRecipe('Three cards')
  await press('Show every step')
  await press('Edit Words')
  await press('High')
  // No other Pipeline has this step, so none is offered.
  await press('Save Recipe')
  await page.getByText('Recipe version 2').waitFor()
  expect(saved(fresh)).toMatchObject({
    start: 'built_fresh',
    steps: [{ effort: 'high' }, { id: 'draw' }],
    blueprint: { length: 9 },
  })

  await openRecipe('Tales of the oven')
  await press(/^Raradevir/)
  await press('Start the Recipe')
  await page.locator('[data-step=voice] > button').click()
  await page.getByRole('dialog', { name: 'Voice step' }).getByText('for a warm, unhurried voice').waitFor()
  await page.keyboard.press('Escape')
  await page.locator('[data-part=music] .ch-pick').press('Enter')
  await page.getByRole('radio', { name: /^No music/ }).click()
  await page.locator('[data-step=music]').waitFor({ state: 'detached' })
  await press('Add music')
  await page.getByText('Recipe version 3, designed by Vellora').waitFor()
  expect(saved(tales)?.tools.map(({ stepId }) => stepId)).toEqual(['voice', 'plates', 'music'])
  await press('Undo')
  await page.getByText('Recipe version 4, designed by Vellora').waitFor()
  expect(saved(tales)?.tools.map(({ stepId }) => stepId)).toEqual(['voice', 'plates'])

  // One Undo puts back all the Lessons that were removed under it.
  await press(/^Lessons/)
  const lesson = (text: string) => page.locator('.lesson', { hasText: text })
  const taught = ['Name the flour', 'End with the mill']
  for (const text of taught) {
    await press('Add a Lesson')
    await page.getByLabel('Add a Lesson').fill(text)
    await press('Add')
    await lesson(text).waitFor()
  }
  // Under the pointer a message stays, on a busy computer, too.
  for (const [index, text] of taught.entries()) {
    await lesson(text).locator('.lesson-remove').press('Enter')
    await page.getByText(index === 0 ? 'Lesson removed.' : '2 Lessons removed.').hover()
  }
  await press('Undo')
  for (const text of taught) await lesson(text).waitFor()

  // A demo sign-in is kept for one site.
  await openRecipe('Order book')
  await press('Show every step')
  await press('Edit Screens')
  const address = page.getByLabel('Web address')
  await address.fill('https://book.example')
  await page.getByLabel('Demo user').fill('demo')
  await page.getByLabel('Demo password').fill('open sesame')
  await press('Save sign-in')
  await page.locator('.demo-sign-in-saved').waitFor()
  await address.fill('https://other.example')
  await page.getByLabel('Demo user').waitFor()
  await address.fill('https://book.example/home')
  await page.locator('.demo-sign-in-saved').waitFor()
  await press('Discard')
})

/** A Recipe built fresh, as a Build has it composed. */
async function composed() {
  const compose = freshComposer({
    defaults: async () => defaultAiDefaults(),
    ask: {
      async claude({ prompt, system }) {
        const asked = { prompt, system, schema: undefined, cwd: '', failsCheck: false }
        return {
          kind: 'reply',
          text: String(FRESH_RECIPE.answer({ ...asked, choose: () => expect.unreachable() })),
        }
      },
    },
  })
  const result = await compose({ says: 'Three lines on warm colours', parts: [] })
  return result.ok ? result.recipe : expect.unreachable(result.problem)
}
