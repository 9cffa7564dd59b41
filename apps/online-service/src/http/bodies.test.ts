import type { Clip } from '@vellora/records/footage/clip/clip.ts'
import { expect, test } from 'vitest'
import { lessons } from '../domain/lessons.ts'
import { posts } from '../domain/posts/posts.ts'
import { testAccess } from '../fixtures/test-access.ts'
import { livePipeline, TEST_STEPS } from '../fixtures/test-pipelines.ts'

const LONG = 'x'.repeat(10_000)

test('much is taken only where Recipes and the like are sent', async () => {
  const { ask, people, places } = await testAccess()
  const much = LONG.repeat(10)
  expect(await ask('POST', '/sessions', { json: { login: much } })).toMatchObject({ status: 413 })
  const recipe = `/pages/${places.pageId}/pipelines/${places.pipelineId}/recipe`
  const steps = TEST_STEPS.map((step, place) => (place === 0 ? { ...step, prompt: much } : step))
  const json = { basedOn: 1, steps, alsoApplyTo: [] }
  expect(await ask('POST', recipe, { ...people.editor, json })).toMatchObject({ status: 201 })
})

test('of what stands in lists, a text is kept short, however long it came', async () => {
  const { ask, people, places, service } = await testAccess()
  const { pageId = '', postId, pipelineId } = places
  const clips = livePipeline(service, pageId, { madeFrom: 'clips' }).pipeline.id
  const at = '2026-02-12T20:00:00.000Z'
  const clip: Clip = {
    id: '2026-02-12_twitch_maker_a1',
    createdAt: at,
    credit: { creator: LONG, platform: 'twitch', channelUrl: `https://twitch.tv/${LONG}` },
    source: { url: 'https://twitch.tv/videos/1', startS: 1, endS: 7 },
    durationS: 6,
    game: LONG,
    kind: 'fail',
    score: 7,
    reason: LONG,
    hook: LONG,
    facecam: null,
  }
  const step = { id: 'words', name: LONG }
  const boundary = { version: 1, step, position: 0, of: 2, phase: 'started', at, expectedMs: null }
  const lesson = { key: LONG, fault: LONG, text: 'Show the crumb', origin: 'added' }
  const send = async (path: string, json: object) =>
    (await ask('POST', `/pages/${pageId}/${path}`, { ...people.manager, json })).status

  expect(await send(`pipelines/${clips}/clips`, clip)).toBe(201)
  expect(await send(`posts/${postId}/making/step`, boundary)).toBe(200)
  expect(await send(`pipelines/${pipelineId}/lessons`, { lessons: [lesson] })).toBe(200)
  const kept = [...service.store.list(posts, { pageId }), ...service.store.list(lessons, { pipelineId })]
  expect(Math.max(...kept.map(row => JSON.stringify(row).length))).toBeLessThan(LONG.length)

  // Nothing reads what stands in brackets behind a time.
  const endless = { ...clip, id: '2026-02-12_twitch_maker_a2', createdAt: `1 Jan 2026 (${LONG})` }
  expect(await send(`pipelines/${clips}/clips`, endless)).toBe(400)
})
