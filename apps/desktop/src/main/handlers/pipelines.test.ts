/*
 * Tests the Pipeline handlers in two ways: with no source, to see which refusal a call gets, and
 * against a test online service, to see what is really stored. The second kind starts from
 * `bakery`, which builds a Page with a YouTube Channel and a live Pipeline. Expected refusals are
 * matched by a part of their words.
 */
import { addChannel } from '@vellora/online-service/domain/channels.ts'
import { currentRecipe, type Pipeline } from '@vellora/online-service/domain/pipelines.ts'
import { posts as postRows } from '@vellora/online-service/domain/posts/posts.ts'
import { livePipeline, TEST_STEPS } from '@vellora/online-service/fixtures/test-pipelines.ts'
import { testService } from '@vellora/online-service/fixtures/test-service.ts'
import { expect, test, vi } from 'vitest'
import { onlinePipelineSettings } from '../../pipelines/pipeline-settings-source.ts'
import { onlinePipelines } from '../../pipelines/pipelines-source.ts'
import { PIPELINE_SETTINGS_CHANNELS, PIPELINES_CHANNELS } from '../../pipelines/window-calls.ts'
import { signedInAt } from '../../session/fixtures/test-service.ts'
import { askHandlers } from '../fixtures/ask-handlers.ts'
import { pipelineSettingsHandlers, pipelinesHandlers } from './pipelines.ts'

// With no service, a bad argument still gets its own refusal, and a call whose arguments all pass
// is told that the action cannot be done. The first row has three bad arguments and names the
// Page, so checks run from left to right. The day with spaces around it passes once trimmed, while
// 30 February does not exist. Null is accepted as an end date but not when restarting, which needs
// a day.
test.each([
  ['rename', ['a.b', '../x', ''], /not a Page/],
  ['rename', ['p', '../x', ''], /not a Pipeline/],
  ['rename', ['p', 'l', '  '], /^Give the Pipeline a name/],
  ['moveIdea', ['p', 'l', 'i', 'i'], /^An idea cannot be moved after itself/],
  ['moveIdea', ['p', 'l', 'i'], /not an idea/],
  ['moveIdea', ['p', 'l', 'i', null], /cannot move the idea/],
  ['saveLinked', ['p', 'l', [{ folderId: 'f', assetId: 'a' }]], /not a list of Folders/],
  ['saveCadence', ['p', 'l', 'daily'], /which Cadence it was made from/],
  ['setEndDate', ['p', 'l', null], /cannot change the end date/],
  ['setEndDate', ['p', 'l', ' 2031-02-28 '], /cannot change the end date/],
  ['setEndDate', ['p', 'l', '2031-02-30'], /^That is not a day/],
  ['restart', ['p', 'l', null], /^Choose the day it ends/],
  ['trialPost', ['p', 'l', 'poster'], /cannot read the test reel/],
  ['makeNewPost', ['p', 'o', null], /is not a time/],
  ['makeNewPost', ['p', 'o', '2001-01-01T00:00:00Z'], /^That time has passed/],
] as const)('without a service, %s of %j answers %s', async (verb, asked, message) => {
  const answer = await askHandlers(pipelinesHandlers(undefined))<unknown>(PIPELINES_CHANNELS[verb], ...asked)
  expect(answer).toEqual({ ok: false, retryable: false, message: expect.stringMatching(message) })
})

test('an edit cannot say how its version was made, and a delete survives a failing clean-up', async () => {
  const { service, ids, deps } = await bakery()
  // The clean-up on this Computer fails, as it might when a file is in use.
  const whenDeleted = vi.fn().mockRejectedValue(new Error('locked'))
  const ask = askHandlers(pipelinesHandlers(onlinePipelines(deps), whenDeleted))
  const steps = TEST_STEPS.map(step => ({ ...step, name: 'Renamed' }))

  // `start` is sent on purpose: the save succeeds, but the stored version has no start, so the
  // value was dropped on the way. Version 1 was the base, so the new one is 2.
  expect(
    await ask(PIPELINES_CHANNELS.saveRecipe, ...ids, { basedOn: 1, steps, start: 'built_fresh' }),
  ).toMatchObject({ ok: true })
  expect(currentRecipe(service.store, ids[1])).toMatchObject({ version: 2, start: null })
  expect(await ask(PIPELINES_CHANNELS.deletePipeline, ...ids)).toEqual({ ok: true, value: { deleted: true } })
  // The second deletion finds nothing to delete, so the clean-up has run once, with the Pipeline's
  // id.
  expect(await ask(PIPELINES_CHANNELS.deletePipeline, ...ids)).toMatchObject({ ok: false })
  expect(whenDeleted.mock.calls).toEqual([[ids[1]]])
})

