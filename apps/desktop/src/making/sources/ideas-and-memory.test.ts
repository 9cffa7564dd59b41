import { NO_MEMORY } from '@vellora/examples/storybook/story-memory.ts'
import { addIdea, ideas } from '@vellora/online-service/domain/ideas.ts'
import { movePost } from '@vellora/online-service/domain/posts/post-moves.ts'
import { addVersion } from '@vellora/online-service/domain/posts/post-versions.ts'
import { stepResults } from '@vellora/online-service/domain/posts/posts.ts'
import { livePipeline, TEST_VERSION } from '@vellora/online-service/fixtures/test-pipelines.ts'
import { testService } from '@vellora/online-service/fixtures/test-service.ts'
import { expect, test, vi } from 'vitest'
import { signedInAt, startTestService } from '../../session/fixtures/test-service.ts'
import { ideaTaker } from './idea-taker.ts'
import { pageContextLines } from './page-context.ts'
import { storyMemoryReader } from './story-memory.ts'

const NEVER = new AbortController().signal
const DONE = { state: 'done', attempts: 1, creditsUsed: 0, error: null, files: [], assets: [] } as const

test('a step that writes a Post is told its idea and what the Posts before it were about', async () => {
  const online = await testService()
  const { service } = online
  const noa = online.join('noa')
  const pageId = await online.makePage(noa, 'Hollow Bakery')
  const { pipeline, posts } = livePipeline(service, pageId)
  const [past = neverThere(), next = neverThere()] = posts
  addIdea(service, { pipelineId: pipeline.id, text: 'Closed tomorrow', addedBy: noa.id })
  service.store.change(ideas, { pipelineId: pipeline.id }, { addedAt: '2026-12-30T12:00:00.000Z' })
  const brief = { lane: 'craft', theme: 'patience', idea: 'A baker waits.' }
  const script = { quote: 'Good bread takes time.', hook: 'Wait.', script: 'He waits.' }
  for (const [position, text] of [brief, script].entries()) {
    const result = { ...DONE, position, text }
    const place = { postId: past.id, version: 1, stepId: `step-${position}`, position }
    service.store.insert(stepResults, { ...place, result, savedAt: '', computerId: null })
  }
  const making = movePost(service, past, 'creating')
  addVersion(service, making, TEST_VERSION, { cover: null, reel: null })

  movePost(service, next, 'creating')

  const log = vi.fn()
  const reader = readersAt(online.address, { log, token: noa.token })
  expect(await reader.take(pageId, next.id, NEVER)).toBe('Closed tomorrow (written on Wednesday, 2026-12-30)')
  expect(await reader.take(pageId, past.id, NEVER)).toBeUndefined()
  expect(await reader.remember(pageId, next.id, NEVER)).toEqual({
    ideas: [],
    briefs: [brief],
    scripts: [script],
    said: [script.quote],
  })
  expect(await reader.remember(pageId, past.id, NEVER)).toEqual(NO_MEMORY)
  expect(log).not.toHaveBeenCalled()
})

test.each([
  ['that is busy for a while', [503, 503, 200], [1000, 2000], true],
  ['that stays busy', [503, 503, 503], [1000, 2000], false],
  ['that refuses', [404], [], false],
])('a service %s is asked again as long as it helps', async (_, statuses, waits, isAnswered) => {
  for (const [read, json] of [
    ['take', { idea: { text: 'Rye' } }],
    ['remember', { briefs: [], scripts: [] }],
  ] as const) {
    const left = [...statuses]
    const { address } = await startTestService(() => ({ status: left.shift() ?? 500, json }))
    const [log, pause] = [vi.fn(), vi.fn(async () => {})]
    const answer = readersAt(address, { log, pause })[read]('p', 'a', NEVER)
    if (isAnswered) expect(await answer).toBeTruthy()
    else if (read === 'take') expect(await answer).toBeUndefined()
    else await expect(answer).rejects.toThrow(/^Vellora could not read what the Pipeline's past Posts/)
    expect(pause.mock.calls).toEqual(waits.map(ms => [ms, NEVER]))
    expect(log).toHaveBeenCalledTimes(read === 'take' && !isAnswered ? 1 : 0)
  }
})

test('nobody asks again once the making is stopped', async () => {
  const stop = new AbortController()
  const { address, calls } = await startTestService(() => ({ status: 503 }))
  const reader = readersAt(address, { pause: async () => stop.abort() })
  await expect(reader.remember('p', 'a', stop.signal)).rejects.toThrow(/is busy/)
  expect(calls).toHaveLength(1)
})

test('a Page is told by its name and the goals of its Pipelines, each on a line', () => {
  const pipeline = (id: string, goal: string) => ({ id, name: id, goal })
  const others = Array.from({ length: 10 }, (_, place) =>
    pipeline(`l${place}`, place === 0 ? ' ' : 'Sell\n rye'),
  )
  const long = `${'word '.repeat(70)}`
  const lines = pageContextLines(
    { pageName: ' Bakery ', pipelines: [pipeline('own', long), ...others] },
    'own',
  )
  expect(lines?.split('\n')).toEqual([
    'The Page is "Bakery".',
    `This Pipeline's goal as it is now: ${'word '.repeat(60).trim()}`,
    "The Page's other Pipelines:",
    ...Array.from({ length: 8 }, (_, place) => `- l${place + 1}: Sell rye`),
  ])
  expect(pageContextLines({ pageName: ' ', pipelines: [pipeline('own', '')] }, 'own')).toBeUndefined()
})

type Given = {
  readonly token?: string
  readonly log?: (line: string) => void
  readonly pause?: () => Promise<void>
}

function readersAt(baseUrl: string, { token, log = () => {}, pause = async () => {} }: Given) {
  const dependencies = { ...signedInAt(baseUrl, token), pause }
  return { take: ideaTaker({ ...dependencies, log }), remember: storyMemoryReader(dependencies) }
}

function neverThere(): never {
  throw new Error('The list is empty.')
}
