import { addPipeline } from '@vellora/online-service/domain/pipelines.ts'
import { testService } from '@vellora/online-service/fixtures/test-service.ts'
import { defaultAiDefaults } from '@vellora/records/accounts/ai-accounts.ts'
import type { AddonStandings } from '@vellora/records/addons/addons-page.ts'
import { DAY_ONE_ADDONS } from '@vellora/records/addons/catalogue/addon-catalogue-seed.ts'
import { UNKNOWN_COMPUTER } from '@vellora/records/addons/routing/router-candidates.ts'
import { addWords } from '@vellora/records/core/words.ts'
import { chartBlueprint } from '@vellora/records/planning/compose/recipe-chart.ts'
import { chooseInRecipe } from '@vellora/records/planning/compose/recipe-choices.ts'
import { expect, test } from 'vitest'
import { onlinePipelines } from '../pipelines/pipelines-source.ts'
import { signedInAt } from '../session/fixtures/test-service.ts'
import { loadExampleRecipe as exampleRecipes } from './example-maker.ts'
import { recipeChanger } from './recipe-change.ts'
import { onlineRecipeStart } from './recipe-start-source.ts'
import { toolDesigner } from './tool-designer.ts'

/** Its free voice is as good as the paid one, so that a switch to it is offered. */
const CATALOGUE = DAY_ONE_ADDONS.map(entry =>
  entry.id === 'chatterbox' ? { ...entry, steps: [{ step: 'voice', quality: 5, fit: 5 } as const] } : entry,
)

addWords('he', { 'As good as {against}': 'טוב כמו {against}' })

test("a Recipe starts once, from an Example or from a Pipeline on one of the person's Pages", async () => {
  const { online, noa, pageId, draft, source, current, computer } = await bakery()
  const market = await online.makePage(noa, 'Night Market')
  const [far, near, fresh] = [draft('Far', market), draft('Near'), draft('Fresh')]
  const strangers = draft('Theirs', await online.makePage(online.join('omer'), 'Elsewhere'))

  await source.start(market, far, { example: 'kinetic' })
  expect(await source.start(pageId, near, { example: 'kinetic' })).toEqual({ started: { version: 1 } })
  expect(computer.prompts).toEqual([])
  expect(await source.start(pageId, near, { example: 'kinetic' })).toMatchObject({ refused: 'has_recipe' })
  expect(await source.sources(pageId, near)).toEqual([])
  expect((await source.sources(pageId, fresh)).map(({ name }) => name)).toEqual(['Near', 'Far'])
  expect(await source.start(pageId, fresh, { copyFrom: strangers })).toMatchObject({ refused: 'no_source' })
  await source.start(pageId, fresh, { copyFrom: far })
  expect(await current(fresh)).toMatchObject({
    example: 'kinetic',
    copiedFrom: { pipelineName: 'Far' },
  })
})

test('a step takes another tool only when that is offered and ready, and is not offered it again', async () => {
  const { pageId, draft, source, changer, current, computer } = await bakery()
  const id = draft('Tales')
  await source.start(pageId, id, { example: 'storybook' })
  const use = (toolId: string, basedOn = 1, stepId = 'voice') =>
    changer.useTool(pageId, id, { stepId, toolId, basedOn })
  const offers = async (pipelineId: string | null) =>
    (await changer.advice('storybook', started.tools, pipelineId)).flatMap(({ offer }) => offer?.key ?? [])
  const started = await current(id)
  expect(started.tools[0]).toMatchObject({ tool: 'elevenlabs', need: { words: 'A calm voice' } })

  expect(await use('chatterbox', 2)).toMatchObject({ refused: 'stale' })
  expect(await use('chatterbox', 1, 'render')).toMatchObject({ refused: 'no_tool' })
  expect(await use('runway')).toMatchObject({ refused: 'not_offered' })
  expect(await use('chatterbox')).toMatchObject({
    refused: 'not_ready',
    text: expect.stringContaining('Install it first'),
  })

  const { others } = await changer.options('storybook', started.tools[0] ?? expect.unreachable())
  expect(others[0]?.note).toMatch(/^טוב כמו ElevenLabs/)

  computer.standings = { ...computer.standings, chatterbox: { state: 'ready' } }
  expect(await offers(id)).toEqual(['voice/chatterbox'])
  expect(await use('chatterbox')).toMatchObject({ saved: { version: 2 }, tool: { by: 'member' } })
  expect((await current(id)).steps.find(step => step.id === 'voice')?.settings.action).toBe(
    'chatterbox_voice',
  )
  expect(await offers(id)).toEqual([])
  expect(await offers(null)).toEqual(['voice/chatterbox'])
})

