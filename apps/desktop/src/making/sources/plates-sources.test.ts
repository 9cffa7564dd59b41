import { writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { addRecipeVersion } from '@vellora/online-service/domain/pipelines.ts'
import { livePipeline } from '@vellora/online-service/fixtures/test-pipelines.ts'
import { testService } from '@vellora/online-service/fixtures/test-service.ts'
import { DAY_MS } from '@vellora/records/core/calendar-days.ts'
import { expect, test } from 'vitest'
import { startTestService } from '../../session/fixtures/test-service.ts'
import { onlineService } from '../../session/online-service.ts'
import { onlineGrokFiles, onlineGrokPlates } from './grok-plates-source.ts'
import { onlineKlein } from './klein-source.ts'
import { onlineMaking } from './making-source.ts'

const VIA = 'hollow/plates'
const PLATE = `${'ab12'.repeat(5)}.png`

test('a Post waits for the plates that it asked of Grok, and klein paints the missing ones', async () => {
  const online = await testService()
  const noa = online.join('noa')
  const pageId = await online.makePage(noa, 'Hollow Bakery')
  const { pipeline, posts } = livePipeline(online.service, pageId)
  const steps = [{ id: 'plates', kind: 'tool', tool: 'grok', settings: { via: VIA } }]
  addRecipeVersion(online.service, { pipelineId: pipeline.id, example: 'storybook', steps })
  const post = posts[2]?.id ?? ''
  const sources = sourcesOf(online.address, noa.token)
  await sources.making.pickUp(pageId, post)

  const request = `vellora-2030-01-01-${post.slice(0, 8)}-0a1b2c`
  const asked = { post, via: VIA, request, content: '{}\n', step: { id: 'plates', name: 'Plates' } }
  await expect(sources.grok({ ...asked, via: 'some/where' })).rejects.toThrow(
    /^The Plates step names a repository/,
  )
  const ofAnotherPost = `vellora-2030-01-01-${posts[1]?.id.slice(0, 8)}-0a1b2c`
  await expect(sources.grok({ ...asked, request: ofAnotherPost })).rejects.toThrow()
  expect(await sources.grok(asked)).toMatchObject({ request, outcome: 'created', again: false })
  expect(await sources.grok(asked)).toMatchObject({ outcome: 'unchanged', again: true })
  const list = await sources.making.list()
  expect(list.posts).toEqual([])
  expect(Date.parse(list.readAgainAt ?? '')).toBeGreaterThan(online.service.now())

  const folder = join(online.dataFolder, 'plates', VIA, request)
  await writeFile(join(folder, PLATE), 'a plate')
  await writeFile(join(folder, 'done.md'), 'All painted.')
  for (const { timePasses } of online.service.areas) timePasses?.(online.service)
  expect((await sources.making.list()).posts).toMatchObject([{ postId: post }])
  const plate = await sources.files({ post, request, file: PLATE })
  expect(plate.found && Buffer.from(plate.bytes).toString()).toBe('a plate')
  expect(await sources.files({ post, request, file: `${'0'.repeat(20)}.png` })).toEqual({ found: false })
  await expect(sources.files({ post, request: `${request}9`, file: PLATE })).rejects.toThrow(
    /other plates by now/,
  )

  const painted = await sources.klein({ post, prompt: 'A loaf of bread.', seed: 2004 })
  expect(painted).toMatchObject({ kind: 'painted', seed: 2004, over: null })
  const lost = sources.klein({ post, prompt: 'The baker.', seed: 2005, reference: 'baker.png' })
  await expect(lost).rejects.toThrow("The hero's picture is not in the plates repository.")

  const usedUp = (extra: number, count: number) => {
    const row = [post, online.service.now(), extra] as const
    for (let each = 0; each < count; each += 1)
      online.service.store.run('INSERT INTO kleinPaintings VALUES (?, ?, ?)', ...row)
  }
  const more = () => sources.klein({ post, prompt: 'Rye.', seed: 1, over: true })
  const stopped = { kind: 'stopped', over: { used: 20, of: 20 } }
  usedUp(0, 100)
  usedUp(1, 20)
  expect(await more()).toEqual(stopped)
  online.passTime(DAY_MS - (online.service.now() % DAY_MS))
  expect(await more()).toMatchObject({ kind: 'painted', over: null })
  online.passTime(DAY_MS)
  usedUp(0, 100)
  expect(await more()).toEqual(stopped)
})

test.each([
  [409, { error: 'klein_stopped' }, { kind: 'stopped', over: null }],
  [409, { error: 'klein_stopped', over: { used: 3, of: 3 } }, { kind: 'stopped', over: { used: 3, of: 3 } }],
  [422, { error: 'klein_refused', seeds: [11, 'x', 12] }, { kind: 'refused', seeds: [11, 12] }],
  [422, { error: 'reference_missing', message: '' }, /^klein cannot be given the hero's picture/],
  [403, { error: 'not_for_this_page' }, /^Grok and klein paint plates for Hollowfern only/],
  [400, {}, /did not accept the plate/],
  [200, { error: 'toString' }, /not the picture klein painted/],
])('klein answering %i with %j is understood', async (status, json, expected) => {
  const { address } = await startTestService(() => ({ status, json }))
  const answer = sourcesOf(address, 'abc').klein({ post: 'a', prompt: 'Bread.', seed: 1 })
  if (expected instanceof RegExp) await expect(answer).rejects.toThrow(expected)
  else expect(await answer).toEqual(expected)
})

function sourcesOf(baseUrl: string, token: string) {
  const parts = { service: onlineService({ baseUrl, timeoutMs: 5000 }), vault: { get: async () => token } }
  return {
    making: onlineMaking(parts),
    grok: onlineGrokPlates(parts),
    files: onlineGrokFiles(parts),
    klein: onlineKlein(parts),
  }
}
