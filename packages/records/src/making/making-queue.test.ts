import { expect, test } from 'vitest'
import { defaultAiDefaults } from '../accounts/ai-accounts.ts'
import { DEFAULT_CREDIT_CAPS } from '../costs/cost-tools.ts'
import type { MakingPost, MakingWork } from './making-post.ts'
import { EMPTY_QUEUE, finishJob, postsInQueue, reconcile, startNext, staysAwake } from './making-queue.ts'

function job(postId: string, hour = 12, work: MakingWork = { kind: 'make' }): MakingPost {
  return {
    pageId: 'page',
    postId,
    pipelineId: 'line',
    deadline: hour < 10 ? 'soon' : `2025-03-01T${hour}:00:00Z`,
    version: 1,
    work,
    fixCap: 'free',
    creditCaps: DEFAULT_CREDIT_CAPS,
    ai: defaultAiDefaults().choices,
    recipe: null,
    costExtras: {},
    costOks: 0,
    stepRetries: 0,
  }
}

test('jobs wait in the order of their deadlines, each once', () => {
  const fix = job('b', 12, { kind: 'fix', fixId: 'f' })
  const fresh = [job('z', 0), job('c', 13), fix, job('b'), job('a'), job('a', 10), job('ended', 10)]
  const { waiting } = reconcile(EMPTY_QUEUE, fresh, new Set(['ended/make']))
  expect(waiting).toEqual([job('a'), fix, job('b'), job('c', 13), job('z', 0)])
})

test('the job being made goes on, whether or not a fresh list names it', () => {
  const queue = startNext(reconcile(EMPTY_QUEUE, [job('a'), job('b')]))
  expect(queue).toEqual({ making: job('a'), waiting: [job('b')] })
  expect(startNext(queue)).toBe(queue)
  expect(reconcile(queue, [job('a', 13)])).toEqual({ making: job('a'), waiting: [] })
  expect(reconcile(queue, [])).toEqual({ making: job('a'), waiting: [] })
})

test('the Computer stays awake until the last job has ended', () => {
  const last = startNext(finishJob(startNext(reconcile(EMPTY_QUEUE, [job('a'), job('b')]))))
  expect([postsInQueue(last), staysAwake(last)]).toEqual([1, true])
  const empty = finishJob(last)
  expect([postsInQueue(empty), staysAwake(empty)]).toEqual([0, false])
  expect(finishJob(empty)).toBe(empty)
  expect(startNext(empty)).toBe(empty)
})