test('music that was taken out stays out of a change, and comes back with its step and a tool', async () => {
  const { pageId, draft, source, changer, pipelines, current, computer } = await bakery()
  const id = draft('Tales')
  await source.start(pageId, id, { example: 'storybook' })
  const started = await current(id)
  expect(await changer.addPart(pageId, id, { part: 'music', basedOn: 1 })).toMatchObject({
    refused: 'cannot_add',
  })
  const blueprint = chartBlueprint(started) ?? expect.unreachable()
  const silent = chooseInRecipe({ ...started, blueprint }, 'music', 'no_music')
  if (!silent.ok) expect.unreachable()
  const { steps, blueprint: without } = silent.value
  await pipelines.saveRecipe(pageId, id, {
    basedOn: 1,
    recipe: { steps },
    blueprint: without,
    alsoApplyTo: [],
  })

  computer.voice = 'A deep voice'
  expect(await changer.change(pageId, id, 'Deeper, please')).toMatchObject({ saved: { version: 3 } })
  expect(computer.prompts.at(-1)).toContain('Deeper, please')
  expect((await current(id)).tools.map(({ stepId }) => stepId)).toEqual(['voice', 'plates'])

  expect(await changer.addPart(pageId, id, { part: 'music', basedOn: 3 })).toMatchObject({
    saved: { version: 4 },
  })
  const back = await current(id)
  expect(back.steps.map(step => step.id)).toEqual(started.steps.map(step => step.id))
  expect(back.tools).toMatchObject([
    { need: { words: 'A deep voice' } },
    { stepId: 'plates' },
    { stepId: 'music' },
  ])
})

async function bakery() {
  const online = await testService()
  const noa = online.join('noa')
  const pageId = await online.makePage(noa, 'Hollow Bakery')
  const session = signedInAt(online.address, noa.token)
  const standings: AddonStandings = { elevenlabs: { state: 'ready' } }
  const computer = { standings, voice: 'A calm voice', prompts: [] as string[] }
  const world = async () => ({
    entries: CATALOGUE,
    standings: computer.standings,
    computer: UNKNOWN_COMPUTER,
  })
  const designTools = toolDesigner({
    world,
    defaults: async () => defaultAiDefaults(),
    ask: {
      async claude({ prompt }) {
        computer.prompts.push(prompt)
        return {
          kind: 'reply',
          text: `<vellora-needs>[{"step":"voice","words":"${computer.voice}"}]</vellora-needs>`,
        }
      },
    },
  })
  const answered: Record<string, string[]> = {}
  const offers = () => ({
    read: async () => answered,
    say: async (id: string, key: string) => Object.assign(answered, { [id]: [key] }),
  })
  const pipelines = onlinePipelines(session)
  return {
    online,
    noa,
    pageId,
    computer,
    pipelines,
    source: onlineRecipeStart({ ...session, exampleRecipes, designTools }),
    changer: recipeChanger({ pipelines, designTools, exampleRecipes, world, offers, language: 'he' }),
    draft: (name: string, page = pageId) =>
      addPipeline(online.service, { pageId: page, name, goal: 'Bread.' }).id,
    current: async (id: string) => (await pipelines.recipe(pageId, id)).current ?? expect.unreachable(),
  }
}
