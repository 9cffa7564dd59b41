import { execFile } from 'node:child_process'
import { readdirSync } from 'node:fs'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { expect, test } from 'vitest'
import { argv } from '../../src/programs/argv.ts'
import { findFfmpeg } from '../../src/programs/find-ffmpeg.ts'
import { setAiBehaviour } from '../stand-ins/ai/behaviour.ts'
import { aiCalls } from '../stand-ins/ai/calls.ts'
import { launchVellora } from './journey.ts'

// Builds draw many pictures, which a crowded machine does slowly.
const WHILE_DRAWING = { timeout: 600_000 }

// Through the bridge rather than the screens: this is about what lies behind them.
test('a fresh Recipe is built and repaired, and its Pipeline keeps the Recipe and the Lesson', async () => {
  const { vellora, pageId, planAndAccept, ended } = await planning()
  setAiBehaviour(vellora.aiFolder, { fault: { is: 'failed_check', kind: 'build look', times: 1 } })
  const pipelineId = await planAndAccept('Plan a new Pipeline of 3-second cards with a thought on each')
  const ids = [pageId, pipelineId] as const

  // The Look fails the first try, and the second repairs it.
  const built = await ended(pipelineId)
  expect(built).toMatchObject({
    judged: [1, 2],
    ended: { outcome: { kind: 'passed', winner: 2, aiSteps: 4 } },
  })
  expect(aiCalls(vellora.aiFolder).findLast(({ kind }) => kind === 'fresh lines')?.prompt).toContain(
    'End on a line that is true',
  )

  const accepted = await vellora.page.evaluate(asked => window.vellora.buildResult.accept(...asked), ids)
  expect(accepted).toMatchObject({
    result: {
      reel: expect.stringContaining('tries/2/draw/post.mp4'),
      fixed: [{ outcome: 'fixed' }],
    },
  })
  expect(readdirSync(join(vellora.dataFolder, 'Builds', pipelineId, 'tries'))).toEqual(['2'])
  expect(await vellora.page.evaluate(asked => window.vellora.lessons.read(...asked), ids)).toMatchObject({
    value: [{ text: expect.stringContaining('last line') }],
  })
  expect(await vellora.page.evaluate(asked => window.vellora.pipelines.recipe(...asked), ids)).toMatchObject({
    value: { current: { start: 'built_fresh' } },
  })
})

test('a Build of the kinetic Example outlives a quit', async () => {
  const { vellora, planAndAccept, ended } = await planning()
  const { aiFolder } = vellora
  const hangs = () => aiCalls(aiFolder).filter(({ fault }) => fault === 'hang').length
  setAiBehaviour(aiFolder, { fault: { is: 'hang', kind: 'kinetic', times: 1 } })
  const pipelineId = await planAndAccept('Plan a new Pipeline of kinetic typography')

  await expect.poll(hangs).toBe(1)
  await vellora.restart()
  expect((await ended(pipelineId))?.ended?.outcome).toMatchObject({ kind: 'passed', winner: 1 })
})

