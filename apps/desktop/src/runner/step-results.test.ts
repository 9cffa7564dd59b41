import type { StepResult } from '@vellora/records/making/step-results.ts'
import { expect, test, vi } from 'vitest'
import { PermanentStepFailure } from '../base/permanent-step-failure.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'
import { type TestPost, testPost, testStep } from './fixtures/test-recipe.ts'
import { writeStepJournal } from './journal-file.ts'
import type { StepFilesToSend } from './post-steps/step-files-source.ts'
import { OrderHeldBack } from './step-failures.ts'
import { type StepResultsDeps, stepResultsWatcher } from './step-results.ts'

const VIDEO = testStep('video', 'built_in', { reads: ['script/out.txt'], writes: 'video/final.mp4' })
const STEPS = [
  testStep('script', 'ai'),
  VIDEO,
  testStep('upload', 'built_in', {
    settings: {
      action: 'upload',
      inputs: {
        report: 'script/out.txt',
        words: 'script/out.txt',
        video: 'video/final.mp4',
        cover: 'video/cover.jpg',
      },
    },
    reads: ['script/out.txt', 'video/final.mp4', 'video/cover.jpg'],
  }),
]

test('the results of the steps and their files are kept online, and none of the upload', async () => {
  const { post, online, run } = await watchedPost()
  await run({ startsEmpty: true })
  expect(online.calls).toEqual([
    'save script',
    'send video/cover.jpg video/cover.json',
    'send video/final.mp4 as the video',
    'save video',
  ])
  expect(online.saved.get('script')?.text).toEqual({ title: 'Bread' })

  // What is held as it is needs no sending.
  online.calls.length = 0
  online.stored = online.stored.map(file => (file.path === 'video/cover.json' ? { ...file, size: 1 } : file))
  await post.write('upload/out.txt', '')
  await run({})
  expect(online.calls.filter(call => call.startsWith('send'))).toHaveLength(2)
  online.calls.length = 0
  await run({})
  expect(online.calls).toEqual(['forget from 3', 'save script', 'save video'])
})

test('what cannot be sent now waits for the next step, and what is refused for good is dropped', async () => {
  const { online, run } = await watchedPost()
  const notices: string[] = []
  const fail = (retryable: boolean) => new LibraryCacheError(retryable ? 'Away.' : 'Refused.', retryable)
  online.failures.push(fail(true), fail(true), fail(false))
  await run({ onNotSaved: ({ message }) => notices.push(message) })
  // The results wait behind what is to be forgotten first.
  expect(online.calls).toEqual([
    'forget from 0',
    'forget from 0',
    'forget from 0',
    'save script',
    'send video/cover.jpg video/cover.json',
    'send video/final.mp4 as the video',
    'save video',
  ])
  expect(notices).toEqual(['Away.', 'Refused.'])
})

test('what was ordered while the online service was away is sent again before the step ends', async () => {
  const online = fakeOnline()
  const away = new LibraryCacheError('Away.', true)
  online.failures.push(away, away)
  const jobs = [{ tool: 'heygen', ids: { video_id: 'a' }, credits: 4.83 }] as const
  const entry = { state: 'running', attempts: 1, jobs } as const
  const { onOrdered } = watcherOf(online, { clock: { wait: async () => {} } })
  await onOrdered({ step: VIDEO, position: 1, outcome: 'failed', entry, postFolder: '' })
  expect(online.saved.get('video')?.orders).toEqual({ jobs })
})

const AWAY = new LibraryCacheError('Away.', true)
const NOT_YOURS = new LibraryCacheError('Made elsewhere.', false)

