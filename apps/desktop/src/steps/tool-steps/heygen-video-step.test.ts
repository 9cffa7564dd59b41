/*
 * Runs the presenter step inside a real recipe run against a local shop that plays HeyGen and can
 * be told to fail chosen calls. Most of the checks compare two books: what the shop sold, and what
 * the journal says was spent. Repeated calls of `make` on one post act as Retry step, because the
 * journal and its order mark carry over between them. The faults a test lines up are therefore
 * tied to the retry limits in the step and in the ordering code.
 */
import { join } from 'node:path'
import { HEBREW } from '@vellora/hebrew/he.ts'
import { HOUR_MS } from '@vellora/records/core/calendar-days.ts'
import { englishText } from '@vellora/records/core/sentence.ts'
import { addWords } from '@vellora/records/core/words.ts'
import { spentOnTool } from '@vellora/records/making/paid/cost-approval.ts'
import { expect, onTestFinished, test } from 'vitest'
import { memoryVault } from '../../../testing/stand-ins/memory-vault.ts'
import { startPaidTools } from '../../../testing/stand-ins/paid-tools/paid-tools.ts'
import type { Fault } from '../../../testing/stand-ins/paid-tools/shop.ts'
import { probeMedia } from '../../programs/probe-media.ts'
import { ffmpeg, RUN } from '../../runner/fixtures/test-media.ts'
import { testPost, testStep } from '../../runner/fixtures/test-recipe.ts'
import { GIVEN_BACK } from '../../runner/paid/paid-job-wait.ts'
import type { RunRecipeOptions } from '../../runner/run-types.ts'
import { heygenClient } from '../../tool-accounts/heygen-client.ts'
import { type HeygenVideoStepDeps, heygenVideoStep } from './heygen-video-step.ts'

const ORDER = 'POST /v3/videos'
const POLL = 'GET /v3/videos/:id'
/** Five words are two seconds. */
const PRICE = 0.161
const STEP = testStep('presenter', 'tool', {
  tool: 'heygen',
  settings: { action: 'video', avatar_id: 'anna', aspect_ratio: '9:16' },
  reads: ['script.txt'],
  writes: 'presenter/video.mp4',
})

/**
 * Gives each test its own shop and post, and stops the shop when the test ends. `settings` are
 * laid over those of `STEP`, so a test names only what differs.
 */
async function presenterPost({ filler = true, settings = {} } = {}) {
  const shop = await startPaidTools({ filler })
  onTestFinished(shop.stop)
  const post = await testPost([{ ...STEP, settings: { ...STEP.settings, ...settings } }])
  await post.write('script.txt', ' Good bread takes all night.\n')
  // Waits of milliseconds keep the retries quick. A test can replace any of these through the
  // `deps` of `make`, which are spread last.
  const quick = {
    store: memoryVault(shop.secrets()),
    clientFor: (key: string) => heygenClient({ key, baseUrl: shop.address }),
    minPollMs: 10,
    retryMs: 1,
  }
  return {
    shop,
    post,
    make: (deps: Partial<HeygenVideoStepDeps> = {}, options: Partial<RunRecipeOptions> = {}) =>
      post.run({ executors: { tool: heygenVideoStep({ ...quick, ...deps }) }, ...options }),
    // Faults are queued in the order given, for one kind of call; ordering and polling are set up
    // separately.
    meets: (call: string, ...faults: Fault[]) => faults.map(fault => shop.fail(call, fault)),
    /** What was sold, and what the journal says. */
    books: async () => [
      shop.sales().map(({ credits }) => credits),
      spentOnTool(await post.journal(), 'heygen'),
    ],
  }
}

// The one test that turns `filler` off, as it measures the written file: 9:16 must come out as 720
// by 1280, with more than a second of sound.
test('the presenter says the script, and the journal holds the price', async () => {
  const { post, make, books } = await presenterPost({ filler: false })
  expect((await make()).ok).toBe(true)
  const { video, audio } = await probeMedia(ffmpeg.ffprobe, join(post.folder, STEP.writes), RUN)
  expect([video?.width, video?.height, (audio?.seconds ?? 0) > 1]).toEqual([720, 1280, true])
  expect(await books()).toEqual([[PRICE], PRICE])
})

