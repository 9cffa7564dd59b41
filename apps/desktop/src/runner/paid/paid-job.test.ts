import { readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { HEBREW } from '@vellora/hebrew/he.ts'
import { addWords } from '@vellora/records/core/words.ts'
import { spentOnTool } from '@vellora/records/making/paid/cost-approval.ts'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { memoryVault } from '../../../testing/stand-ins/memory-vault.ts'
import type { Sale } from '../../../testing/stand-ins/paid-tools/books.ts'
import { type PaidTools, startPaidTools } from '../../../testing/stand-ins/paid-tools/paid-tools.ts'
import type { Fault } from '../../../testing/stand-ins/paid-tools/shop.ts'
import { paidSteps } from '../../../testing/torture/paid-steps.ts'
import { type TestPost, testPost, testStep } from '../fixtures/test-recipe.ts'
import { OrderHeldBack } from '../step-failures.ts'
import type { PaidJobOptions } from './paid-job.ts'

type SellingTool = (typeof BOTH)[number]

const ORDER: Readonly<Record<SellingTool, string>> = {
  elevenlabs: 'creative_generate_speech',
  higgsfield: 'generate_image_batch',
}
const SETTINGS = {
  elevenlabs: () => ({ action: 'text_to_speech', voice_id: 'StandInVoice00000001', model_id: 'stand_in' }),
  higgsfield: (prompt: string) => ({ action: 'plate', prompt, model: 'flux_2' }),
}
const BOTH = ['elevenlabs', 'higgsfield'] as const

let shop: PaidTools

beforeAll(async () => {
  shop = await startPaidTools({ filler: true })
})
afterAll(() => shop.stop())

type Buyer = {
  readonly post: TestPost
  /** One making of the Post. */
  readonly make: (options?: Parameters<TestPost['run']>[0]) => ReturnType<TestPost['run']>
  readonly bought: () => Promise<readonly Sale[]>
  readonly spent: () => Promise<number>
}

let buyers = 0

/** A Post whose one step buys something that nobody else buys. */
async function buyer(tool: SellingTool, options: Partial<PaidJobOptions> = {}): Promise<Buyer> {
  buyers += 1
  const prompt = `Something nice, number ${buyers}.`
  const post = await testPost([
    testStep('buy', 'tool', { tool, settings: SETTINGS[tool](prompt), reads: ['script.json'] }),
  ])
  await post.write('script.json', JSON.stringify({ narration: prompt }))
  const executors = {
    tool: paidSteps(shop.address, memoryVault(shop.secrets()), { timeoutMs: 60_000, ...options }),
  }
  return {
    post,
    make: more => post.run({ executors, ...more }),
    bought: async () => shop.sales().filter(sale => sale.prompt.includes(prompt)),
    spent: async () => spentOnTool(await post.journal(), tool),
  }
}

/** The first making's time runs out at a moment of the test's choosing; later makings have all the time. */
function outOfTimeWhen(isTime: () => boolean): () => AbortSignal {
  const limit = new AbortController()
  void vi.waitUntil(isTime, { timeout: 60_000, interval: 5 }).then(() => limit.abort())
  const limits = [limit.signal]
  return () => limits.shift() ?? new AbortController().signal
}

test.each(BOTH)('what is bought from %s is paid for once and in the journal', async tool => {
  const { post, make, bought, spent } = await buyer(tool)
  expect((await make()).ok).toBe(true)
  const [sale, ...others] = await bought()
  expect([await spent(), others]).toEqual([sale?.credits, []])
  expect(await readFile(join(post.folder, 'buy/out.txt'), 'utf8')).toContain(sale?.id)
})

test.each([
  ['higgsfield', 'lost'],
  ['higgsfield', 'broken'],
  ['higgsfield', 'late'],
] satisfies [SellingTool, Fault][])(
  'an order at %s whose answer is %s is found again, not paid again',
  async (tool, fault) => {
    const sold = shop.sales().length
    const timeLimit = fault === 'late' && outOfTimeWhen(() => shop.sales().length > sold)
    const { make, bought, spent } = await buyer(tool, { ...(timeLimit && { timeLimit }) })
    shop.fail(ORDER[tool], fault)
    const { failed } = await make()
    expect(failed?.why).toContain("Retry step checks Higgsfield's credits and recent jobs")
    expect((await make()).ok).toBe(true)
    expect([(await bought()).length, await spent()]).toEqual([1, 1.5])
  },
)

test('an order at ElevenLabs without an answer is never repeated before the Member says so', async () => {
  const { make, bought, spent } = await buyer('elevenlabs')
  shop.fail(ORDER.elevenlabs, 'lost')
  addWords('he', HEBREW)
  expect((await make()).failed).toMatchObject({
    kind: 'may_have_charged',
    tool: 'elevenlabs',
    why: expect.stringContaining(
      'may have started and charged for the narration. Nothing was ordered again.',
    ),
    whyHe: expect.stringContaining('ייתכן ש-ElevenLabs כבר התחיל וחייב על הקריינות. שום דבר לא הוזמן שוב.'),
  })
  expect((await make()).failed?.why).toContain(
    'there is no way to tell whether it charged for the narration.',
  )
  expect(await bought()).toHaveLength(1)
  expect((await make({ orderAgain: { step: 'buy', retry: 1 } })).ok).toBe(true)
  const sales = await bought()
  expect([sales.length, await spent()]).toEqual([2, sales[1]?.credits])
})

test.each(BOTH)('an order that the step sent to another tool than %s holds nothing up', async tool => {
  const { post, make, bought } = await buyer(tool)
  const ordering = { tool: 'heygen', balance: 1e6, at: new Date().toISOString() }
  await post.keep({ steps: { buy: { state: 'failed', attempts: 1, ordering } } })
  expect((await make()).ok).toBe(true)
  expect(await bought()).toHaveLength(1)
})

test.each(BOTH)('an order that %s refuses is tried again only when that may help', async tool => {
  const { post, make, bought } = await buyer(tool)
  shop.fail(ORDER[tool], 'refused')
  expect((await make()).failed?.why).toContain('Not today.')
  expect((await post.journal()).steps.buy?.ordering).toBeUndefined()
  shop.fail(ORDER[tool], 'twice')
  expect((await make()).ok).toBe(true)
  expect(await bought()).toHaveLength(1)
})

test.each(BOTH)(
  'what %s made is collected by the next making when the polls and the files fail',
  async tool => {
    const poll = tool === 'elevenlabs' ? 'creative_get_flow_run_status' : 'jobs_wait'
    const called = shop.calls.length
    const timeLimit = outOfTimeWhen(() => shop.calls.includes(poll, called))
    const { post, make, bought } = await buyer(tool, { timeoutMs: 700, timeLimit })
    shop.fail(poll, 'late')
    const { failed } = await make()
    expect(failed?.why).toMatch(/had not finished the .* after 0\.7 seconds.* is in the Post's journal\.$/)
    shop.fail(poll, 'busy')
    expect((await make()).ok).toBe(true)
    expect([(await bought()).length, post.waits]).toEqual([1, []])
  },
)

test('a time that is over before anything was ordered is not blamed on the tool', async () => {
  const { make } = await buyer('elevenlabs', { timeLimit: () => AbortSignal.abort() })
  expect((await make()).failed?.why).toBe('Vellora could not order the narration within 1 minute.')
})

test('a tool that is away costs nothing, and is asked again later', async () => {
  const { post, make, bought, spent } = await buyer('higgsfield')
  shop.goAway(600_000)
  const wait = vi.fn(async () => {}).mockImplementationOnce(async () => shop.goAway(0))
  const clock = { now: Date.now, wait }
  expect((await make({ clock })).ok).toBe(true)
  expect([post.events.filter(({ wait }) => wait === 'retry').length, (await bought()).length]).toEqual([1, 1])
  expect(await spent()).toBe(1.5)
})

test('a token that runs out in the middle of a job is renewed; a withdrawn sign-in pauses, and loses nothing', async () => {
  const store = memoryVault(shop.secrets())
  const buy = paidSteps(shop.address, store)
  const interrupted = (happens: () => void): Parameters<Buyer['make']>[0] => ({
    executors: {
      tool: (step, context) =>
        buy(step, { ...context, recordJob: job => context.recordJob(job).then(happens) }),
    },
  })
  const first = await buyer('elevenlabs')
  expect((await first.make(interrupted(() => shop.expireTokens('elevenlabs')))).ok).toBe(true)

  const second = await buyer('elevenlabs')
  expect((await second.make(interrupted(() => shop.withdraw('elevenlabs')))).paused?.kind).toBe('sign_in')
  const signedInAgain = { tool: paidSteps(shop.address, memoryVault(shop.secrets())) }
  expect((await second.make({ executors: signedInAgain })).ok).toBe(true)
  expect([(await first.bought()).length, (await second.bought()).length]).toEqual([1, 1])
})

test.each([
  ['higgsfield', /It cost nothing\. Retry step orders it again, and pays for it then\.$/, 0],
  // It shows no balance, so nothing tells that the credits came back.
  [
    'elevenlabs',
    /The narration was paid for \(\d+ credits\), .* Retry step orders it again, and pays for it then\.$/,
    1,
  ],
] as const)(
  'a job that fails at %s counts as paid, unless the tool shows otherwise',
  async (tool, why, paid) => {
    const { post, make, bought, spent } = await buyer(tool)
    shop.spoilJob(tool)
    expect((await make()).failed?.why).toMatch(why)
    expect((await post.journal()).steps.buy?.jobs).toMatchObject([{ failed: true }])
    const price = (await bought())[0]?.credits ?? 0
    expect(await spent()).toBe(paid * price)
    expect((await make()).ok).toBe(true)
    expect([await spent(), (await bought()).length]).toEqual([(paid + 1) * price, 2])
  },
)

test('what a failed order cost counts towards what was agreed to', async () => {
  const { make, bought } = await buyer('elevenlabs')
  shop.spoilJob('elevenlabs')
  await make()
  const price = (await bought())[0]?.credits ?? 0
  const { waitingCostApproval } = await make({
    costApproval: { approved: { elevenlabs: 2 * price - 1 } },
  })
  expect(waitingCostApproval).toMatchObject({ spent: price })
  expect(await bought()).toHaveLength(1)
})

test('nothing is ordered over what the Maker agreed to', async () => {
  const { make, bought } = await buyer('elevenlabs')
  const { waitingCostApproval } = await make({ costApproval: { approved: { elevenlabs: 5 } } })
  expect(waitingCostApproval?.why).toMatch(/^The narration would cost \d+ credits, and 0 of the 5 credits/)
  expect(await bought()).toEqual([])
})

test.each(BOTH)(
  'an order at %s waits until the online service can speak for it, and goes out once',
  async tool => {
    const { post, make, bought } = await buyer(tool)
    const unasked: unknown[] = []
    const { ok } = await make({
      presence: { awayMs: () => 0, onChange: () => () => {}, wasAwaySince: async () => false },
      watcher: {
        async onOrdering({ entry }) {
          if (unasked.length === 3) return
          unasked.push([entry.ordering?.tool, await bought(), (await post.journal()).steps.buy?.ordering])
          throw new OrderHeldBack('Away.')
        },
      },
    })
    expect([ok, post.waits, (await bought()).length]).toEqual([true, [], 1])
    expect(unasked).toEqual(Array(3).fill([tool, [], undefined]))
  },
)

test('what is told of a step while an order is asked for does not take back the note of that order', async () => {
  const told: unknown[] = []
  const { make } = await buyer('higgsfield')
  const failed = { tool: 'higgsfield', ids: { job_id: 'a' }, credits: 1.5, failed: true } as const
  const ordering = { tool: 'higgsfield', at: new Date().toISOString() }
  let isAsked = Promise.resolve()
  await make({
    watcher: {
      onOrdering: () => isAsked,
      onOrdered: ({ entry }) => void told.push([entry.jobs?.length ?? 0, entry.ordering]),
    },
    executors: {
      async tool(_, { output, recordOrdering, recordJob, clearOrdering }) {
        const asked = Promise.withResolvers<void>()
        isAsked = asked.promise
        const noted = recordOrdering(ordering)
        await recordJob(failed, { stillOrdering: true })
        asked.resolve()
        await noted
        await clearOrdering()
        await writeFile(output, '')
      },
    },
  })
  expect(told).toEqual([
    [1, ordering],
    [1, undefined],
  ])
})

test('nothing is ordered that the journal could not hold', async () => {
  const { post, make, bought } = await buyer('higgsfield')
  const buy = paidSteps(shop.address, memoryVault(shop.secrets()))
  const full = () => Promise.reject(new Error('ENOSPC'))
  const { failed } = await make({
    executors: { tool: (step, context) => buy(step, { ...context, recordOrdering: full }) },
  })
  expect(failed?.why).toBe(
    "Vellora could not write to the Post's journal (ENOSPC), so it did not order the plate: nothing was paid for.",
  )
  expect([await bought(), (await post.journal()).steps.buy?.ordering]).toEqual([[], undefined])
})

test.each([
  [undefined, { notConnected: true }],
  [JSON.stringify({ accessToken: 'a', expiresAt: Date.now() + 60_000 }), {}],
])('a sign-in that is missing or ends too soon pauses the Post', async (signIn, more) => {
  const store = {
    get: async () => signIn,
    set: async () => {},
    delete: async () => {},
    exclusive: <Result>(_: string, work: () => Promise<Result>) => work(),
  }
  const { make } = await buyer('elevenlabs', { store })
  expect((await make()).paused).toEqual({
    kind: 'sign_in',
    tool: 'elevenlabs',
    step: { id: 'buy', name: 'BUY' },
    ...more,
  })
})