test.each<[string, readonly Error[], unknown]>([
  ['whose note was taken', [], undefined],
  ['whose note was taken after two answers that were lost', [AWAY, AWAY], undefined],
  ['that the online service cannot speak for', [AWAY, AWAY, AWAY], expect.any(OrderHeldBack)],
  ['that the online service refuses', [NOT_YOURS], new PermanentStepFailure('Made elsewhere.')],
])('an order %s', async (_, failures, expected) => {
  const online = fakeOnline()
  online.failures.push(...failures)
  const ordering = { tool: 'heygen', at: '2030-01-01T12:00:00.000Z', price: 4.83 } as const
  const entry = { state: 'running', attempts: 1, ordering } as const
  const { onOrdering } = watcherOf(online, { clock: { wait: async () => {} } })
  const order = { step: VIDEO, position: 1, outcome: 'failed', entry, postFolder: '' } as const
  const thrown = await onOrdering(order).catch((error: unknown) => error)
  expect(thrown).toEqual(expected)
  expect(online.saved.get('video')?.orders).toEqual(expected === undefined ? { ordering } : undefined)
})

test('an order does not wait for a storage that takes no files, which are sent later', async () => {
  const { post, online } = await watchedPost()
  await writeVideo(post)
  const { send } = online.files
  online.files.send = async ({ signal }) => {
    await vi.waitUntil(() => signal?.aborted)
    throw signal?.reason
  }
  const { onStepEnded, onOrdering } = watcherOf(online, { clock: { wait: async () => {} } })
  const { folder: postFolder } = post
  const done = { state: 'done', attempts: 1 } as const
  const ended = onStepEnded({ step: VIDEO, position: 1, outcome: 'ran', entry: done, postFolder })
  const ordering = { tool: 'elevenlabs', at: '2030-01-01T12:00:00.000Z' } as const
  const voice = { step: testStep('voice', 'tool'), position: 2, postFolder }
  await onOrdering({ ...voice, outcome: 'failed', entry: { state: 'running', attempts: 1, ordering } })
  expect([...online.saved]).toMatchObject([
    ['video', { state: 'failed' }],
    ['voice', { orders: { ordering } }],
  ])
  online.files.send = send
  await ended
  await onStepEnded({ ...voice, outcome: 'ran', entry: done })
  expect([...online.saved.values()].map(({ state }) => state)).toEqual(['done', 'done'])
})

test('files that were sent stay online when an order comes before the result that names them', async () => {
  const { post, online } = await watchedPost()
  await writeVideo(post)
  vi.spyOn(online.steps, 'save').mockRejectedValueOnce(AWAY).mockRejectedValueOnce(AWAY)
  const { onStepEnded, onOrdering } = watcherOf(online)
  const { folder: postFolder } = post
  const done = { state: 'done', attempts: 1 } as const
  await onStepEnded({ step: VIDEO, position: 1, outcome: 'ran', entry: done, postFolder })
  const ordering = { tool: 'elevenlabs', at: '2030-01-01T12:00:00.000Z' } as const
  const voice = { step: testStep('voice', 'tool'), position: 2, postFolder }
  await onOrdering({ ...voice, outcome: 'failed', entry: { state: 'running', attempts: 1, ordering } })
  await onStepEnded({ ...voice, outcome: 'ran', entry: done })
  expect([...online.saved.values()].map(({ state }) => state)).toEqual(['done', 'done'])
})

test('what was paid for a step that is made again is told with every result', async () => {
  const { post, online } = await watchedPost()
  const earlier = { spentBefore: { heygen: 4.83 }, perhapsSpent: { heygen: 1 } }
  await writeStepJournal(post.folder, { steps: {}, ...earlier })
  const entry = { state: 'done', attempts: 1 } as const
  const end = { step: VIDEO, position: 1, outcome: 'ran', entry, postFolder: post.folder } as const
  await watcherOf(online).onStepEnded(end)
  expect(online.saved.get('video')).toMatchObject(earlier)
})

test('a step that a fix leaves as it is has its files sent again, which were forgotten with its result', async () => {
  const { post, online, run } = await watchedPost()
  await run({ startsEmpty: true })
  const entry = { state: 'done', attempts: 1 } as const
  const kept = { step: VIDEO, position: 1, outcome: 'skipped', entry, postFolder: post.folder } as const
  const { onStepsForgotten, onStepEnded } = watcherOf(online)
  await onStepsForgotten(2)
  await onStepEnded(kept)
  online.calls.length = 0
  await onStepsForgotten(0)
  await onStepEnded(kept)
  expect(online.calls).toEqual([
    'forget from 0',
    'send video/cover.jpg video/cover.json',
    'send video/final.mp4 as the video',
    'save video',
  ])
})

