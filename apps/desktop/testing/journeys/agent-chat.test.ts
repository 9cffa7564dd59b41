import type { AgentReply } from '@vellora/records/agent/chat/agent-chat.ts'
import { expect, test } from 'vitest'
import { setAiBehaviour } from '../stand-ins/ai/behaviour.ts'
import { aiCalls, aiToolCalls } from '../stand-ins/ai/calls.ts'
import { launchVellora } from './journey.ts'

// Through the bridge rather than the panel: this is about what lies behind it.
test('the agent answers from the Page, plans a Pipeline, and every turn ends in a sentence that is kept', async () => {
  const vellora = await launchVellora({ as: 'noa' })
  const { aiFolder } = vellora
  const state = () => vellora.page.evaluate(() => window.vellora.agentChat.state())
  await expect.poll(async () => (await state()).phase).toBe('ready')
  const pages = await vellora.page.evaluate(() => window.vellora.library.pages())
  const pageId = (pages.ok && pages.value.find(({ name }) => name === 'Hollow Bakery')?.id) || ''
  const context = { section: 'Home', scope: 'Hollow Bakery', pageId }

  async function send(message: string) {
    const sent = await vellora.page.evaluate(
      asked => window.vellora.agentChat.send(asked.message, asked.context),
      { message, context },
    )
    expect(sent).toEqual({ ok: true })
  }
  async function answer(): Promise<AgentReply> {
    await expect.poll(async () => (await state()).writing).toBeUndefined()
    const last = (await state()).current?.messages.at(-1)
    return last?.role === 'agent' ? last : expect.unreachable()
  }
  const ask = (message: string) => send(message).then(answer)
  const streamed = (text: RegExp) => expect.poll(async () => (await state()).writing?.text).toMatch(text)

  // A question is answered with a read tool, and Vellora shows the numbers itself.
  const numbers = await ask('How is the Page doing?')
  const [block] = numbers.shown ?? []
  expect(block).toMatchObject({ kind: 'page_numbers', pageId, days: 28 })
  expect(numbers.text).toContain(`**${block?.kind === 'page_numbers' && block.posts}**`)
  expect(aiToolCalls(aiFolder)).toMatchObject([{ tool: 'stats', isError: false }])

  // A slash is no command.
  expect((await ask('/usage')).text).toContain('I am a stand-in')
  expect(aiCalls(aiFolder).at(-1)?.prompt).toMatch(/^[^/].*Person: \/usage$/s)

  // Stopped: the words so far stay.
  const slowly = [{ say: 'A long thought that goes on. '.repeat(8) }, { hang: true }] as const
  setAiBehaviour(aiFolder, { chat: slowly })
  await send('Think')
  await streamed(/^A long thought/)
  await vellora.page.evaluate(() => window.vellora.agentChat.stop())
  expect((await answer()).text).toMatch(/^A long thought/)

  // At the usage limit, and tried again after it.
  setAiBehaviour(aiFolder, { chat: undefined, fault: { is: 'limit', times: 1 } })
  expect(await ask('Which Pipelines are there?')).toMatchObject({
    problem: true,
    text: expect.stringMatching(/^Claude stopped: .*limit/),
  })
  await vellora.page.evaluate(screen => window.vellora.agentChat.retry(screen), context)
  expect((await answer()).text).toMatch(/^Pipelines on this Page: \*\*[1-9]/)

  // Cut off by a quit.
  setAiBehaviour(aiFolder, { fault: { is: 'hang', times: 1 } })
  await send('Are you there?')
  await expect.poll(() => aiCalls(aiFolder).at(-1)?.fault).toBe('hang')
  const before = (await state()).current?.messages ?? []
  await vellora.restart()
  await expect
    .poll(async () => (await state()).current?.messages)
    .toEqual([...before, expect.objectContaining({ text: 'Vellora was closed before the agent answered.' })])

  // A plain chat turns to planning, and its card makes a Pipeline.
  await vellora.page.evaluate(() => window.vellora.agentChat.newChat())
  expect((await ask('Plan a new Pipeline with a quote a day')).plan).toEqual({ askFormat: true })
  expect((await ask('Picture')).plan?.round).toBeDefined()
  await vellora.page.evaluate(() => window.vellora.agentChat.answer([1]))
  const { id, plan } = await answer()
  expect(plan?.proposals).toMatchObject([{ example: 'quote_picture', start: 'as_it_is' }])
  const decided = await vellora.page.evaluate(
    messageId => window.vellora.agentChat.decide(messageId, 0, 'accept'),
    id,
  )
  expect(decided).toEqual({ ok: true, kind: 'building', name: 'Line of the day' })
  expect(await vellora.page.evaluate(page => window.vellora.pipelines.list(page), pageId)).toMatchObject({
    value: { pipelines: expect.arrayContaining([expect.objectContaining({ name: 'Line of the day' })]) },
  })
})
