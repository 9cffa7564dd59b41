import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { pipelines } from '@vellora/online-service/domain/pipelines.ts'
import { posts, postVersions } from '@vellora/online-service/domain/posts/posts.ts'
import { stepFilesOf } from '@vellora/online-service/domain/posts/step-results.ts'
import { HOUR_MS, MINUTE_MS } from '@vellora/records/core/calendar-days.ts'
import { expect, test } from 'vitest'
import { setAiBehaviour } from '../stand-ins/ai/behaviour.ts'
import { aiCalls } from '../stand-ins/ai/calls.ts'
import { openInBrowser } from './browser.ts'
import { launchVellora } from './journey.ts'
import { until } from './launcher/until.ts'
import { homeLists, MAKING_MS, planSpokenQuote } from './unattended.ts'

test("a Post started from a phone is taken over when its Maker's Computer dies, and nothing is bought again", async () => {
  const maker = await launchVellora({ as: 'amir', audit: false })
  const other = await launchVellora({ as: 'noa', service: maker.service, audit: false })
  const service = maker.service.inside()
  const { store } = service
  await Promise.all([maker.connectTool('elevenlabs'), other.connectTool('elevenlabs')])
  const { id } = planSpokenQuote(service)
  store.change(posts, { id }, { slotAt: new Date(service.now() + 5 * HOUR_MS).toISOString() })
  await homeLists(maker, id, 'unclaimed')
  setAiBehaviour(maker.aiFolder, { fault: { is: 'hang', kind: 'look' } })

  const session = await maker.page.evaluate(() => window.vellora.session.state())
  const computer = session.phase === 'signed_in' && session.computer.name
  const code = await maker.page.evaluate(() => window.vellora.settings.phoneCode())
  const address = `${service.address}/phone${code.ok ? new URL(code.value.address).hash : ''}`
  const openPhone = () => openInBrowser(address, { viewport: { width: 360, height: 720 } })
  const phone = await openPhone()
  const card = phone.locator(`[data-post="${id}"]`)
  await card.getByRole('button', { name: `Start on ${computer}`, exact: true }).click()
  await card.getByText(/^Voice · ElevenLabs/).waitFor()
  expect([store.find(posts, { id })?.state, new URL(phone.url()).hash]).toEqual(['unclaimed', ''])
  expect(await phone.evaluate(() => document.documentElement.scrollWidth)).toBe(360)
  // At the computer, another cost is looked at meanwhile, and not agreed to.
  const pipeline = { id: store.find(posts, { id })?.pipelineId ?? '' }
  const { creditCaps = { higgsfield: 0, heygen: 0 } } = store.find(pipelines, pipeline) ?? {}
  store.change(pipelines, pipeline, { creditCaps: { higgsfield: 1, heygen: 1 } })
  await maker.page.evaluate(postId => window.vellora.costOk.forPost(postId), id)
  await card.getByRole('button', { name: 'OK, pick up' }).click()
  await card.getByText('Creating').waitFor()
  const kept = await until('the OK', () =>
    readFile(join(maker.dataFolder, 'Pick-ups', `${id}.json`), 'utf8').catch(() => undefined),
  )
  expect(JSON.parse(kept).totals.overCaps).toEqual(creditCaps)
  // The first try to load what was made fails.
  await phone.route(/\/versions\/\d+\/pictures/, route => route.abort(), { times: 1 })
  const secondPhone = await openPhone()
  await secondPhone.getByText(/^This page is not signed in/).waitFor()

  const askedOf = ({ aiFolder }: typeof maker) => aiCalls(aiFolder).filter(({ cwd }) => cwd.includes(id))
  await until('its Checks', () => askedOf(maker).some(({ kind }) => kind === 'look'), MAKING_MS)
  await until('the picture online', () =>
    stepFilesOf(store, id, 1).some(({ stepId }) => stepId === 'picture'),
  )
  await maker.kill()
  await homeLists(other, id, 'creating')
  const takeOver = () => other.page.evaluate(postId => window.vellora.making.pickUp(postId, 'carry_on'), id)
  expect(await takeOver()).toMatchObject({ ok: false })

  maker.service.passTime(4 * MINUTE_MS)
  await homeLists(other, id, 'creating')
  const offer = await other.page.evaluate(postId => window.vellora.costOk.forTakeOver(postId), id)
  expect(offer).toMatchObject({ ok: true })
  expect(await takeOver()).toEqual({ ok: true, value: null })
  await until('the hand-in', () => store.find(posts, { id })?.state === 'needs_approval', MAKING_MS)
  await card.locator('[data-media] img:not([alt=""])').waitFor()
  expect([maker.paidTools.sales().length, other.paidTools.sales().length]).toEqual([1, 0])
  expect(askedOf(other).map(({ kind }) => kind)).toEqual(['look'])

  // Somebody edits a caption in the moment of the press.
  await phone.route('**/approve', route => {
    store.change(
      postVersions,
      { postId: id },
      { editedCaptions: { instagram: 'Nobody on the phone saw this.' } },
    )
    return route.continue()
  })
  await card.getByRole('button', { name: 'Approve' }).click()
  await card.getByText(/^Someone changed this Post while you were looking/).waitFor()
  expect(store.find(posts, { id })?.state).toBe('needs_approval')
})
