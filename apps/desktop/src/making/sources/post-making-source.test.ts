import { livePipeline, TEST_STEPS } from '@vellora/online-service/fixtures/test-pipelines.ts'
import { testService } from '@vellora/online-service/fixtures/test-service.ts'
import { expect, test, vi } from 'vitest'
import { onlinePipelines } from '../../pipelines/pipelines-source.ts'
import { onlinePastStepTimes } from '../../runner/post-steps/past-step-times.ts'
import { signedInAt } from '../../session/fixtures/test-service.ts'
import { postMakingSource } from './post-making-source.ts'

test("a step list's Recipe is read once in five minutes, and a failed read is not kept", async () => {
  const online = await testService()
  const noa = online.join('noa')
  const pageId = await online.makePage(noa, 'Hollow Bakery')
  const { pipeline, posts } = livePipeline(online.service, pageId)
  const deps = signedInAt(online.address, noa.token)
  const recipe = vi.fn(onlinePipelines(deps).recipe).mockRejectedValueOnce(new Error('Offline.'))
  const steps = { read: () => Promise.reject(new Error('Offline.')) }
  let now = 0
  const source = postMakingSource({
    recipe,
    steps,
    past: onlinePastStepTimes(deps),
    log: () => {},
    now: () => now,
  })
  const read = () => source.read({ pageId, pipelineId: pipeline.id, postId: posts[0]?.id ?? '', version: 1 })

  expect(await read()).toBeNull()
  const [list] = await Promise.all([read(), read()])
  expect(list).toMatchObject({ steps: TEST_STEPS.map(({ id }) => ({ id })), saved: [] })
  for (const [time, reads] of [
    [300_000, 2],
    [300_001, 3],
  ] as const) {
    now = time
    await read()
    expect(recipe).toHaveBeenCalledTimes(reads)
  }
})
