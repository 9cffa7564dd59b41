import { bundledExampleRecipes } from '@vellora/examples/bundled-recipes.ts'
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { expect, test } from 'vitest'
import { addAsset, addFolder, linksOf, setLinks } from '../../domain/library.ts'
import {
  addPipeline,
  addRecipeVersion,
  currentRecipe,
  type Pipeline,
  pipelinesOf,
} from '../../domain/pipelines.ts'
import { livePipeline, TEST_STEPS } from '../../fixtures/test-pipelines.ts'
import { testService } from '../../fixtures/test-service.ts'

const PRIVATE_VIDEO = {
  id: 'ground',
  name: 'Ground',
  kind: 'built_in',
  settings: { action: 'uploaded_video', source: '/home/noa/Videos/private.mp4' },
  writes: 'ground/clip.json',
}

test("no Recipe is stored that takes a file from its Maker's computer", async () => {
  const { service, ask, join, makePage } = await testService()
  const amir = join('amir')
  const pageId = await makePage(amir, 'Hollow Bakery')
  const { pipeline } = livePipeline(service, pageId)
  const empty = addPipeline(service, { pageId, name: 'Empty' })
  const steps = [PRIVATE_VIDEO, ...TEST_STEPS]
  const started = { example: 'storybook', steps }
  const pipelines = `/pages/${pageId}/pipelines`
  for (const [path, json] of [
    [`${pipelines}/${pipeline.id}/recipe`, { basedOn: 1, steps }],
    [`${pipelines}/${empty.id}/recipe/start`, started],
    [pipelines, { name: 'Bread', goal: 'Bread', channelIds: [], cadence: [], recipe: started }],
  ] as const) {
    const { status, body } = await ask('POST', path, { ...amir, json })
    expect([path, status]).toEqual([path, 400])
    expect(body).toMatchObject({
      problems: [
        { field: 'steps', text: expect.stringMatching(/^Step "ground": takes a file from the Maker/) },
      ],
    })
  }
  expect(currentRecipe(service.store, pipeline.id)?.version).toBe(1)
  expect(pipelinesOf(service.store, pageId)).toHaveLength(2)
})

test('a Pipeline whose Recipe makes one picture says so, whatever was asked for before', async () => {
  const { service, ask, join, makePage } = await testService()
  const noa = join('noa')
  const pageId = await makePage(noa, 'Hollow Bakery')
  const draft = { pageId, name: 'Bread', format: 'picture', picturesFrom: 1, picturesTo: 4 } as const
  const { id } = addPipeline(service, draft)
  const asked = async (path: string) => (await ask('GET', `/pages/${pageId}/${path}`, noa)).body
  const counted = (picturesFrom: number, picturesTo: number) => ({ picturesFrom, picturesTo })
  expect(await asked(`pipelines/${id}/settings`)).toMatchObject(counted(1, 4))

  const draws = (action: string) => [{ id: 'draw', name: 'Draw', kind: 'built_in', settings: { action } }]
  addRecipeVersion(service, { pipelineId: id, example: 'quote_picture', steps: draws('quote_picture') })
  expect(await asked(`pipelines/${id}/settings`)).toMatchObject(counted(1, 1))
  expect(await asked('pipelines-list')).toMatchObject({ pipelines: [counted(1, 1)] })

  // What was asked for outlives a change of something else, and holds for the next Recipe.
  await ask('POST', `/pages/${pageId}/pipelines/${id}/settings`, { ...noa, json: { fixCap: 'free' } })
  addRecipeVersion(service, { pipelineId: id, example: 'swipe_pictures', steps: draws('swipe_pictures') })
  expect(await asked(`pipelines/${id}/settings`)).toMatchObject(counted(3, 4))
})

