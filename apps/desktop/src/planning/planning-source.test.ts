/*
 * Runs the planning source against a test service, so that requests, the words of refusals and
 * what the store keeps are checked together. `planning()` sets up a new service, Page, live
 * Pipeline and signed-in source for each case, and returns a `make` that varies one request. The
 * cases cover making Pipelines, refusals, and the notes that reach the team's list.
 */
import { buildOutcomes, unmetRequests } from '@vellora/online-service/domain/people/team-list.ts'
import { livePipeline } from '@vellora/online-service/fixtures/test-pipelines.ts'
import { testService } from '@vellora/online-service/fixtures/test-service.ts'
import type { NewPipelineRequest } from '@vellora/records/planning/new-pipeline-request.ts'
import { expect, test } from 'vitest'
import { onlineHelpUnmet } from '../agent-chat/help-unmet-source.ts'
import { loadExampleRecipe } from '../recipe-start/example-maker.ts'
import { signedInAt } from '../session/fixtures/test-service.ts'
import { onlinePlanning } from './planning-source.ts'

async function planning() {
  const online = await testService()
  const noa = online.join('noa')
  const pageId = await online.makePage(noa, 'Hollow Bakery')
  const { pipeline } = livePipeline(online.service, pageId)
  const deps = signedInAt(online.address, noa.token)
  const source = onlinePlanning({ ...deps, exampleRecipes: loadExampleRecipe })
  // The Page is read first, because the request below needs the ids of Channels that this Page
  // has.
  const { channels } = await source.readPage(pageId)
  const planned: NewPipelineRequest = {
    name: 'Words',
    goal: 'Say good morning.',
    channelIds: channels.map(({ id }) => id),
    cadence: [{ period: 'day', time: '09:00', channelTimes: [] }],
    autonomy: 'approve_first',
    endsOn: null,
    format: 'reel',
    picturesFrom: 1,
    picturesTo: 1,
    storyKind: 'picture',
    alsoStory: false,
    recipe: { example: 'kinetic' },
  }
  // The change is spread last, so a test names just the fields that differ. The merge is shallow:
  // a changed `recipe` replaces the whole of it.
  const make = (change: Partial<NewPipelineRequest> = {}) =>
    source.makePipeline(pageId, { ...planned, ...change })
  return { store: online.service.store, deps, source, pageId, pipeline, make }
}

test('a Pipeline is made from an Example, a copy or Clips, also when its Folders cannot be linked', async () => {
  const { source, pageId, make } = await planning()
  // Linking the Folder `gone` fails after the Pipeline is made. `make` still resolves, and
  // `first.id` can be copied from below.
  const first = await make({ linkFolders: ['gone'] })
  // `[^.]\. Link` checks that the reason lost its own full stop, so that one stands before "Link
  // them" and not two.
  expect(first.unlinked).toMatch(/^Its Library Folders were not linked: .*[^.]\. Link them/)
  await make({ name: 'Copy', recipe: { copyFrom: first.id } })
  await make({ name: 'Clips', madeFrom: 'clips' })
  const { pipelines } = await source.readPage(pageId)
  // Clips has no Example although `planned` still names `kinetic`: with `madeFrom` set to `clips`,
  // the Recipe is kept out of the request.
  expect(Object.fromEntries(pipelines.map(({ name, recipeExample }) => [name, recipeExample]))).toMatchObject(
    {
      Words: 'kinetic',
      Copy: 'kinetic',
      Clips: null,
    },
  )
})

// The first two have sentences of their own. The name of 500 letters has none, so its refusal
// names the field in brackets.
test.each<[Partial<NewPipelineRequest>, string]>([
  [{ endsOn: '2020-01-01' }, 'its end date has already gone by'],
  [{ recipe: { copyFrom: 'gone' } }, 'can no longer be copied'],
  [{ name: 'x'.repeat(500) }, 'would not make the Pipeline (name). Ask the agent'],
])('%j is refused in words', async (change, sentence) => {
  await expect((await planning()).make(change)).rejects.toThrow(sentence)
})

test("what Members went without reaches the team's list", async () => {
  const { store, deps, source, pageId, pipeline } = await planning()
  const asked = { wanted: 'dance videos', summary: 'A dance', topic: 'bread' }
  await source.noteUnmet(pageId, { ...asked, fellBackTo: 'kinetic' })
  await source.noteUnmet(pageId, { ...asked, kind: 'left_out', start: 'built_fresh' })
  await onlineHelpUnmet(deps)({ kind: 'help', question: 'What is a Zorp?' })
  await source.noteBuildOutcome(pageId, {
    pipelineId: pipeline.id,
    wanted: 'dances',
    start: 'adapted',
    goodFirstTime: true,
  })
  // Listed by `kind` and not by time: `help` was sent last and comes second.
  expect(store.list(unmetRequests, {}, 'kind')).toMatchObject([
    { kind: 'fell_back', example: 'kinetic', ...asked },
    { kind: 'help', summary: 'What is a Zorp?' },
    { kind: 'left_out', example: null },
  ])
  expect(store.list(buildOutcomes, {})).toMatchObject([{ goodFirstTime: true }])
})