// The four busy answers are waited out without using up a try. The lost, broken and lost answers
// use three of the four order tries, so the fourth goes through. Four failed polls stay one short
// of the five in a row that end the wait.
test('lost answers and a busy HeyGen are waited out under one order', async () => {
  const { make, meets, books } = await presenterPost()
  meets(ORDER, 'busy', 'busy', 'busy', 'busy', 'lost', 'broken', 'lost')
  meets(POLL, 'broken', 'busy', 'lost', 'broken')
  expect((await make()).ok).toBe(true)
  expect(await books()).toEqual([[PRICE], PRICE])
})

// Four lost answers use up the order tries and leave the mark in the journal. The refusals that
// follow must not clear it, since the first send may have made the video.
test('an order that is never answered is not paid again by Retry step, nor after a refusal', async () => {
  const { shop, make, meets, books } = await presenterPost()
  meets(ORDER, 'lost', 'lost', 'lost', 'lost')
  expect((await make()).failed?.why).toContain('Press Retry step')
  meets(ORDER, 'signed_out')
  expect((await make()).paused).toMatchObject({ kind: 'sign_in', tool: 'heygen' })
  meets(ORDER, 'unpaid')
  expect((await make()).paused).toMatchObject({ kind: 'credits' })
  // The last try passes with a balance of $0 and no approved cost because repeating a marked order
  // skips both the cost hold and the balance check. One sale in the books shows that it was the
  // same order.
  shop.setBalance('heygen', 0)
  expect((await make({}, { costApproval: { approved: {} } })).ok).toBe(true)
  expect(await books()).toEqual([[PRICE], PRICE])
})

test('an order that HeyGen refuses is told whole in both languages', async () => {
  addWords('he', HEBREW)
  const { make, meets } = await presenterPost()
  meets(ORDER, 'closed')
  expect((await make()).failed).toMatchObject({
    why: expect.stringContaining('(POST /v3/videos answered 404 '),
    whyHe: expect.stringContaining('התשובה על'),
  })
})

// The key of an order is relied on for 23 hours, so a clock moved on by 24 puts the mark out of
// reach. The shop did make the first video, hence one sale, and only `orderAgain` lets a second
// order out.
test('an unanswered order of a day ago is repeated only on the word of its Maker', async () => {
  const { shop, make, meets } = await presenterPost()
  meets(ORDER, 'lost', 'lost', 'lost', 'lost')
  await make()
  const tomorrow = { now: () => Date.now() + 24 * HOUR_MS }
  expect((await make(tomorrow)).failed).toMatchObject({
    kind: 'may_have_charged',
    why: expect.stringContaining('too long ago'),
  })
  expect(shop.sales()).toHaveLength(1)
  expect((await make(tomorrow, { orderAgain: { step: STEP.id, retry: 1 } })).ok).toBe(true)
})

// $0 is caught by the balance check before an order is marked. $0.10 is above zero but below the
// price of $0.161, so it passes that check and the order itself is turned down. Either way no mark
// may stay behind, or the next try would take the order for an unanswered one.
test.each([0, 0.1])('a balance of $%d pauses the Post until it is topped up', async balance => {
  const { shop, post, make, books } = await presenterPost()
  shop.setBalance('heygen', balance)
  expect((await make()).paused).toMatchObject({ kind: 'credits', tool: 'heygen' })
  expect((await post.journal()).steps.presenter?.ordering).toBeUndefined()
  shop.setBalance('heygen', 5)
  expect((await make()).ok).toBe(true)
  expect(await books()).toEqual([[PRICE], PRICE])
})

