import { expect, test } from 'vitest'
import { livePipeline } from '../fixtures/test-pipelines.ts'
import { testService } from '../fixtures/test-service.ts'

test('a Post that is still being made tells the next one what its story is', async () => {
  const { service, ask, join, makePage } = await testService()
  const noa = join('noa')
  const pageId = await makePage(noa, 'Hollow Bakery')
  const [first, second] = livePipeline(service, pageId).posts
  await ask('POST', `/pages/${pageId}/posts/${first?.id}/pick-up`, noa)
  const text = { quote: 'Be kind.', hook: 'Two cups', script: 'Be kind. Always.' }
  const json = { state: 'done', position: 0, attempts: 1, text }
  await ask('PUT', `/posts/${first?.id}/versions/1/steps/script`, { ...noa, json })
  const { body } = await ask('GET', `/pages/${pageId}/posts/${second?.id}/story-memory`, noa)
  expect(body).toEqual({ briefs: [], scripts: [text] })
})
