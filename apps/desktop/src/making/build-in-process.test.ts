import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { DRAFT, START, scratchFolder } from '../build/fixtures/test-build.ts'
import { buildInProcess } from './build-in-process.ts'
import { testJob } from './fixtures/test-job.ts'
import { createPostMaker } from './post-maker.ts'
import { type MakingOutcome, STOPPED } from './process/worker-protocol.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('a Build says that it waits for a Post that is being made, and when it goes on', async () => {
  const post = Promise.withResolvers<MakingOutcome>()
  const { setPosts, exclusively } = createPostMaker({
    make: () => post.promise,
    sleepBlocker: { start() {}, stop() {} },
  })
  const said: string[] = []
  const build = async () => {
    const folder = await scratchFolder()
    const job = { start: START, recipe: DRAFT, request: '', folder, computer: 'graphics_card' } as const
    const watch = {
      signal: new AbortController().signal,
      onEvent: ({ kind }: { readonly kind: string }) => said.push(kind),
    }
    await buildInProcess({ make: async () => STOPPED, exclusively })(job, watch).catch(() =>
      said.push('ended'),
    )
  }
  await build()
  expect(said).toEqual(['carrying_on', 'ended'])

  setPosts([testJob('post')])
  const queued = build()
  await vi.waitFor(() => expect(said).toEqual(['carrying_on', 'ended', 'waiting']))
  post.resolve({ kind: 'handed_in' })
  await queued
  expect(said).toEqual(['carrying_on', 'ended', 'waiting', 'carrying_on', 'ended'])
})
