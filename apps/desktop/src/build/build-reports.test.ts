import { mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { members } from '@vellora/online-service/domain/pages.ts'
import { computers } from '@vellora/online-service/domain/people/sessions.ts'
import { livePipeline } from '@vellora/online-service/fixtures/test-pipelines.ts'
import { type TestPerson, testService } from '@vellora/online-service/fixtures/test-service.ts'
import { BUILD_MADE_FROM } from '@vellora/records/builds/build-folder.ts'
import type { BuildResult } from '@vellora/records/builds/build-result.ts'
import { type BuildView, endBuildView, startBuildView } from '@vellora/records/builds/build-wait.ts'
import { MINUTE_MS } from '@vellora/records/core/calendar-days.ts'
import type { PageChanged } from '@vellora/records/people/live-updates.ts'
import { expect, onTestFinished, test } from 'vitest'
import { createListeners } from '../base/listeners.ts'
import { onlinePipelines } from '../pipelines/pipelines-source.ts'
import { onlinePlanning } from '../planning/planning-source.ts'
import { loadExampleRecipe } from '../recipe-start/example-maker.ts'
import { signedInAt } from '../session/fixtures/test-service.ts'
import { createBuildReports } from './build-reports.ts'
import { scratchFolder } from './fixtures/test-build.ts'

const RESULT: BuildResult = {
  ...{ pipelineId: '', kind: 'passed', tries: 1, freeDraft: false, start: 'as_it_is' },
  ...{ fixed: [], stillWrong: [], stillWrongLines: [], offered: [], changes: [] },
}

test('a Build keeps everybody else on the Page from making the same until it is made, or its Computer goes away', async () => {
  const online = await testService()
  const { store } = online.service
  const [noa, amir] = [online.join('noa'), online.join('amir')]
  const pageId = await online.makePage(noa, 'Hollow Bakery')
  store.insert(members, { pageId, personId: amir.id, access: 'editor', joinedAt: '' })
  const { pipeline } = livePipeline(online.service, pageId, { state: 'draft' })
  const isThere = () =>
    store.change(
      computers,
      { id: noa.computerId },
      { lastSeenAt: new Date(online.service.now()).toISOString() },
    )
  isThere()
  const makeTrial = ({ token }: TestPerson) =>
    online.ask('POST', `/pages/${pageId}/pipelines/${pipeline.id}/trial-post`, { token })
  const seenBy = async ({ token }: TestPerson) =>
    (await onlinePipelines(signedInAt(online.address, token)).list(pageId)).pipelines[0]?.test

  const changes = createListeners<[PageChanged]>()
  const views = createListeners<[BuildView]>()
  let view = startBuildView(
    {
      pageId,
      pipelineId: pipeline.id,
      name: 'Words',
      format: 'reel',
      computer: 'no_graphics_card',
      price: [],
    },
    0,
  )
  let result: BuildResult | undefined
  const { reportBuilds } = onlinePlanning({
    ...signedInAt(online.address, noa.token),
    exampleRecipes: loadExampleRecipe,
  })
  const folder = await scratchFolder()
  mkdirSync(join(folder, pipeline.id))
  writeFileSync(join(folder, pipeline.id, BUILD_MADE_FROM), JSON.stringify({ start: { pageId } }))
  let isConnected = false
  const startReports = () =>
    createBuildReports({
      folder,
      home: { onPageChanged: changes.add },
      planning: {
        reportBuilds: (...builds) =>
          isConnected ? reportBuilds(...builds) : Promise.reject(new Error('No connection.')),
      },
      starter: { building: () => !view.ended, waits: () => [view], onChange: views.add },
      results: { result: async () => result },
      member: () => noa.id,
    })
  const reports = startReports()
  onTestFinished(reports.stop)

  views.emit(view)
  isConnected = true
  changes.emit({ type: 'page_changed', pageId, change: 'posts' })
  await expect.poll(() => seenBy(amir)).toEqual({ stage: 'building', maker: 'noa' })
  expect(await seenBy(noa)).toBeUndefined()
  expect(await makeTrial(amir)).toMatchObject({ status: 409, body: { rule: 'being_made' } })

  const { lastSeenAt } = store.find(computers, { id: noa.computerId }) ?? {}
  online.passTime(4 * MINUTE_MS)
  expect(await seenBy(amir)).toEqual({ stage: 'building', maker: 'noa', awaySince: lastSeenAt })
  isThere()
  result = RESULT
  view = endBuildView(view, { kind: 'nothing', why: '', aiSteps: 1 }, 1)
  views.emit(view)
  await expect.poll(() => seenBy(amir)).toEqual({ stage: 'built', maker: 'noa' })
  result = { ...RESULT, accepted: new Date().toISOString() }
  reports.update(pageId)
  await expect.poll(() => seenBy(amir)).toBeUndefined()

  // Thrown away just before a quit, which left no time to tell.
  result = RESULT
  reports.update(pageId)
  await expect.poll(() => seenBy(amir)).toEqual({ stage: 'built', maker: 'noa' })
  await expect.poll(() => readFileSync(join(folder, 'told.json'), 'utf8')).toContain(pageId)
  reports.stop()
  rmSync(join(folder, pipeline.id), { recursive: true })
  const later = startReports()
  onTestFinished(later.stop)
  changes.emit({ type: 'page_changed', pageId, change: 'posts' })
  await expect.poll(() => seenBy(amir)).toBeUndefined()
  expect(await makeTrial(amir)).toMatchObject({ status: 201 })

  // Nothing was heard from his Computer yet, but for its own question.
  const seesStuck = async ({ token }: TestPerson) => {
    const source = onlinePipelines(signedInAt(online.address, token))
    return (await source.trialPost(pageId, pipeline.id)).trialPost?.stuck
  }
  expect([await seesStuck(noa), await seesStuck(amir)]).toEqual([true, undefined])
})
