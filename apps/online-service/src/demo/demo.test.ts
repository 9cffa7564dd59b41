import { isRecord } from '@vellora/records/core/parsed.ts'
import { readLibraryView } from '@vellora/records/library/library-view.ts'
import { readLessons } from '@vellora/records/pipelines/lessons/lessons.ts'
import { readPipelineIdeas } from '@vellora/records/pipelines/pipeline-ideas.ts'
import { readPipelinesList } from '@vellora/records/pipelines/pipelines-list.ts'
import { readTrialPost } from '@vellora/records/pipelines/trial-post.ts'
import { readPipelineRecipe } from '@vellora/records/recipes/recipe-versions.ts'
import { readStatsView } from '@vellora/records/stats/stats-headline.ts'
import { readStatsPosts } from '@vellora/records/stats/stats-posts.ts'
import { expect, test } from 'vitest'
import { testService } from '../fixtures/test-service.ts'
import { pages } from '../store/pages.ts'
import { people } from '../store/people.ts'
import { startSession } from '../store/sessions.ts'
import { fillWithDemo } from './demo.ts'

test('the demo has something to show on every screen of a Pipeline, the Library and Stats', async () => {
  const { service, dataFolder, ask } = await testService()
  await fillWithDemo(service, dataFolder)
  const noa = service.store.find(people, { username: 'noa' })
  const pageId = service.store.find(pages, { name: 'Hollow Bakery' })?.id ?? ''
  if (!noa) throw new Error('Noa is not there.')
  const token = startSession(service, noa, { phoneName: 'Test', phonePlatform: 'other', phoneWay: 'qr' })
  const read = async (path: string) => (await ask('GET', `/pages/${pageId}${path}`, { token })).body

  const list = readPipelinesList(await read('/pipelines-list'), pageId)
  expect(list.ok || list.problems).toBe(true)
  const { pipelines = [] } = list.ok ? list.value : {}
  expect(new Set(pipelines.map(({ state }) => state)).size).toBe(5)
  expect(new Set(pipelines.map(({ format }) => format)).size).toBe(4)
  expect(new Set(pipelines.flatMap(({ suggestion }) => suggestion?.kind ?? [])).size).toBe(2)
  expect(pipelines.filter(({ noteTip }) => noteTip)).toHaveLength(1)

  const trials = new Set<string | undefined>()
  for (const { id } of pipelines) {
    const of = `/pipelines/${id}`
    const trial = readTrialPost(await read(`${of}/trial-post`), pageId, id)
    const results = [
      trial,
      readPipelineRecipe(await read(`${of}/recipe`), pageId, id),
      readPipelineIdeas(await read(`${of}/ideas`), pageId, id),
    ]
    expect(results.flatMap(result => (result.ok ? [] : result.problems))).toEqual([])
    const lessons = await read(`${of}/lessons`)
    expect(isRecord(lessons) && readLessons(lessons)).toEqual(isRecord(lessons) && lessons.lessons)
    if (trial.ok) trials.add(trial.value.trialPost?.state)
  }
  expect([...trials].toSorted()).toEqual(['creating', 'failed', 'needs_approval', 'unclaimed', undefined])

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
  const posts = readStatsPosts(await read('/stats/posts?days=90'), asked)
  expect(posts.ok && posts.value.posts.length).toBeGreaterThan(300)
})