test('a Member plans from a video they like, builds, picks a take, has it changed and goes live', async () => {
  const vellora = await launchVellora({ as: 'noa' })
  const { aiFolder, dataFolder } = vellora
  const panel = () => vellora.page.locator('#agent-chat')
  const overview = () => vellora.page.locator('.overview')
  const button = (name: string | RegExp, within = overview()) =>
    within.getByRole('button', { name, exact: true })
  const heading = (name: string) => overview().getByRole('heading', { name }).waitFor(WHILE_DRAWING)
  const written = () => aiCalls(aiFolder).filter(({ kind }) => kind === 'fresh lines')
  const hangs = () => aiCalls(aiFolder).filter(({ fault }) => fault === 'hang').length
  const keptVideos = () =>
    readdirSync(join(dataFolder, 'Reference videos'), { recursive: true, encoding: 'utf8' }).filter(name =>
      name.endsWith('.mp4'),
    )
  async function askFor(change: string) {
    await overview().getByLabel('What do you want to change?').fill(change)
    await button('See how long it takes').click()
  }

  // A cut every second, as between the stand-in's three cards: a draft is held to this pace.
  const shots = "smptebars=s=180x320:d=4,negate=enable='mod(floor(t),2)'"
  const liked = join(vellora.homeFolder, 'liked.mp4')
  await promisify(execFile)(findFfmpeg().ffmpeg, argv`-f lavfi -i ${shots} -pix_fmt yuv420p ${liked}`)
  await vellora.page.locator('[data-section=pipelines]').click()
  await vellora.page.locator('.page-card', { hasText: 'Hollow Bakery' }).click()
  await vellora.page.getByRole('button', { name: 'New Pipeline' }).first().click()
  await panel().getByText('What should Hollow Bakery post?').waitFor()
  await vellora.drop(panel(), [liked])
  await panel().getByText('liked.mp4').waitFor()
  await panel().getByLabel('Message the agent').fill('3-second cards like this')
  await button('Send', panel()).click()
  await panel().getByRole('radio', { name: /^Reel/ }).click()
  await button(/^Every day/, panel()).click(WHILE_DRAWING)
  await button('Send answers', panel()).click()
  await panel().getByText('It is about 4 seconds long.').waitFor(WHILE_DRAWING)
  setAiBehaviour(aiFolder, { fault: { is: 'hang', kind: 'fresh lines', times: 1 } })
  await button('Looks good', panel()).click()
  await button('Open', panel().locator('.pipeline-strip')).click()

  // Stopped before a draft, and built again.
  await expect.poll(hangs, WHILE_DRAWING).toBe(1)
  await button('Stop').click()
  await heading('You stopped the Build')
  await button('Build again').dblclick()
  await heading('Your test reel is ready')
  expect(await button('Make the test reel').count()).toBe(0)
  // The saved Recipe is not the one that made this reel.
  const steps = () => overview().getByRole('list', { name: 'Steps' })
  expect(await steps().count()).toBe(0)
  await button('Play the test reel').click()
  await overview().locator('.build-play[aria-pressed=true]').waitFor()

  // One take is enough to pick from, and its words are not written again.
  await button('Build more options').click()
  await button('Make three takes').click()
  await overview().getByText('Take 2 of 3').waitFor(WHILE_DRAWING)
  await button('Stop').click()
  const take = overview().locator('.take[data-chosen]', { hasText: 'Slow and moody' })
  await expect
    .poll(() => take.locator('video').evaluate((video: HTMLVideoElement) => video.currentTime))
    .toBeGreaterThan(0)
  const asked = written().length
  await button('Pick this one', take).click()
  await heading('Building your test reel')
  await heading('Your test reel is ready')
  expect([written().length, await button('Build more options').count()]).toEqual([asked, 0])

  // A change makes the words again.
  await button('Change something').click()
  await askFor('  ')
  await overview().getByText('Write what you want to change.').waitFor()
  await askFor('Add confetti')
  await overview().getByText('No step of this Post can draw that.').waitFor()
  await button('Back').click()
  await askFor('Make the words warmer')
  await button('Make the change').click()
  await heading('Making your change')
  await heading('Your test reel is ready')
  expect(written().at(-1)?.prompt).toContain('Make the words warmer')
  expect(await overview().locator('.build-phone video').getAttribute('src')).toContain('changes/1/')

  // Kept, the liked video goes, and the first Post is made from the winner.
  expect(keptVideos()).toHaveLength(1)
  await button('Looks good').click()
  await overview().getByText("Kept. This is your Pipeline's Recipe now.").waitFor()
  await steps().waitFor()
  expect(keptVideos()).toEqual([])
  const writtenBefore = written().length
  await button('Get it ready').click()
  await vellora.page.locator('.cost-ok .vl-dialog-foot button:enabled', { hasText: /OK|Make/ }).click()
  await overview().getByRole('region', { name: 'Next Slots' }).getByText('3 of 3').waitFor(WHILE_DRAWING)
  expect(written()).toHaveLength(writtenBefore)
})

async function planning() {
  const vellora = await launchVellora({ as: 'noa' })
  const chat = () => vellora.page.evaluate(() => window.vellora.agentChat.state())
  const builds = () => vellora.page.evaluate(() => window.vellora.builds.current())
  await expect.poll(async () => (await chat()).phase).toBe('ready')
  const pages = await vellora.page.evaluate(() => window.vellora.library.pages())
  const pageId = (pages.ok && pages.value.find(({ name }) => name === 'Hollow Bakery')?.id) || ''
  const context = { section: 'Home', scope: 'Hollow Bakery', pageId }
  const answered = () => expect.poll(async () => (await chat()).writing).toBeUndefined()

  /** Plans a Reel in the chat, accepts its card, and returns the new Pipeline's id. */
  async function planAndAccept(request: string): Promise<string> {
    for (const message of [request, 'Reel']) {
      await vellora.page.evaluate(asked => window.vellora.agentChat.send(asked.message, asked.context), {
        message,
        context,
      })
      await answered()
    }
    await vellora.page.evaluate(() => window.vellora.agentChat.answer([1]))
    await answered()
    const card = (await chat()).current?.messages.at(-1)?.id ?? ''
    const decided = await vellora.page.evaluate(id => window.vellora.agentChat.decide(id, 0, 'accept'), card)
    expect(decided).toMatchObject({ ok: true, kind: 'building' })
    await expect.poll(builds).toHaveLength(1)
    return (await builds())[0]?.pipelineId ?? ''
  }

  async function ended(id: string) {
    const view = async () => (await builds()).find(({ pipelineId }) => pipelineId === id)
    await expect.poll(async () => (await view())?.ended, WHILE_DRAWING).toBeDefined()
    return view()
  }

  return { vellora, pageId, planAndAccept, ended }
}
