import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { expect, test } from 'vitest'
import { livePipeline, TEST_STEPS } from '../../fixtures/test-pipelines.ts'
import { testService } from '../../fixtures/test-service.ts'
import { addChannel } from '../../store/channels.ts'
import { currentRecipe, pipelinesOf } from '../../store/pipelines.ts'

test("a planned Pipeline starts from an Example, or from a copy of a Recipe on one of the person's Pages", async () => {
  const { service, pageId, make, foreign } = await bakery()
  const first = await make({
    recipe: { example: 'storybook', steps: TEST_STEPS },
    format: 'picture',
    picturesTo: 4,
  })
  const copyFrom = fieldsOf(fieldsOf(first.body).pipeline).id
  await make({ name: 'Copy', recipe: { copyFrom } })
  expect((await make({ recipe: { copyFrom: foreign.id } })).body).toEqual({ error: 'no_source' })

  const made = pipelinesOf(service.store, pageId)
  expect(made).toMatchObject([{ state: 'draft', format: 'picture', picturesTo: 4 }, { name: 'Copy' }])
  expect(made.map(({ id }) => currentRecipe(service.store, id))).toMatchObject([
    { example: 'storybook', copiedFrom: null },
    { example: 'storybook', copiedFrom: { pipelineId: copyFrom, version: 1 } },
  ])
})

test('what a Pipeline cannot be is refused, and nothing is made', async () => {
  const { service, pageId, make, foreign } = await bakery()
  const youtube = addChannel(service, { pageId, platform: 'youtube', name: 'Bakery' })
  const cases = [
    [{ channelIds: foreign.channelIds }, { problems: [{ field: 'channelIds', rule: 'unknown_channel' }] }],
    [{ endsOn: '2020-01-01' }, { problems: [{ field: 'endsOn', rule: 'past' }] }],
    [{ autonomy: 'autopilot' }, { problems: [{ field: 'autonomy' }] }],
    [{ madeFrom: 'clips', format: 'story' }, { problems: [{ field: 'madeFrom', text: expect.any(String) }] }],
    [
      { format: 'story', channelIds: [youtube.id] },
      { error: 'channels_not_allowed', text: expect.any(String) },
    ],
  ] as const
  for (const [asked, refusal] of cases) expect((await make(asked)).body).toMatchObject(refusal)
  expect(pipelinesOf(service.store, pageId)).toEqual([])
})

async function bakery() {
  const { service, ask, join, makePage } = await testService()
  const ana = join('ana')
  const pageId = await makePage(ana, 'Bakery')
  const foreign = livePipeline(service, await makePage(join('ben'), 'Market')).pipeline
  const make = (asked: object) =>
    ask('POST', `/pages/${pageId}/pipelines`, {
      token: ana.token,
      json: { name: 'Bread', goal: 'Daily bread', channelIds: [], cadence: [], ...asked },
    })
  return { service, pageId, make, foreign }
}
