import { mkdir, mkdtemp, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { bundledExampleRecipes } from '@vellora/examples/bundled-recipes.ts'
import { FRESH_MAKING } from '@vellora/online-service/domain/posts/makers.ts'
import { setVersionFile } from '@vellora/online-service/domain/posts/post-files.ts'
import { movePost } from '@vellora/online-service/domain/posts/post-moves.ts'
import { addVersion } from '@vellora/online-service/domain/posts/post-versions.ts'
import { postOn } from '@vellora/online-service/domain/posts/posts.ts'
import { livePipeline, TEST_VERSION } from '@vellora/online-service/fixtures/test-pipelines.ts'
import { testService } from '@vellora/online-service/fixtures/test-service.ts'
import { parseMadePictures } from '@vellora/records/compositions/pictures/made-pictures.ts'
import { valueRead } from '@vellora/records/core/parsed.ts'
import { expect, onTestFinished, test } from 'vitest'
import { onlinePostSheet } from '../../post-sheet/post-sheet-source.ts'
import { writeStepJournal } from '../../runner/journal-file.ts'
import { onlineStepFiles } from '../../runner/post-steps/step-files-source.ts'
import type { StepExecutor } from '../../runner/run-types.ts'
import { signedInAt } from '../../session/fixtures/test-service.ts'
import { testJob } from '../fixtures/test-job.ts'
import { onlineVersionPictures } from '../sources/version-pictures.ts'
import { makePost } from './make-post.ts'

const MANIFEST = 'pictures/pictures.json'
const { steps } = bundledExampleRecipes('swipe_pictures', { name: 'Tips', goal: '' })
const jpeg = (mark: number) => Buffer.of(0xff, 0xd8, 0xff, mark)

test('other music goes under the pictures that people left, in their order', async () => {
  const { service, address, join: sitDown, makePage } = await testService()
  const noa = sitDown('noa')
  const pageId = await makePage(noa, 'Hollow Bakery')
  const { posts } = livePipeline(service, pageId, { format: 'picture', picturesFrom: 1, picturesTo: 5 })
  const postId = posts[1]?.id ?? ''
  const making = { makerId: noa.id, computerId: noa.computerId, making: FRESH_MAKING }
  movePost(service, postOn(service.store, pageId, postId), 'creating', making)
  // The fourth was added in the Post's sheet.
  for (const number of [1, 2, 3, 4]) {
    const { id } = service.files.add(jpeg(number), 'image/jpeg')
    setVersionFile(service, { postId, version: 1, kind: 'picture', number }, id)
  }
  addVersion(service, postOn(service.store, pageId, postId), TEST_VERSION, { cover: null, reel: null })
  const online = signedInAt(address, noa.token)
  await onlinePostSheet(online).editPictures(pageId, postId, 1, { was: [1, 2, 3, 4], now: [3, 1, 4] })
  movePost(service, postOn(service.store, pageId, postId), 'changes_requested', making)

  const postsFolder = await mkdtemp(join(tmpdir(), 'vellora-posts-'))
  onTestFinished(() => rm(postsFolder, { recursive: true }))
  const folder = join(postsFolder, postId)
  const made = [1, 2, 3].map(number => ({
    ...{ file: `${number}.jpg`, width: 1080, height: 1350, bytes: 4, ratio: '4:5', text: [] },
    says: `Tip ${number}`,
  }))
  for (const { writes } of steps) await mkdir(join(folder, writes), { recursive: true })
  const safe = { x: 0, y: 0, width: 1080, height: 1350 }
  await writeFile(join(folder, MANIFEST), JSON.stringify({ pictures: made, safe }))
  for (const number of [1, 2, 3]) await writeFile(join(folder, 'pictures', `${number}.jpg`), jpeg(number))
  const done = { state: 'done', attempts: 1 } as const
  await writeStepJournal(folder, { steps: Object.fromEntries(steps.map(({ id }) => [id, done])) })

  const ran: string[] = []
  const execute: StepExecutor = async ({ id }, { output }) => {
    ran.push(id)
    await writeFile(output, '{}').catch(() => {})
  }
  const work = {
    kind: 'redo',
    redoId: 'r',
    note: 'Change the music to Closing time.',
    approved: true,
  } as const
  const post = testJob(postId, { pageId, version: 2, work, recipe: { version: 1, steps } })
  const noop = async () => {}
  const reports = {
    begin: async () => post.creditCaps,
    ...{ redoWaits: noop, costWait: noop, redoRecipe: noop, aiUsageWaits: noop, aiUsageOver: noop },
    ...{ pause: noop, step: noop, fail: noop, trialMade: noop },
  }
  await makePost({
    post,
    signal: new AbortController().signal,
    deps: {
      ...{ postsFolder, account: 'claude', reports, log: () => {} },
      clock: { now: Date.now, wait: noop },
      executors: async () => ({ ai: execute, tool: execute, built_in: execute, check: execute }),
      steps: { save: noop, read: async () => [], forgetFrom: noop },
      files: onlineStepFiles({ ...online, allowLoopback: address }),
      versionPictures: onlineVersionPictures(online),
      notConnected: async () => [],
    },
  })
  const { pictures = [] } =
    valueRead(parseMadePictures(JSON.parse(await readFile(join(folder, MANIFEST), 'utf8')))) ?? {}
  expect(pictures.map(({ says }) => says)).toEqual(['Tip 3', 'Tip 1', undefined])
  expect(await readFile(join(folder, 'pictures', pictures[2]?.file ?? ''))).toEqual(jpeg(4))
  expect(ran[0]).toBe('reel')
})
