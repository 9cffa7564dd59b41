import { readdirSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { setAiBehaviour } from '../stand-ins/ai/behaviour.ts'
import { aiCalls } from '../stand-ins/ai/calls.ts'
import { launchVellora } from './journey.ts'

const WHILE_DRAWING = { timeout: 240_000, interval: 250 }

// Through the bridge rather than the screens: this is about what lies behind them.
test('a fresh Recipe is built and repaired, and its Pipeline keeps the Recipe and the Lesson', async () => {
  const { vellora, pageId, planAndAccept, ended } = await planning()
  setAiBehaviour(vellora.aiFolder, { fault: { is: 'failed_check', kind: 'build look', times: 1 } })
  const pipelineId = await planAndAccept('Plan a new Pipeline of 2-second cards with a thought on each')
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

test('a Build of the kinetic Example is stopped, outlives a quit, finishes a picked take and is changed', async () => {
  const { vellora, pageId, planAndAccept, ended } = await planning()
  const { aiFolder } = vellora
  const hangs = () => aiCalls(aiFolder).filter(({ fault }) => fault === 'hang').length
  setAiBehaviour(aiFolder, { fault: { is: 'hang', kind: 'kinetic', times: 2 } })
  const pipelineId = await planAndAccept('Plan a new Pipeline of kinetic typography')

  await expect.poll(hangs).toBe(1)
  expect(await vellora.page.evaluate(id => window.vellora.builds.stop(id), pipelineId)).toBe(true)
  expect((await ended(pipelineId))?.ended).toMatchObject({
    stopped: true,
    outcome: { kind: 'nothing', why: 'The Build was stopped before a try was made.' },
  })

  expect(await vellora.page.evaluate(id => window.vellora.builds.again(id), pipelineId)).toBe(true)
  await expect.poll(hangs).toBe(2)
  await vellora.restart()
  expect((await ended(pipelineId))?.ended?.outcome).toMatchObject({ kind: 'passed', winner: 1 })

  // One take is enough to pick from.
  const takes = () => vellora.page.evaluate(id => window.vellora.buildTakes.read(id), pipelineId)
  expect(await takes()).toMatchObject({ phase: 'ask' })
  expect(await vellora.page.evaluate(id => window.vellora.buildTakes.make(id), pipelineId)).toBe(true)
  await expect.poll(takes, WHILE_DRAWING).toMatchObject({ phase: 'making', made: 1 })
  await vellora.page.evaluate(id => window.vellora.buildTakes.stop(id), pipelineId)
  await expect.poll(takes).toMatchObject({ phase: 'made', takes: [{ id: 'slow', reel: expect.any(String) }] })

  const asked = aiCalls(aiFolder).length
  expect(await vellora.page.evaluate(id => window.vellora.buildTakes.pick(id, 2), pipelineId)).toBe(false)
  expect(await vellora.page.evaluate(id => window.vellora.buildTakes.pick(id, 1), pipelineId)).toBe(true)
  expect((await ended(pipelineId))?.ended?.outcome).toMatchObject({ kind: 'passed', aiSteps: 0 })
  expect(aiCalls(aiFolder)).toHaveLength(asked)
  expect(await takes()).toBeNull()

  // A change makes the words again.
  const ids = [pageId, pipelineId] as const
  const plan = (sentence: string) =>
    vellora.page.evaluate(asked => window.vellora.buildChange.plan(...asked), [...ids, sentence] as const)
  const startChange = () => vellora.page.evaluate(asked => window.vellora.buildChange.start(...asked), ids)
  expect(await plan('Add confetti')).toMatchObject({ ok: false, problem: 'cannot' })
  expect(await plan('Make the words warmer')).toMatchObject({ ok: true, plan: { terms: { price: [] } } })
  expect(await startChange()).toEqual({ ok: true })
  expect(await startChange()).toEqual({ ok: false, problem: 'failed' })
  expect((await ended(pipelineId))?.ended?.outcome.kind).toBe('passed')

  expect(aiCalls(aiFolder).at(-1)?.prompt).toContain('Make the words warmer')
  expect(
    await vellora.page.evaluate(asked => window.vellora.buildResult.accept(...asked), ids),
  ).toMatchObject({
    result: { reel: expect.stringContaining('changes/1/'), changes: [{ sentence: 'Make the words warmer' }] },
  })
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