test('a cover that a later step draws anew is kept online in place of the first', async () => {
  const steps = [...STEPS.slice(0, 2), testStep('words', 'built_in'), ...STEPS.slice(2)]
  const post = await testPost(steps)
  post.when('script', () => post.write('script/out.txt', '{}'))
  post.when('video', () => writeVideo(post))
  post.when('words', () => post.write('video/cover.jpg', 'cover with words'))
  const online = fakeOnline()
  await post.run({ watcher: watcherOf(online, { files: { service: online.files, steps } }) })
  const sizes = { stored: online.stored, saved: online.saved.get('video')?.files ?? [] }
  for (const files of Object.values(sizes)) {
    expect(files.find(({ path }) => path === 'video/cover.jpg')?.size).toBe('cover with words'.length)
  }
})

test('an answer that is no object is not kept, and the steps after it are', async () => {
  const { post, online, run } = await watchedPost()
  post.when('script', () => post.write('script/out.txt', '[]'))
  const notices: string[] = []
  await run({ startsEmpty: true, onNotSaved: ({ message }) => notices.push(message) })
  expect(notices).toEqual(['What the step SCRIPT wrote is not an object, so it is not kept online.'])
  expect([...online.saved.keys()]).toEqual(['video'])
})

/** A Post whose steps leave a text, a video, its cover and a file that is still being written. */
async function watchedPost() {
  const post = await testPost(STEPS)
  post.when('script', () => post.write('script/out.txt', '{"title":"Bread"}'))
  post.when('video', () => writeVideo(post))
  const online = fakeOnline()
  const run = (parts: Partial<StepResultsDeps>) => post.run({ watcher: watcherOf(online, parts) })
  return { post, online, run }
}

function watcherOf(online: ReturnType<typeof fakeOnline>, parts: Partial<StepResultsDeps> = {}) {
  const files = { service: online.files, steps: STEPS }
  return stepResultsWatcher({ steps: online.steps, files, postId: 'post', version: 1, ...parts })
}

async function writeVideo(post: TestPost): Promise<void> {
  await post.write('video/cover.jpg', 'cover')
  await post.write('video/cover.json', '{"seconds":1}')
  await post.write('video/final.mp4.part', 'half')
}

function fakeOnline() {
  const calls: string[] = []
  const failures: Error[] = []
  const saved = new Map<string, StepResult>()
  const online = {
    calls,
    failures,
    saved,
    stored: [] as { step: string; path: string; size: number; url: string; expiresAt: string }[],
    steps: {
      async save(_post: string, _version: number, step: string, result: StepResult) {
        call(`save ${step}`)
        const named = (file: { path: string }) => result.files.some(({ path }) => path === file.path)
        if (online.stored.filter(named).length < result.files.length) throw AWAY
        online.stored = online.stored.filter(file => file.step !== step || named(file))
        saved.set(step, result)
      },
      async forgetFrom(_post: string, _version: number, position: number) {
        call(`forget from ${position}`)
        const earlier = STEPS.slice(0, position).map(({ id }) => id)
        online.stored = online.stored.filter(({ step }) => earlier.includes(step))
      },
    },
    files: {
      async send({ stepId: step, files, asVersionVideo }: StepFilesToSend) {
        const paths = files.map(({ path }) => path)
        call(`send ${paths.join(' ')}${asVersionVideo ? ' as the video' : ''}`)
        const others = online.stored.filter(({ path }) => !paths.includes(path))
        online.stored = [...others, ...files.map(file => ({ ...file, step, url: '', expiresAt: '' }))]
      },
      list: async () => online.stored,
    },
  }

  function call(what: string) {
    calls.push(what)
    const failure = failures.shift()
    if (failure) throw failure
  }

  return online
}
