import { fieldsOf, isRecord } from '@vellora/records/core/parsed.ts'
import { readLessons } from '@vellora/records/lessons/lessons.ts'
import { readLibraryView } from '@vellora/records/library/library-view.ts'
import { readBell } from '@vellora/records/notifications/notification-bell.ts'
import { NOTIFICATION_EVENTS } from '@vellora/records/notifications/notification-events.ts'
import { readPipelineIdeas } from '@vellora/records/pipelines/pipeline-ideas.ts'
import { readPipelinesList } from '@vellora/records/pipelines/pipelines-list.ts'
import { readPipelineRecipe } from '@vellora/records/pipelines/recipe/recipe-versions.ts'
import { readTrialPost } from '@vellora/records/pipelines/trial-post.ts'
import { POST_STATES } from '@vellora/records/posts/post-states.ts'
import { checkAgainstSchema } from '@vellora/records/recipes/answer-schema.ts'
import { readStatsView } from '@vellora/records/stats/stats-headline.ts'
import { readStatsPosts } from '@vellora/records/stats/stats-posts.ts'
import { expect, test } from 'vitest'
import { pages } from '../domain/pages.ts'
import { people } from '../domain/people/people.ts'
import { startSession } from '../domain/people/sessions.ts'
import { pipelines as pipelinesTable } from '../domain/pipelines.ts'
import { recipeInUse } from '../domain/posts/clips.ts'
import { posts, versionFiles } from '../domain/posts/posts.ts'
import { savedSteps } from '../domain/posts/step-results.ts'
import { testService } from '../fixtures/test-service.ts'
import { fillWithDemo } from './demo.ts'

test('the demo has something to show on every screen of a Pipeline, the Library and Stats', async () => {
  const { service, dataFolder, ask } = await testService()
  await fillWithDemo(service, dataFolder)
  const noa = service.store.find(people, { username: 'noa' })
  const pageId = service.store.find(pages, { name: 'Hollow Bakery' })?.id ?? ''
  if (!noa) throw new Error('Noa is not there.')
  const token = startSession(service, noa, { phoneName: 'Test', phonePlatform: 'other', phoneWay: 'qr' })
  const readOn = async (id: string, path: string) => (await ask('GET', `/pages/${id}${path}`, { token })).body
  const read = (path: string) => readOn(pageId, path)

  const list = readPipelinesList(await read('/pipelines-list'), pageId)
  expect(list.ok || list.problems).toBe(true)
  const { pipelines = [] } = list.ok ? list.value : {}
  expect(new Set(pipelines.map(({ state }) => state)).size).toBe(5)
  expect(new Set(pipelines.map(({ format }) => format)).size).toBe(4)
  expect(new Set(pipelines.flatMap(({ suggestion }) => suggestion?.kind ?? [])).size).toBe(2)
  expect(pipelines.filter(({ noteTip }) => noteTip)).toHaveLength(1)

  const trials = new Set<string | undefined>()
  for (const { id, pageId: on } of service.store.list(pipelinesTable, {})) {
    const of = `/pipelines/${id}`
    const trial = readTrialPost(await readOn(on, `${of}/trial-post`), on, id)
    const results = [
      trial,
      readPipelineRecipe(await readOn(on, `${of}/recipe`), on, id),
      readPipelineIdeas(await readOn(on, `${of}/ideas`), on, id),
    ]
    expect(results.flatMap(result => (result.ok ? [] : result.problems))).toEqual([])
    const lessons = await readOn(on, `${of}/lessons`)
    expect(isRecord(lessons) && readLessons(lessons)).toEqual(isRecord(lessons) && lessons.lessons)
    if (trial.ok) trials.add(trial.value.trialPost?.state)
  }
  expect([...trials].toSorted()).toEqual(['creating', 'failed', 'needs_approval', 'unclaimed', undefined])
  expect(new Set(service.store.list(posts, {}).map(({ state }) => state)).size).toBe(POST_STATES.length)
  const bell = readBell((await ask('GET', '/notifications', { token })).body)
  expect(bell.ok && new Set(bell.value.notifications.map(({ event }) => event)).size).toBe(
    NOTIFICATION_EVENTS.length,
  )

  const library = readLibraryView(await read('/library'), pageId)
  expect(library.ok && new Set(library.value.assets.map(({ type }) => type)).size).toBe(5)
  const asked = { pageId, days: 90, platform: 'all' } as const
  const headline = readStatsView(await read('/stats?days=90'), asked)
  expect(headline.ok && headline.value.headline.cards.map(({ value }) => value !== null)).toEqual([
    true,
    true,
    true,
    true,
  ])
  const ranked = readStatsPosts(await read('/stats/posts?days=90'), asked)
  expect(ranked.ok && ranked.value.posts.length).toBeGreaterThan(300)

  // With a Page go its own files alone.
  const garden = service.store.find(pages, { name: 'Slow Garden' })
  const deleted = await ask('DELETE', `/pages/${garden?.id}`, { token, json: { name: garden?.name } })
  expect(deleted.status).toBe(204)
  const lost = service.store.list(versionFiles, {}).filter(({ fileId }) => !service.files.find(fileId))
  expect(lost).toEqual([])
})

test('a Redo in the demo begins with what the AI answered, whatever the Post is made of', async () => {
  const { service, dataFolder } = await testService()
  const { store } = service
  await fillWithDemo(service, dataFolder)
  const misfits = new Map<string, readonly string[]>()
  for (const { id, pipelineId } of store.list(posts, { state: 'needs_approval', trial: false })) {
    const { steps = [], example = '' } = recipeInUse(store, pipelineId) ?? {}
    const [answer] = savedSteps(store, id, 1)
    const { settings } = fieldsOf(steps.map(fieldsOf).find(step => step.id === answer?.step))
    misfits.set(example, checkAgainstSchema(answer?.text, fieldsOf(fieldsOf(settings).schema)))
  }
  expect(Object.fromEntries(misfits)).toEqual({ kinetic: [], story: [], swipe_pictures: [], talking: [] })
})
