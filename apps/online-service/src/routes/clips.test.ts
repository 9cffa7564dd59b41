import { bundledClipRecipe } from '@vellora/examples/bundled-recipes.ts'
import { expect, test } from 'vitest'
import { testAccess } from '../fixtures/test-access.ts'
import { TEST_STEPS } from '../fixtures/test-pipelines.ts'
import { addPipeline, addRecipeVersion } from '../store/pipelines.ts'

test("a Clip Pipeline's Recipe can be tuned, and is no other Pipeline's relative", async () => {
  const { service, ask, people, places } = await testAccess()
  const { token } = people.editor
  const pageId = places.pageId ?? ''
  const clips = addPipeline(service, { pageId, name: 'Moments', madeFrom: 'clips' })
  const other = addPipeline(service, { pageId, name: 'Words' })
  addRecipeVersion(service, { pipelineId: other.id, example: 'kinetic', steps: TEST_STEPS })
  const pathOf = ({ id }: typeof clips) => `/pages/${pageId}/pipelines/${id}/recipe`

  const steps = bundledClipRecipe(clips).steps.map(step =>
    step.prompt ? { ...step, prompt: 'Be brief.' } : step,
  )
  const saved = await ask('POST', pathOf(clips), { token, json: { basedOn: 1, steps, alsoApplyTo: [] } })
  expect(saved.body).toEqual({ version: 2, applied: [] })
  expect((await ask('GET', pathOf(clips), { token })).body).toMatchObject({
    current: { steps },
    relatives: [],
  })
  expect((await ask('GET', pathOf(other), { token })).body).toMatchObject({ relatives: [] })
})