// A setting of 1 second does not lower the price: the script needs 2, and the larger number
// counts. At $0.161 that is over the approved $0.10, so the step waits for approval with nothing
// sold.
test.each([
  ['', {}],
  [', also when the step says that it is shorter', { seconds: 1 }],
])('nothing is ordered without a key, or over what the Maker agreed to%s', async (_, settings) => {
  const { make, books } = await presenterPost({ settings })
  expect((await make({ store: memoryVault() })).paused).toMatchObject({ kind: 'sign_in', notConnected: true })
  const { waitingCostApproval } = await make({}, { costApproval: { approved: { heygen: 0.1 } } })
  expect(waitingCostApproval?.what).toBe('a presenter video of about 2 seconds')
  expect(await books()).toEqual([[], 0])
})

test('a video that was paid for is collected later, and one that failed is ordered anew', async () => {
  const { shop, make, meets, books } = await presenterPost()
  shop.spoilJob('heygen')
  expect((await make()).failed?.why).toBe(
    `HeyGen could not make the video: The avatar could not be rendered. ${englishText(GIVEN_BACK)}`,
  )
  // The shop did sell a video, but its price came back when it failed, so the journal counts 0.
  expect(await books()).toEqual([[PRICE], 0])
  // Five failures in a row are what it takes to end the wait for a video.
  const failingPolls = () => meets(POLL, 'broken', 'broken', 'broken', 'broken', 'broken')
  const clientFor = (key: string) => {
    const client = heygenClient({ key, baseUrl: shop.address })
    // The balance is read after any look at an earlier video and just before the new order.
    // Queuing the faults at that moment makes them hit the polls of the new video and not those of
    // the old one.
    return { ...client, me: () => client.me().finally(failingPolls) }
  }
  expect((await make({ clientFor })).failed?.why).toContain('HeyGen had a problem answering.')
  expect((await make()).ok).toBe(true)
  expect(shop.sales().map(({ outcome }) => outcome)).toEqual(['failed', 'completed'])
})

// The first run stops polling before it learns that the video failed, so the journal still holds
// it as paid for. The second run finds the failure, marks the job and needs approval for a further
// price on top of the one already spent.
test('a video that failed while nobody waited for it is no video to collect, and the next one says why it costs', async () => {
  const { shop, post, make, meets } = await presenterPost()
  shop.spoilJob('heygen')
  meets(POLL, 'broken', 'broken', 'broken', 'broken', 'broken')
  expect((await make()).failed?.why).toContain('The video is paid for. Retry step collects it.')
  const { waitingCostApproval } = await make({}, { costApproval: { approved: { heygen: PRICE } } })
  expect(waitingCostApproval?.why).toMatch(
    /are spent already\. An earlier order failed, and its price still counts\.$/,
  )
  expect((await post.journal()).steps.presenter?.jobs).toMatchObject([{ credits: PRICE, failed: true }])
  // The replacement order is now unanswered while the failed job is still on record. The last run
  // must repeat that order and not place a third, so two sales are expected.
  meets(ORDER, 'lost', 'lost', 'lost', 'lost')
  await make()
  expect((await make()).ok).toBe(true)
  expect(shop.sales().map(({ outcome }) => outcome)).toEqual(['failed', 'completed'])
})

// The same 404 ends in two ways. Right after the order it is a failure that Retry step may get
// past; when a later run meets it while collecting, the Maker has to decide. Agreeing costs a
// second full price.
test('a paid video that HeyGen no longer has is ordered again only on the word of its Maker', async () => {
  const { make, meets, books } = await presenterPost()
  meets(POLL, 'closed')
  expect((await make()).failed?.why).toContain('The video is paid for.')
  meets(POLL, 'closed')
  expect((await make()).failed).toMatchObject({
    kind: 'may_have_charged',
    why: 'HeyGen no longer has the video that was paid for.',
  })
  expect(await books()).toEqual([[PRICE], PRICE])
  expect((await make({}, { orderAgain: { step: STEP.id, retry: 1 } })).ok).toBe(true)
  expect(await books()).toEqual([[PRICE, PRICE], 2 * PRICE])
})
