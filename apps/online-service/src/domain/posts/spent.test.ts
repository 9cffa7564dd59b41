import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join as pathOf } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { expect, onTestFinished, test } from 'vitest'
import { openStore } from '../../base/database.ts'
import { livePipeline, TEST_VERSION } from '../../fixtures/test-pipelines.ts'
import { testService } from '../../fixtures/test-service.ts'
import { postLifeArea } from '../../routes/post-life.ts'
import { movePost } from './post-moves.ts'
import { addVersion } from './post-versions.ts'
import { postOn, postVersions } from './posts.ts'
import { spentSoFar } from './spent-so-far.ts'
import { saveStepResult } from './step-results.ts'

test('what a Post cost before its tools were counted one by one is kept as one sum', () => {
  const folder = mkdtempSync(pathOf(tmpdir(), 'vellora-old-costs-'))
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }))
  const path = pathOf(folder, 'data')
  const { area = '', scripts = [] } = postLifeArea.migrations ?? {}
  openStore(path, [{ area, scripts: scripts.slice(0, 2) }]).close()
  const before = new DatabaseSync(path, { enableForeignKeyConstraints: false })
  for (const [number, credits] of [14, 0].entries()) {
    before.exec(`INSERT INTO postVersions VALUES ('p', ${number}, null, '', 6, ${credits}, null, null,
      'null', '{}', '{}', 'null', 'null', 'null', 'null', 'null', 'null', 'null', '{"platesReport":"Fine."}')`)
  }
  before.close()

  const store = openStore(path, [{ area, scripts }])
  onTestFinished(store.close)
  expect(store.list(postVersions, {}, 'number').map(({ extras }) => extras)).toEqual([
    { platesReport: 'Fine.', spent: { credits: 14 } },
    { platesReport: 'Fine.' },
  ])
})

test('an application that counts all tools as one sum reports it, and reads it again', async () => {
  const { service, ask, join, makePage } = await testService()
  const noa = join('noa')
  const pageId = await makePage(noa, 'Hollow Bakery')
  const { pipeline } = livePipeline(service, pageId, { state: 'draft' })
  const trial = `/pages/${pageId}/pipelines/${pipeline.id}/trial-post`
  const { postId } = fieldsOf((await ask('POST', trial, noa)).body)
  const files = [{ step: { id: 'voice', name: 'Voice' }, kind: 'voice', path: 'voice/line.mp3' }]
  const report = { ...noa, json: { version: 1, files, creditsSpent: 13.6 } }
  expect((await ask('POST', `/pages/${pageId}/posts/${postId}/making/trial-made`, report)).status).toBe(200)

  const cost = { creditsUsed: 14, spent: { credits: 13.6 } }
  expect((await ask('GET', trial, noa)).body).toMatchObject({ trialPost: cost })
  expect((await ask('GET', `/pages/${pageId}/posts/${postId}`, noa)).body).toMatchObject({ versions: [cost] })
})

test('what a new Version keeps is paid once, also while its files are not sent again', async () => {
  const { service, join, makePage } = await testService()
  const noa = join('noa')
  const pageId = await makePage(noa, 'Hollow Bakery')
  const { posts } = livePipeline(service, pageId)
  const post = movePost(service, postOn(service.store, pageId, posts[1]?.id ?? ''), 'creating')
  const jobs = [{ tool: 'elevenlabs', ids: { id: 'a' }, credits: 43 }]
  const result = { position: 0, attempts: 1, creditsUsed: 43, text: null, assets: [], files: [] } as const
  const step = { postId: post.id, stepId: 'voice', personId: noa.id, savedAt: '' }
  const startedAt = '2030-01-01T12:00:00.000Z'
  const done = { ...result, state: 'done', error: null, startedAt } as const
  const kept = { ...result, state: 'failed', error: 'Not sent.', startedAt, orders: { jobs } } as const
  saveStepResult(service.store, { ...step, version: 1 }, done, 'c')
  const spent = { elevenlabs: 43 }
  const made = addVersion(service, post, { ...TEST_VERSION, spent }, { cover: null, reel: null })
  saveStepResult(service.store, { ...step, version: 2 }, kept, 'c')
  expect(spentSoFar(service.store, made).spent).toEqual(spent)
})