test('a draft that is given another Format needs another Recipe, and gets its own back with the old Format', async () => {
  const { service, ask, join, makePage } = await testService()
  const noa = join('noa')
  const pageId = await makePage(noa, 'Hollow Bakery')
  const { id } = addPipeline(service, { pageId, name: 'Bread' })
  addRecipeVersion(service, { pipelineId: id, example: 'storybook', steps: TEST_STEPS })
  const path = `/pages/${pageId}/pipelines/${id}`
  const change = (format: string) => ask('POST', `${path}/settings`, { ...noa, json: { format } })
  const read = async () => (await ask('GET', `${path}/recipe`, noa)).body

  await change('picture')
  expect(await read()).toMatchObject({ current: null })
  await change('reel')
  expect(await read()).toMatchObject({ current: { version: 1, example: 'storybook' } })
})

test("a Recipe that is copied to another Page's Pipeline of the same name, or changed for it too, tells of that one", async () => {
  const { service, ask, join, makePage } = await testService()
  const noa = join('noa')
  const [bread, ferns] = [
    { pageId: await makePage(noa, 'Hollow Bakery'), name: 'Daily line', goal: 'Lines about bread.' },
    { pageId: await makePage(noa, 'Fern Garden'), name: 'Daily line', goal: 'Lines about ferns.' },
  ].map(given => addPipeline(service, given))
  if (!bread || !ferns) throw new Error('The Pipelines were not made.')
  const { steps } = bundledExampleRecipes('kinetic', bread)
  const photoOf = (item: object) => ({
    blueprint: 1,
    size: [1080, 1350],
    length: { pages: 1 },
    parts: [{ id: 'photo', kind: 'pictures', from: { linked: 'pictures' }, items: [item] }],
    edition: 2,
  })
  const blueprint = photoOf({ file: 'bread.jpg', assetId: 'bread', from: { page: 1 } })
  addRecipeVersion(service, { pipelineId: bread.id, example: 'kinetic', steps, blueprint })
  const pathOf = ({ pageId, id }: Pipeline) => `/pages/${pageId}/pipelines/${id}/recipe`
  const told = () => fieldsOf(currentRecipe(service.store, ferns.id)?.steps[0]).prompt

  await ask('POST', `${pathOf(ferns)}/start`, { ...noa, json: { copyFrom: bread.id } })
  expect(told()).toContain('What it is for: Lines about ferns.')
  expect(currentRecipe(service.store, ferns.id)?.blueprint).toEqual(photoOf({ from: { page: 1 } }))

  const changed = steps.map(step => (step.prompt ? { ...step, prompt: `${step.prompt} Be brief.` } : step))
  const json = { basedOn: 1, steps: changed, alsoApplyTo: [ferns.id] }
  expect((await ask('POST', pathOf(bread), { ...noa, json })).body).toMatchObject({ version: 2 })
  expect(told()).toMatch(/What it is for: Lines about ferns\..* Be brief\.$/s)
})

test('a Recipe that is copied within its Page links the photos that it names, beside what is linked', async () => {
  const { service, ask, join, makePage } = await testService()
  const noa = join('noa')
  const pageId = await makePage(noa, 'Hollow Bakery')
  const folderId = addFolder(service.store, pageId, 'Photos').id
  const fileId = service.files.add(Buffer.from('photo'), 'image/jpeg').id
  const photo = { pageId, folderId, type: 'image', size: 5, fileId } as const
  const [before, after] = ['before.jpg', 'after.jpg'].map(name => addAsset(service, { ...photo, name }).id)
  const items = [before, after, 'long gone'].map((assetId, place) => ({ assetId, from: { page: place + 1 } }))
  const parts = [{ id: 'photo', kind: 'pictures', from: { linked: 'pictures' }, items }]
  const blueprint = { blueprint: 1, size: [1080, 1350], length: { pages: 3 }, parts, edition: 2 }
  const source = addPipeline(service, { pageId, name: 'One' }).id
  const copy = addPipeline(service, { pageId, name: 'Two' }).id
  addRecipeVersion(service, { pipelineId: source, example: 'storybook', steps: TEST_STEPS, blueprint })
  setLinks(service.store, copy, [{ assetId: after ?? '' }])

  const path = `/pages/${pageId}/pipelines/${copy}/recipe/start`
  expect((await ask('POST', path, { ...noa, json: { copyFrom: source } })).status).toBe(201)
  expect(linksOf(service.store, copy)).toEqual([{ assetId: after }, { assetId: before }])
})
