import { join } from 'node:path'
import { pipelines } from '@vellora/online-service/domain/pipelines.ts'
import { addPost } from '@vellora/online-service/domain/posts/post-slots.ts'
import { posts, versionFiles } from '@vellora/online-service/domain/posts/posts.ts'
import { HOUR_MS } from '@vellora/records/core/calendar-days.ts'
import { expect, test } from 'vitest'
import { readJournal } from '../../src/runner/journal-file.ts'
import { setAiBehaviour } from '../stand-ins/ai/behaviour.ts'
import { aiCalls } from '../stand-ins/ai/calls.ts'
import { isRunning } from '../torture/is-running.ts'
import { launchVellora } from './journey.ts'
import { until } from './launcher/until.ts'

test('a picked-up Post is made; a quit stops it, and the next start carries on until it waits for approval', async () => {
  const vellora = await launchVellora({ as: 'noa' })
  const service = vellora.service.inside()
  const { store } = service
  const pipeline = store.find(pipelines, { name: 'Words to share' })
  if (!pipeline) throw new Error('The demo has lost its picture Pipeline.')
  const slotAt = new Date(service.now() + 5 * HOUR_MS).toISOString()
  const { id, pageId, pipelineId } = addPost(service, pipeline, { slotAt })
  await vellora.page.evaluate(() => window.vellora.home.refresh())
  await until('Home to list the Post', async () => {
    const home = await vellora.page.evaluate(() => window.vellora.home.state())
    return home.phase === 'ready' && home.posts.some(post => post.id === id)
  })
  const askedForPost = () => aiCalls(vellora.aiFolder).filter(({ cwd }) => cwd.includes(id))

  const receipt = await vellora.page.evaluate(postId => window.vellora.costOk.forPost(postId), id)
  expect(receipt).toMatchObject({ ok: true, value: { canOk: true, lines: [] } })
  setAiBehaviour(vellora.aiFolder, { fault: { is: 'hang', kind: 'look' } })
  const pickUp = () => vellora.page.evaluate(postId => window.vellora.making.pickUp(postId), id)
  expect(await pickUp()).toEqual({ ok: true, value: null })

  const look = await until('its Checks', () => askedForPost().find(({ kind }) => kind === 'look'), 300_000)
  const progress = await vellora.page.evaluate(() => window.vellora.makingProgress.current())
  expect(progress).toMatchObject([{ postId: id, step: { id: 'checks' } }])
  const steps = await vellora.page.evaluate(
    post => window.vellora.postMaking.read(post.pageId, post.pipelineId, post.id, 1),
    { id, pageId, pipelineId },
  )
  expect(steps?.saved.map(step => step.id)).toEqual(['carousel', 'pictures'])

  await vellora.quit()
  await until('the AI tool to end', () => !isRunning(look.pid))
  const journal = await readJournal(join(vellora.dataFolder, 'Posts', id))
  expect([store.find(posts, { id })?.state, journal.steps.pictures?.state]).toEqual(['creating', 'done'])

  setAiBehaviour(vellora.aiFolder, { fault: undefined })
  await vellora.restart()
  await until('the hand-in', () => store.find(posts, { id })?.state === 'needs_approval', 300_000)
  expect(askedForPost().map(({ kind }) => kind)).toEqual(['swipe pictures', 'look', 'look'])
  expect(store.count(versionFiles, { postId: id, kind: 'picture' })).toBe(3)
  expect(await pickUp()).toMatchObject({ ok: false, retryable: false })
})