test('a change keeps the settings it does not name, and the waiting Posts follow the Autonomy', async () => {
  const { service, ids, change } = await bakery()
  await change({ creditCaps: { heygen: 2.5 }, bestTime: true })
  // The second change names only the Autonomy. The cap of 2.5 and the best time from the first
  // change are still there, and so is the cap of 80 that neither change named.
  expect(await change({ autonomy: 'manual' })).toMatchObject({
    value: {
      autonomy: 'manual',
      creditCaps: { higgsfield: 80, heygen: 2.5 },
      bestTimeChannels: [{ posts: 0, bestHour: null }],
    },
  })
  // Counted in the service's own store, which shows that the Posts were changed and not just the
  // answer.
  expect(service.store.count(postRows, { pipelineId: ids[1], autonomy: 'manual' })).toBe(3)
})

// The first value in a row alters the Pipeline before the change is asked for. A live Pipeline is
// refused a new Format outright, while the draft in the last row gets past that rule and is
// stopped by its YouTube Channel instead.
test.each<[Partial<Pipeline>, object, RegExp]>([
  [{}, { format: 'film' }, /^A Pipeline's Format is fixed/],
  [{}, { picturesFrom: 5 }, /would not take the change: The most pictures/],
  [{ madeFrom: 'clips' }, { autonomy: 'manual' }, /nobody makes one by hand/],
  [{ madeFrom: 'clips', state: 'draft' }, { format: 'story' }, /^Only a Reel Pipeline/],
  [{ state: 'draft' }, { format: 'story' }, /cannot post to YouTube\..* Take them off/],
])('on a Pipeline with %j, %j is refused', async (given, asked, message) => {
  const { change } = await bakery(given)
  expect(await change(asked)).toEqual({
    ok: false,
    retryable: false,
    message: expect.stringMatching(message),
  })
})

// The refusal is named after the Autonomy being left: a Post in making under `approve_first` is
// the agent's, and under `manual` it is the person's.
test.each([
  ['approve_first', 'manual', 'agent_post_in_making'],
  ['manual', 'approve_first', 'manual_post_in_making'],
] as const)('a Post being made holds a switch from %s to %s, and is named', async (from, to, refusal) => {
  const { service, posts, change } = await bakery({ autonomy: from })
  // Fails the test at once if the fixture made no Posts, and leaves `id` a plain string for the
  // lines below.
  const id = posts[0]?.id ?? expect.unreachable()
  // Written straight to the store, so that one Post is in making without running anything.
  service.store.change(postRows, { id }, { state: 'creating' })
  expect(await change({ autonomy: to })).toMatchObject({
    ok: false,
    switchRefused: { refusal, posts: [{ id }] },
  })
})

/**
 * Builds in the order the records depend on each other: person, Page, Channel, Pipeline.
 */
async function bakery(given: Partial<Pipeline> = {}) {
  const online = await testService()
  const { service } = online
  const noa = online.join('noa')
  const pageId = await online.makePage(noa, 'Hollow Bakery')
  const channel = addChannel(service, { pageId, platform: 'youtube', name: 'Hollow Bakery' })
  // `given` is spread last, so a test can override any field, the Channels included.
  const { pipeline, posts } = livePipeline(service, pageId, { channelIds: [channel.id], ...given })
  const deps = signedInAt(online.address, noa.token)
  const ask = askHandlers(pipelineSettingsHandlers(onlinePipelineSettings(deps)))
  const ids = [pageId, pipeline.id] as const
  return {
    service,
    ids,
    posts,
    deps,
    // Every change goes to the same Page and Pipeline, so a test names only what it alters.
    change: (asked: object) => ask(PIPELINE_SETTINGS_CHANNELS.change, ...ids, asked),
  }
}
