import { createHash, randomBytes } from 'node:crypto'
import { mkdir, mkdtemp, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import {
  postChannels,
  posts as postRows,
  postVersions,
  versionFiles,
} from '@vellora/online-service/domain/posts/posts.ts'
import { livePipeline, TEST_VERSION } from '@vellora/online-service/fixtures/test-pipelines.ts'
import { testService } from '@vellora/online-service/fixtures/test-service.ts'
import { HOUR_MS } from '@vellora/records/core/calendar-days.ts'
import { readVersion } from '@vellora/records/post-sheet/post-version.ts'
import type { SeenPlan, VersionFacts } from '@vellora/records/post-sheet/upload-finish.ts'
import type { PipelineFormat } from '@vellora/records/posts/pipeline-format.ts'
import type { Autonomy } from '@vellora/records/posts/post-states.ts'
import { expect, onTestFinished, test } from 'vitest'
import { type MakingSource, onlineMaking } from '../making/sources/making-source.ts'
import { onlineStepFiles } from '../runner/post-steps/step-files-source.ts'
import { onlineService } from '../session/online-service.ts'
import { onlinePostUpload } from './post-upload.ts'

const PART = 8 * 1024 * 1024
const NO_STORAGE = expect.stringMatching(
  /^Vellora could not reach the online service's storage to send part \d of the Post's video\. Check/,
)
const JPEG = Buffer.concat([Buffer.from([0xff, 0xd8, 0xff]), randomBytes(100)])
const FACTS: VersionFacts = {
  ...TEST_VERSION,
  spent: { heygen: 0.24 },
  checks: TEST_VERSION.checks.with(1, { passed: false, reason: 'x'.repeat(2000) }),
  cover: { ms: 900, frames: [100, 900], source: 'agent' },
}

test('an upload that is cut off again and again sends no held part twice', async () => {
  const { online, parts, postId, folder } = await makerOfPost()
  const video = randomBytes(3 * PART + 1000)
  await writeFile(join(folder, 'video.mp4'), video)
  await writeFile(join(folder, 'cover.jpg'), JPEG)
  const taken: string[] = []
  const line = ['holds', 'is down', 'loses the answer', 'breaks', 'is down', 'loses the answer']

  async function unsteadyFetch(...[url, request]: Parameters<typeof fetch>): Promise<Response> {
    if (request?.method !== 'PUT') return fetch(url, request)
    const now = line.shift()
    if (now === 'is down') throw new TypeError('fetch failed')
    const breaking = now === 'breaks' ? { signal: AbortSignal.timeout(3) } : {}
    const response = await fetch(url, { ...request, ...breaking })
    if (response.ok) taken.push(new URL(String(url)).pathname)
    if (now === 'loses the answer') throw new TypeError('terminated')
    return response
  }

  const upload = onlinePostUpload({ ...parts, fetch: unsteadyFetch })
  const progress: number[] = []
  const sending = {
    postId,
    version: 1,
    video: join(folder, 'video.mp4'),
    cover: join(folder, 'cover.jpg'),
    frames: [join(folder, 'cover.jpg'), join(folder, 'none.jpg')],
    facts: FACTS,
    onProgress: (done: number) => progress.push(done),
  }
  for (let cut = 0; cut < 5; cut += 1) {
    await expect(upload.send(sending)).rejects.toMatchObject({ retryable: true, message: NO_STORAGE })
  }
  const confirmed = await upload.send(sending)
  expect(confirmed.state).toBe('needs_approval')
  expect(taken.length).toBe(new Set(taken).size)
  expect(taken).toHaveLength(5)
  expect(progress.at(-1)).toBe(video.length + JPEG.length)

  const { store, files } = online.service
  const sent = store.find(versionFiles, { postId, version: 1, kind: 'video' })
  expect(md5Of(await readFile(files.pathOf(sent?.fileId ?? '')))).toBe(md5Of(video))
  const stored = store.find(postVersions, { postId })
  const version = readVersion({ ...stored, ...stored?.extras, madeBy: null })
  expect(version).toMatchObject({ spent: { heygen: 0.24 }, cover: { frames: [100], bytes: JPEG.length } })
  expect(version?.checks?.[1]?.reason).toHaveLength(1000)
})

test.each([
  ['is not sent again', 'a video', 0],
  ['goes out as it was made again since', 'AVIDEO!', 1],
])('a video that its step left online %s', async (_, made, sent) => {
  const { online, parts, postId, folder } = await makerOfPost()
  const video = join(folder, 'video', 'video.mp4')
  await mkdir(join(folder, 'video'))
  await writeFile(join(folder, 'cover.jpg'), JPEG)
  await writeFile(video, 'a video')
  const files = [{ path: 'video/video.mp4', size: 7 }]
  const step = { postId, version: 1, stepId: 'video', postFolder: folder, files, asVersionVideo: true }
  await onlineStepFiles(parts).send(step)
  await writeFile(video, made)
  const puts: number[] = []
  const counted: typeof fetch = (url, request) => {
    if (request?.method === 'PUT') puts.push(Number(new Headers(request.headers).get('content-length')))
    return fetch(url, request)
  }
  const post = { postId, version: 1, video, cover: join(folder, 'cover.jpg'), facts: FACTS }
  await onlinePostUpload({ ...parts, fetch: counted }).send(post)
  expect(puts.filter(size => size === 7)).toHaveLength(sent)
  const { store, files: stored } = online.service
  const { fileId = '' } = store.find(versionFiles, { postId, version: 1, kind: 'video' }) ?? {}
  expect(await readFile(stored.pathOf(fileId), 'utf8')).toBe(made)
})

test('a finish whose answer was lost is asked again and changes nothing', async () => {
  const { online, parts, postId, folder } = await makerOfPost()
  const file = join(folder, 'cover.jpg')
  await writeFile(file, JPEG)
  const send = parts.service.send
  const lossy = onlinePostUpload({
    ...parts,
    service: {
      async send(method, path, options) {
        const answer = await send(method, path, options)
        return path.endsWith('/finish') ? { kind: 'no_answer', reason: 'timed out' } : answer
      },
    },
  })
  const post = { postId, version: 1, video: file, cover: file, facts: FACTS }
  await expect(lossy.send(post)).rejects.toMatchObject({ retryable: true })
  const again = await onlinePostUpload(parts).send(post)
  expect(again.state).toBe('needs_approval')
  expect(online.service.store.count(postVersions, { postId })).toBe(1)
})

test('pictures arrive in order, with the words on them and the Reel of their music', async () => {
  const { online, parts, postId, folder } = await makerOfPost('picture')
  const pictures = [join(folder, '1.jpg'), join(folder, '2.jpg')]
  for (const picture of pictures) await writeFile(picture, JPEG)
  const track = { assetId: null, name: 'A slow song' }
  const reel = { file: join(folder, '1.jpg'), facts: { seconds: 12, pictures: 2, track } }
  const upload = onlinePostUpload(parts)
  const post = { postId, version: 1, facts: { ...FACTS, lengthSeconds: null } }
  await expect(upload.sendPictures({ ...post, pictures: [], picturesSay: [] })).rejects.toThrow(
    'A Post has 1 to 20 pictures, and this one has 0.',
  )
  await upload.sendPictures({ ...post, pictures, picturesSay: ['Rye', ''], reel })
  const stored = online.service.store.list(versionFiles, { postId }, 'kind, number')
  expect(stored.map(({ kind, number, says }) => [kind, number, says])).toEqual([
    ['picture', 1, 'Rye'],
    ['picture', 2, null],
    ['reel', 1, null],
  ])
})

test.each([
  ['a stop', 'stopped', (postId: string) => postId],
  ['a Post that is gone', 'The online service could not find it', () => 'gone'],
])('%s ends an upload for good', async (_, sentence, named) => {
  const { parts, postId, folder } = await makerOfPost()
  await writeFile(join(folder, 'cover.jpg'), JPEG)
  const file = join(folder, 'cover.jpg')
  const signal = sentence === 'stopped' ? AbortSignal.abort(new Error('stopped')) : undefined
  const post = { postId: named(postId), version: 1, video: file, cover: file, facts: FACTS, signal }
  await expect(onlinePostUpload(parts).send(post)).rejects.toThrow(sentence)
})

test('a Post whose time came while it was sent is not taken', async () => {
  const { online, parts, postId, folder } = await makerOfPost()
  await writeFile(join(folder, 'cover.jpg'), JPEG)
  const file = join(folder, 'cover.jpg')
  online.passTime(48 * HOUR_MS)
  const send = onlinePostUpload(parts).send({ postId, version: 1, video: file, cover: file, facts: FACTS })
  await expect(send).rejects.toThrow(/^This Post's Slot came before its video was sent/)
  expect(online.service.store.find(postRows, { id: postId })?.state).toBe('creating')
})

test.each([
  ['made by hand', 'manual', { byHand: true }, FACTS, 'scheduled'],
  ['that passed for Autopilot', 'autopilot', { byAutopilot: true }, TEST_VERSION, 'scheduled'],
  ['that did not pass for Autopilot', 'autopilot', { byAutopilot: true }, FACTS, 'needs_approval'],
] as const)('a Post %s goes on from its upload', async (_, autonomy, by, facts, state) => {
  const { parts, postId, folder } = await makerOfPost('reel', autonomy, by)
  const file = join(folder, 'cover.jpg')
  await writeFile(file, JPEG)
  const confirmed = await onlinePostUpload(parts).send({
    postId,
    version: 1,
    video: file,
    cover: file,
    facts,
  })
  expect(confirmed.state).toBe(state)
})

test.each([
  ['moved', 'its time', { publishAt: null }, { publishAt: '2999-01-01T08:15:00.000Z' }],
  ['put on a Channel', 'its Channels', { included: false }, { included: true }],
])(
  'a Post %s by a colleague while it is sent is only scheduled once its Maker saw it',
  async (_, what, before, after) => {
    const { online, parts, postId, folder } = await makerOfPost('reel', 'manual', { byHand: true })
    const { store } = online.service
    const file = join(folder, 'cover.jpg')
    await writeFile(file, JPEG)
    const post = { postId, version: 1, video: file, cover: file, facts: FACTS }
    const send = (plan?: SeenPlan) => onlinePostUpload({ ...parts, plan }).send(post)
    function planNow(): SeenPlan {
      const { slotAt = '' } = store.find(postRows, { id: postId }) ?? {}
      const ticked = store.list(postChannels, { postId, included: true })
      return Object.fromEntries(ticked.map(({ channelId, publishAt }) => [channelId, publishAt ?? slotAt]))
    }

    store.change(postChannels, { postId }, before)
    const seen = planNow()
    store.change(postChannels, { postId }, after)
    await expect(send(seen)).rejects.toMatchObject({
      retryable: false,
      message: expect.stringContaining(`Someone changed this Post while you were looking: ${what}.`),
    })
    expect(store.find(postRows, { id: postId })?.state).toBe('creating')
    expect(await send(planNow())).toMatchObject({ state: 'scheduled' })
  },
)

/** A Post that this Computer is making, on a service of its own, with a folder for its files. */
async function makerOfPost(
  format: PipelineFormat = 'reel',
  autonomy: Autonomy = 'approve_first',
  by: Parameters<MakingSource['pickUp']>[2] = {},
) {
  const online = await testService()
  const noa = online.join('noa')
  const pageId = await online.makePage(noa, 'Hollow Bakery')
  const autopilotOn = { personId: noa.id, computerId: noa.computerId, since: '', ok: {} }
  const { posts } = livePipeline(online.service, pageId, { format, autonomy, autopilotOn })
  const postId = posts[1]?.id ?? ''
  const parts = {
    service: onlineService({ baseUrl: online.address, timeoutMs: 5000 }),
    vault: { get: async () => noa.token },
    allowLoopback: online.address,
  }
  await onlineMaking(parts).pickUp(pageId, postId, by)
  const folder = await mkdtemp(join(tmpdir(), 'vellora-post-'))
  onTestFinished(() => rm(folder, { recursive: true, force: true }))
  return { online, parts, postId, folder }
}

function md5Of(bytes: ArrayBuffer | Uint8Array): string {
  return createHash('md5').update(new Uint8Array(bytes)).digest('hex')
}
