import { livePipeline } from '@vellora/online-service/fixtures/test-pipelines.ts'
import { testService } from '@vellora/online-service/fixtures/test-service.ts'
import type { HomeState } from '@vellora/records/home/home-rows.ts'
import type { PageChanged } from '@vellora/records/people/live-updates.ts'
import { expect, onTestFinished, test, vi } from 'vitest'
import { startTestService, type TestAnswer } from '../session/fixtures/test-service.ts'
import { testSession } from '../session/fixtures/test-session.ts'
import { openLiveSocket } from '../session/live-socket.ts'
import { createHomeKeeper } from './home-keeper.ts'

test('Home follows what others change on the Pages, and tells who else listens', async () => {
  const { address: baseUrl, service, ask, join, makePage } = await testService()
  const noa = join('noa')
  const pageId = await makePage(noa, 'Hollow Bakery')
  const session = testSession(noa.token)
  const keeper = createHomeKeeper({ baseUrl, session, listen: openLiveSocket })
  onTestFinished(keeper.stop)
  const changes: PageChanged['change'][] = []
  keeper.onPageChanged(({ change }) => changes.push(change))
  await vi.waitFor(() => expect(changes).toEqual(['posts', 'library']))
  await keeper.refresh()
  expect(keeper.state()).toMatchObject({ phase: 'ready', pages: [{ name: 'Hollow Bakery' }], posts: [] })

  livePipeline(service, pageId)
  await vi.waitFor(() =>
    expect(keeper.state()).toMatchObject({ posts: [{ pipelineName: 'Daily bread' }, {}, {}] }),
  )
  await ask('POST', `/pages/${pageId}/settings`, { ...noa, json: { name: 'Night Bakery' } })
  await vi.waitFor(() => expect(keeper.state()).toMatchObject({ pages: [{ name: 'Night Bakery' }] }))
  service.live.changed(pageId, 'library')
  await vi.waitFor(() => expect(changes.at(-1)).toBe('library'))

  session.signOut()
  expect(keeper.state()).toEqual({ phase: 'idle' })
})

test('a Home that was read stays through reads that fail, and each new trouble is logged once', async () => {
  const home = { status: 200, json: { pages: [], posts: [] } }
  const answers: TestAnswer[] = [{ status: 500 }, { status: 200, json: { pages: [] } }, home, { status: 500 }]
  const { address: baseUrl } = await startTestService(() => answers.shift() ?? { status: 500 })
  const lines: string[] = []
  const logger = { warn: (line: string) => void lines.push(line) }
  const keeper = createHomeKeeper({ baseUrl, session: testSession(), listen: openLiveSocket, logger })
  onTestFinished(keeper.stop)
  const states: HomeState[] = []
  for (let read = 0; read < 5; read += 1) {
    await keeper.refresh()
    states.push(keeper.state())
  }
  const [unreachable, ready] = [{ phase: 'unreachable' }, { phase: 'ready', pages: [], posts: [] }]
  const old = { ...ready, isOld: true }
  expect(states).toEqual([unreachable, unreachable, ready, old, old])
  expect(lines).toEqual(
    [500, 200, 500].map(status => `Could not read Home: the online service answered ${status}, not Home`),
  )
})
