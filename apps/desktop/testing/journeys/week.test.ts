/*
 * Plays days of unattended work in minutes, by moving the clocks of Vellora and the online service
 * together, and then compares what was agreed, bought, shown and published. weekOf names moments
 * such as '2 12:00' and jumps to them, and the journeys wait for Post states or sales between the
 * jumps. Before a Slot is passed, its Post usually has to be ready, so the order of waits and
 * jumps carries the meaning. accountOf finally joins a Post's journal, its sheet, the sales and
 * its Channels into one account.
 */
import { randomUUID } from 'node:crypto'
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { bundledExampleRecipes } from '@vellora/examples/bundled-recipes.ts'
import { notifications } from '@vellora/online-service/domain/notifications.ts'
import { pages } from '@vellora/online-service/domain/pages.ts'
import { people } from '@vellora/online-service/domain/people/people.ts'
import { computers, startSession } from '@vellora/online-service/domain/people/sessions.ts'
import { addPipeline, addRecipeVersion, pipelineOn } from '@vellora/online-service/domain/pipelines.ts'
import { movePost } from '@vellora/online-service/domain/posts/post-moves.ts'
import { addPost, syncSlots } from '@vellora/online-service/domain/posts/post-slots.ts'
import { addVersion } from '@vellora/online-service/domain/posts/post-versions.ts'
import { type Post, postChannels, posts } from '@vellora/online-service/domain/posts/posts.ts'
import { TEST_VERSION } from '@vellora/online-service/fixtures/test-pipelines.ts'
import { addDays, clockInZone, DAY_MS, dayInZone } from '@vellora/records/core/calendar-days.ts'
import { sumOf } from '@vellora/records/core/sums.ts'
import { instantOnClock } from '@vellora/records/pipelines/cadence/slots.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { expect, test } from 'vitest'
import { readJournal } from '../../src/runner/journal-file.ts'
import { setAiBehaviour } from '../stand-ins/ai/behaviour.ts'
import { NO_PROCESS_LIST } from '../system-gaps.ts'
import { descendantsOf, runningProcesses } from '../torture/process-list.ts'
import { launchVellora } from './journey.ts'
import type { Vellora } from './launcher/launch.ts'
import { until } from './launcher/until.ts'
import { MAKING_MS, planSpokenQuote, SPOKEN_QUOTE_STEPS } from './unattended.ts'

const PAGE = 'Hollow Bakery'
/** The online service looks this often for what is due. */
const TICK_MS = 5000
/** How soon Vellora would begin a Post that is next. */
const BEGINS_WITHIN_MS = 5000

/**
 * Reads nothing, so it can stand first in a Recipe, and the purchase then comes before the steps
 * that follow.
 */
const PLATE_STEP: Step = {
  id: 'plate',
  name: 'Plate',
  kind: 'tool',
  tool: 'higgsfield',
  settings: { action: 'plate', prompt: 'A lighthouse', model: 'flux_2' },
  reads: [],
  writes: 'plate/plate.png',
}

/**
 * Requires each property it is given, so an answer that leaves one out does not fit the schema.
 */
const textIn = (properties: object) => ({ type: 'object', properties, required: Object.keys(properties) })
const PLATE = {
  name: { type: 'string', enum: ['loaf'] },
  prompt: { type: 'string' },
  place: { type: 'string' },
}
/**
 * The list holds exactly one plate, whose name can only be 'loaf'. The painting step reads that
 * list and so has to come second.
 */
const GROK_STEPS: readonly Step[] = [
  {
    id: 'list',
    name: 'Plate list',
    kind: 'ai',
    prompt: 'Say what to paint.',
    settings: {
      schema: textIn({ plates: { type: 'array', minItems: 1, maxItems: 1, items: textIn(PLATE) } }),
    },
    reads: [],
    writes: 'list/list.json',
  },
  {
    id: 'paintings',
    name: 'Paintings',
    kind: 'tool',
    tool: 'grok',
    settings: {
      action: 'plates',
      via: 'hollowfern/plates',
      reference: 'hero.png',
      fallback: 'klein',
      grok: { SUFFIX: 'Gouache.', SUFFIX_IN: 'With the baker.', REFERENCE: 'hero.png' },
    },
    reads: ['list/list.json'],
    writes: 'paintings',
  },
]

const daily = (time: string) => ({ period: 'day', time, channelTimes: [] }) as const

test.skipIf(NO_PROCESS_LIST)(
  'after a week of Autopilot and troubles, what was agreed, bought, shown and published agrees',
  async () => {
    // Node loads the module before a program's own code, in each Node process that inherits the
    // variable. How far the clock is ahead is set later, by passTo.
    const environment = { NODE_OPTIONS: `--import=${import.meta.resolve('./moved-clock.ts')}` }
    const vellora = await launchVellora({ as: 'noa', audit: false, environment })
    const { page, paidTools, service } = vellora
    await vellora.connectTool('elevenlabs')
    const { nameOf, passTo, lastDay } = weekOf(vellora)
    // An hour past noon, so the next noon Slot is '1 12:00'.
    passTo('0 13:00')
    const { pageId, pipelineId } = planSpokenQuote(service.inside(), {
      cadence: [daily('12:00')],
      endsOn: lastDay,
    })
    const ids = [pageId, pipelineId] as const
    // These Posts belong to the same Pipeline. Their ids are kept so that planned can leave them
    // out.
    const earlier = earnAutopilot(vellora, ids)
    syncSlots(service.inside(), pipelineId)

    const planned = () =>
      service
        .inside()
        .store.list(posts, { pipelineId }, 'slotAt')
        .filter(({ id }) => !earlier.includes(id))
    // Gives an object such as { '1 12:00': 'scheduled' }. Two Posts on the same Slot would fold
    // into one entry.
    const states = () => Object.fromEntries(planned().map(({ slotAt, state }) => [nameOf(slotAt), state]))
    // Slots that wanted does not name may be in any state or be absent.
    const untilStates = (wanted: Readonly<Record<string, Post['state']>>) =>
      expect.poll(states, { timeout: MAKING_MS }).toMatchObject(wanted)
    // The number has to match exactly: once there is a sale too many, this cannot be met and runs
    // into its time limit.
    const untilSold = (count: number) =>
      until(`sale ${count}`, () => paidTools.sales().length === count, MAKING_MS)
    const press = (name: string) => page.getByRole('button', { name, exact: true, disabled: false }).click()

    // The function runs inside the window, where this test's variables do not exist, so the ids
    // travel along as an argument.
    const receipt = await page.evaluate(at => window.vellora.costOk.forAutopilot(...at), ids)
    if (!receipt.ok) throw new Error(receipt.message)
    // The most a single Post may cost. Each purchase is held against it at the end.
    const agreed = receipt.value.totals[0]?.need ?? 0
    await page.evaluate(at => window.vellora.autopilot.switchOn(...at), [...ids, receipt.value.id] as const)
    await untilStates({ '1 12:00': 'scheduled', '2 12:00': 'scheduled', '3 12:00': 'scheduled' })

    // Somebody moves the Posts to the evening, and thinks better of it while the second of those is being made.
    const input = { action: 'save_cadence', pipeline: pipelineId, set: { cadence: [daily('18:00')] } }
    // Set before the message is sent, so that the agent first asks for the new cadence and then
    // answers in words.
    setAiBehaviour(vellora.aiFolder, { chat: [{ tool: 'ask_to_do', input }, { say: 'There.' }], wordMs: 0 })
    await page.getByRole('button', { name: /^Agent/ }).click()
    await page.evaluate(context => window.vellora.agentChat.send('In the evening, please.', context), {
      section: 'Home',
      scope: PAGE,
      pageId,
    })
    await page.getByText('3 Posts already picked up keep their old times, beside the new Slots.').waitFor()
    await page.getByText(`A Post costs at most ${agreed.toLocaleString('en')} ElevenLabs credits.`).waitFor()
    await press('Save Cadence')
    await untilStates({ '0 18:00': 'scheduled' })
    passTo('0 18:00')
    // Three noon Posts and '0 18:00' make four sales. The fifth is for '1 18:00', so Undo comes
    // when that Post is already paid for.
    await untilSold(5)
    await press('Undo')
    await page.getByText('3 Posts that came with the change were taken back.').waitFor()

    // The computer falls asleep over a Post that is paid for, and sleeps through two Slots.
    await page.locator('[data-section=pipelines]').click()
    await page.locator('.page-card', { hasText: PAGE }).click()
    await page
      .getByRole('button', { name: /^Spoken quotes/ })
      .first()
      .click()
    passTo('1 12:00')
    // With '1 12:00' out, '4 12:00' comes within reach, and the sixth sale is for it.
    await untilSold(6)
    const wake = fallAsleep(vellora)
    // Both of these Posts were ready before the sleep, so the service has to publish them on time
    // while Vellora stands still.
    passTo('2 12:00')
    passTo('3 12:00')
    wake()

    await untilStates({ '4 12:00': 'creating', '5 12:00': 'creating', '6 12:00': 'creating' })
    await press('Pause')
    await page.getByText('The 2 Posts picked up and not begun wait until it is resumed.').waitFor()
    await untilStates({ '4 12:00': 'scheduled' })
    passTo('4 12:00')
    // That nothing begins cannot be polled for, so the time in which a Post would begin is waited
    // out.
    await wait(BEGINS_WITHIN_MS)
    const begun = planned().filter(({ state, making }) => state === 'creating' && making?.progress)
    expect([begun, paidTools.sales().length]).toEqual([[], 6])
    await press('Resume')
    await page.getByText('Autopilot makes its next Posts and publishes them.').waitFor()

    // The online service is away for a night, and an order of the morning is never answered.
    await untilSold(7)
    await service.stop()
    passTo('5 07:00')
    // Set while the service is away, so that the next order meets it. '5 12:00' was the seventh
    // sale, which leaves '6 12:00' to lose its answer.
    paidTools.fail('creative_generate_speech', 'lost')
    await service.resume()
    await untilStates({ '5 12:00': 'scheduled', '6 12:00': 'failed' })
    // The Pipeline ends on day 6, so the last Post by Slot is '6 12:00'.
    const unanswered = [pageId, planned().at(-1)?.id ?? ''] as const
    await page.evaluate(at => window.vellora.postSheet.retryStep(...at, { orderAgain: true }), unanswered)
    await untilStates({ '6 12:00': 'scheduled' })
    passTo('5 12:00')

    // The service is off over the last Slot. A person says that its Post still goes out, and Autopilot stays on.
    await service.stop()
    // Seven hours after the last Slot. The service was stopped at noon, so on its return it finds
    // the Post late and asks.
    passTo('6 19:00')
    await service.resume()
    service.passTime(TICK_MS)
    await untilStates({ '6 12:00': 'needs_approval' })
    const seen = { version: 1, stamp: undefined, late: true } as const
    await page.evaluate(at => window.vellora.postSheet.approve(...at), [...unanswered, seen] as const)
    // Passes time again so that the service looks once more and finds the approval. The few
    // seconds of a tick do not show in a name, which goes down to the minute.
    passTo('6 19:00')
    expect(pipelineOn(service.inside().store, ...ids).autonomy).toBe('autopilot')

    // accounts, slots and outAt all follow the order of planned, so the same index means the same
    // Post in each.
    const accounts = await Promise.all(planned().map(post => accountOf(vellora, post)))
    const slots = planned().map(({ slotAt }) => nameOf(slotAt))
    const outAt = accounts.map(({ out }) => out.map(at => at && nameOf(at)))
    // Expects two Channels, both out at the Slot itself: '2 12:00' gives ['2 12:00', ['2 12:00',
    // '2 12:00']].
    const onTime = (slot: string) => [slot, [slot, slot]]
    // '1 18:00' is still listed although it was taken back, because it had been paid for. It went
    // out nowhere, hence the two nulls.
    expect(slots.map((slot, place) => [slot, outAt[place]])).toEqual([
      onTime('0 18:00'),
      onTime('1 12:00'),
      ['1 18:00', [null, null]],
      ...['2 12:00', '3 12:00', '4 12:00', '5 12:00'].map(onTime),
      ['6 12:00', ['6 19:00', '6 19:00']],
    ])
    for (const { bought, shown } of accounts) {
      expect(bought).toHaveLength(1)
      expect(bought[0]).toBeLessThanOrEqual(agreed)
      expect(shown).toEqual({ elevenlabs: bought[0] })
    }
    // An order whose answer was lost may have been charged, yet no journal can name its sale. Only
    // with the amounts in perhaps do the Posts' sums reach what the tools sold.
    const all = paidTools.sales().map(({ credits }) => credits)
    const perhaps = accounts.flatMap(account => account.perhaps ?? [])
    expect(sumOf([...accounts.flatMap(({ bought }) => bought), ...perhaps])).toBe(sumOf(all))
  },
)

test.skipIf(NO_PROCESS_LIST)(
  'while its settings change, Autopilot buys and publishes only what they say, and a colleague restarts it in its name',
  async () => {
    const environment = { NODE_OPTIONS: `--import=${import.meta.resolve('./moved-clock.ts')}` }
    const vellora = await launchVellora({ as: 'noa', audit: false, environment })
    const { page, paidTools, service } = vellora
    await vellora.connectTool('higgsfield')
    const { nameOf, passTo, dayOf } = weekOf(vellora)
    passTo('0 13:00')
    const inside = service.inside()
    const { pageId, pipelineId } = planSpokenQuote(inside, { cadence: [daily('12:00')] })
    const ids = [pageId, pipelineId] as const
    const steps = [PLATE_STEP, ...bundledExampleRecipes('quote_picture', { name: 'Plates', goal: '' }).steps]
    // Replaces the spoken quote's steps before any Slot is planned, so the plate is what a Post
    // buys here, not the voice.
    addRecipeVersion(inside, { pipelineId, example: 'quote_picture', steps })
    const earlier = earnAutopilot(vellora, ids)
    syncSlots(inside, pipelineId)

    const planned = () =>
      inside.store.list(posts, { pipelineId }, 'slotAt').filter(({ id }) => !earlier.includes(id))
    const states = () => Object.fromEntries(planned().map(({ slotAt, state }) => [nameOf(slotAt), state]))
    // toEqual also fails on a Slot that is there but not named, so these checks show where the
    // plan ends as well.
    const untilStates = (wanted: Readonly<Record<string, Post['state']>>) =>
      expect.poll(states, { timeout: MAKING_MS }).toEqual(wanted)
    const untilBegun = (slot: string) =>
      until(`the start of ${slot}`, () =>
        planned().some(({ slotAt, making }) => nameOf(slotAt) === slot && making?.begun !== undefined),
      )
    const amir = inside.store.find(people, { username: 'amir' }) ?? expect.unreachable()
    const computerId = randomUUID()
    inside.store.insert(computers, { id: computerId, personId: amir.id, name: 'Laptop', lastSeenAt: null })
    // With this token, fetch acts for the colleague without a sign-in through a window.
    const token = startSession(inside, amir, { computerId })
    /** As a colleague, so that no window of the Maker's is in the way. */
    async function change(what: string, json: object) {
      const url = new URL(`/pages/${pageId}/pipelines/${pipelineId}/${what}`, service.address)
      const headers = { authorization: `Bearer ${token}`, 'content-type': 'application/json' }
      const { status } = await fetch(url, { method: 'POST', headers, body: JSON.stringify(json) })
      // Compared together with its name, so that a refusal tells which change it was.
      expect([what, status]).toEqual([what, 200])
    }
    async function sayOk() {
      const receipt = await page.evaluate(at => window.vellora.costOk.forAutopilot(...at), ids)
      if (!receipt.ok) throw new Error(receipt.message)
      await page.evaluate(at => window.vellora.autopilot.switchOn(...at), [...ids, receipt.value.id] as const)
      return receipt.value.totals[0]?.need ?? 0
    }

    // A Channel goes while the first Post is being made.
    const agreed = await sayOk()
    await untilBegun('1 12:00')
    const { channelIds } = pipelineOn(inside.store, ...ids)
    // Drops the first Channel. '1 12:00' is already begun and keeps all of them, while later Posts
    // go without it, as the last loop checks.
    await change('channels', { basedOn: channelIds, channelIds: channelIds.slice(1) })
    await untilStates({ '1 12:00': 'scheduled', '2 12:00': 'scheduled', '3 12:00': 'scheduled' })

    // The last day comes nearer, and a colleague lets the Pipeline go on after it.
    for (const slot of ['1 12:00', '2 12:00', '3 12:00']) passTo(slot)
    await untilBegun('4 12:00')
    // Day 4 becomes the last day. The next check names no later Slot, so those have to be gone.
    await change('end-date', { endsOn: dayOf(4) })
    await untilStates({ ...outUntil(3), '4 12:00': 'scheduled' })
    passTo('4 12:00')
    // Midnight ends the last day, so the colleague's restart comes after the Pipeline's end and
    // not before it.
    passTo('5 00:00')
    await change('restart', { endsOn: dayOf(9) })
    expect(inside.store.count(notifications, { event: 'autopilot_goes_on', about: pipelineId })).toBe(1)

    // Nothing may be bought any more without an OK, but for the Post that is begun.
    await untilBegun('5 12:00')
    await change('settings', { creditCaps: { higgsfield: 0 } })
    const waits = 'waiting_for_cost_approval'
    // '5 12:00' was begun before the limit fell to 0 and is finished. The two after it have bought
    // nothing, so the five sales belong to days 1 to 5.
    await untilStates({ ...outUntil(4), '5 12:00': 'scheduled', '6 12:00': waits, '7 12:00': waits })
    expect(paidTools.sales()).toHaveLength(5)
    for (const { id, wait } of planned().filter(({ state }) => state === waits)) {
      const { tool, extra } = wait?.cost ?? expect.unreachable()
      // The OK repeats the tool and the extra that the Post itself asked for.
      const asked = [pageId, id, { tool, extra }] as const
      await page.evaluate(at => window.vellora.postSheet.costOk(...at), asked)
    }
    await untilStates({
      ...outUntil(4),
      '5 12:00': 'scheduled',
      '6 12:00': 'scheduled',
      '7 12:00': 'scheduled',
    })

    // Autopilot is switched off while its next Posts are picked up.
    await change('settings', { creditCaps: { higgsfield: 80 } })
    // The limit was raised before these Slots pass, so that '8 12:00' does not stop for another
    // OK.
    for (const slot of ['5 12:00', '6 12:00', '7 12:00']) passTo(slot)
    await untilBegun('8 12:00')
    await change('settings', { autonomy: 'approve_first' })
    // '8 12:00' was begun and ends waiting for a person, while '9 12:00' is not picked up. The
    // restart set day 9 as the last, so no Slot follows.
    await untilStates({
      ...outUntil(7),
      ...{ '8 12:00': 'needs_approval', '9 12:00': 'unclaimed' },
    })

    const made = planned().filter(({ state }) => state !== 'unclaimed')
    // Eight Posts, from '1 12:00' to '8 12:00', with one purchase each, even where the settings
    // changed during the making.
    expect(paidTools.sales()).toHaveLength(made.length)
    for (const [place, post] of made.entries()) {
      const { bought, shown, out } = await accountOf(vellora, post)
      expect(bought).toHaveLength(1)
      expect(bought[0]).toBeLessThanOrEqual(agreed)
      expect(shown).toEqual({ higgsfield: bought[0] })
      const onChannels = channelIds.slice(place === 0 ? 0 : 1)
      // '8 12:00' is made but not published, so null is expected on each of its Channels.
      const outAt = post.state === 'published' ? nameOf(post.slotAt) : null
      expect(out.map(at => at && nameOf(at))).toEqual(onChannels.map(() => outAt))
    }
  },
)

test('the evening pick-up lives through a service that is away for hours, and ends where a computer is off every night', async () => {
  const environment = { NODE_OPTIONS: `--import=${import.meta.resolve('./moved-clock.ts')}` }
  const vellora = await launchVellora({ as: 'noa', audit: false, environment })
  const { page, paidTools, service } = vellora
  await vellora.connectTool('elevenlabs')
  const { nameOf, passTo, timeOf } = weekOf(vellora)
  // More than a day ahead, so that nobody is reminded of its Post before the OK.
  passTo('0 11:00')
  const { pageId, pipelineId } = planSpokenQuote(service.inside(), { cadence: [daily('12:00')] })
  const ids = [pageId, pipelineId] as const
  // The voice is bought before Grok paints.
  const steps = SPOKEN_QUOTE_STEPS.toSpliced(2, 0, ...GROK_STEPS)
  addRecipeVersion(service.inside(), { pipelineId, example: 'quote_picture', steps })
  syncSlots(service.inside(), pipelineId)
  // A copy under its own id and without a cadence, so the two Posts added below are not mixed up
  // with the planned ones.
  const byHand = addPipeline(service.inside(), {
    ...pipelineOn(service.inside().store, ...ids),
    ...{ id: randomUUID(), name: 'By hand', cadence: [], autonomy: 'manual' },
  })
  const handMade = ['0 14:00', '0 21:00'].map(slot => {
    const { id } = addPost(service.inside(), byHand, { slotAt: timeOf(slot), state: 'creating' })
    const post = service.inside().store.find(posts, { id }) ?? expect.unreachable()
    addVersion(service.inside(), post, TEST_VERSION, { cover: null, reel: null })
    return id
  })

  const stateOf = (id: string) => service.inside().store.find(posts, { id })?.state
  // The service stops before the time moves, so it cannot act on what falls due meanwhile and
  // meets it late on its return.
  async function awayUntil(name: string) {
    await service.stop()
    passTo(name)
    await service.resume()
    service.passTime(TICK_MS)
  }
  const receipt = await page.evaluate(at => window.vellora.costOk.forAutopilot(...at), ids)
  if (!receipt.ok) throw new Error(receipt.message)
  const press = [...ids, receipt.value.id] as const
  expect(await page.evaluate(at => window.vellora.autopilot.sayEveningOk(...at), press)).toMatchObject({
    ok: true,
  })

  // Many hours late, a Post waits for a press; within the hour it still goes out.
  await awayUntil('0 20:15')
  // At 20:15 the Post of 14:00 is more than six hours late, and that of 21:00 is not yet due. At
  // 21:15 the second is only a quarter of an hour late and goes out unasked.
  expect(handMade.map(stateOf)).toEqual(['failed', 'scheduled'])
  await page.evaluate(at => window.vellora.postSheet.retryPublish(...at), [
    pageId,
    handMade[0] ?? '',
  ] as const)
  await awayUntil('0 21:15')
  await expect.poll(() => handMade.map(stateOf)).toEqual(['published', 'published'])

  const postFor = (slot: string) =>
    service.inside().store.find(posts, { pipelineId, slotAt: timeOf(slot) }) ?? expect.unreachable()
  const tonights = () => postFor('1 12:00')
  const untilState = (state: Post['state'], slot = '1 12:00') =>
    expect.poll(() => postFor(slot).state, { timeout: MAKING_MS }).toBe(state)
  await untilState('waiting_for_grok_plates')
  // Vellora lets go of the step a moment after it asked.
  await wait(BEGINS_WITHIN_MS)
  passTo('1 04:30')
  await untilState('needs_approval')
  // Only the evening OK was given, not Autopilot, so the finished Post stops for an approval. It
  // is given here directly in the service.
  movePost(service.inside(), tonights(), 'scheduled')
  passTo('1 12:00')
  const { bought, shown, out } = await accountOf(vellora, tonights())
  expect(out.map(at => at && nameOf(at))).toEqual(['1 12:00', '1 12:00'])
  expect([bought.length, shown]).toEqual([1, { elevenlabs: bought[0] }])
  expect(paidTools.sales()).toHaveLength(1)
  const troubles = ['post_unclaimed_reminder', 'post_expired'] as const
  const told = troubles.map(event =>
    service.inside().store.count(notifications, { event, about: tonights().id }),
  )
  expect(told).toEqual([0, 0])

  const passEvening = (day: number) => {
    passTo(`${day} 21:05`)
    // Moving the clock alters no Pipeline, so a change is announced by hand to whoever follows the
    // Page.
    service.inside().live.changed(pageId, 'pipelines')
  }
  // To the Computer, such a jump is a night in which it is off.
  for (const day of [1, 2]) {
    passEvening(day)
    await untilState('waiting_for_grok_plates', `${day + 1} 12:00`)
    passTo(`${day + 1} 12:00`)
  }
  passEvening(3)
  await wait(BEGINS_WITHIN_MS)
  // One sale for '1 12:00' and two from the loop make three. After two nights off, the third
  // evening picks up nothing and buys nothing.
  expect([postFor('4 12:00').state, paidTools.sales().length]).toEqual(['unclaimed', 3])
  expect((await service.mails()).join()).toContain('are no longer picked up in the evening')
})

function outUntil(day: number): Readonly<Record<string, Post['state']>> {
  // outUntil(3) names '1 12:00', '2 12:00' and '3 12:00'. Day 0 is left out, as its noon has
  // passed before the Posts are planned.
  return Object.fromEntries(Array.from({ length: day }, (_, place) => [`${place + 1} 12:00`, 'published']))
}

/** Moments of the week by their day, counted from its first, and the time on the Page's clock. */
function weekOf({ service, homeFolder }: Vellora) {
  const { now, store } = service.inside()
  const { timeZone } = store.find(pages, { name: PAGE }) ?? expect.unreachable()
  // Tomorrow on the Page's clock, so that even the earliest time of day 0 lies ahead of now.
  const firstDay = addDays(dayInZone(now(), timeZone), 1)
  function timeOf(name: string) {
    const [day, time = ''] = name.split(' ')
    return instantOnClock(timeZone, addDays(firstDay, Number(day)), time)
  }
  return {
    lastDay: addDays(firstDay, 6),
    dayOf: (day: number) => addDays(firstDay, day),
    timeOf,
    nameOf(at: string) {
      const { day, time } = clockInZone(at, timeZone)
      // Subtracts calendar days and not instants, so the time of day cannot disturb the count:
      // noon two days after firstDay gives '2 12:00'.
      return `${(Date.parse(day) - Date.parse(firstDay)) / DAY_MS} ${time}`
    },
    /** Also for Vellora, which sees it once it is awake. */
    passTo(name: string) {
      const at = Date.parse(timeOf(name))
      // Counted from the real clock, not from the last jump: a moment 26 hours away is written as
      // 93600000.
      writeFileSync(join(homeFolder, 'clock-ahead'), String(at - Date.now()))
      // The service's clock has kept its earlier jumps, so only the remainder is passed. The tick
      // after it lets the service look once when the moment has come.
      service.passTime(at - now())
      service.passTime(TICK_MS)
    },
  }
}

/** Gives the Pipeline some earlier Posts that needed nothing from anybody. */
function earnAutopilot({ service }: Vellora, ids: readonly [pageId: string, pipelineId: string]) {
  const inside = service.inside()
  return [1, 2, 3].map(daysAgo => {
    // Counted back from the service's clock, which the journeys have already moved, so the three
    // Slots lie one, two and three days before its present.
    const slotAt = new Date(inside.now() - daysAgo * DAY_MS).toISOString()
    const post = addPost(inside, pipelineOn(inside.store, ...ids), { slotAt, state: 'creating' })
    addVersion(inside, post, TEST_VERSION, { cover: null, reel: null })
    inside.store.change(posts, { id: post.id }, { state: 'published' })
    return post.id
  })
}

/** Returns what wakes it. */
function fallAsleep({ pid = 0 }: Vellora): () => void {
  // The list is taken once and serves for waking too, since a stopped process starts no others.
  // Vellora is stopped first and continued last, so it does not run while its children stand
  // still.
  const pids = [pid, ...descendantsOf(pid, runningProcesses()).map(child => child.pid)]
  for (const each of pids) process.kill(each, 'SIGSTOP')
  return () => {
    for (const each of pids.toReversed()) process.kill(each, 'SIGCONT')
  }
}

/** What was bought for a Post, what its sheet says it cost, and when it went out on each Channel. */
async function accountOf({ page, dataFolder, paidTools, service }: Vellora, { id, pageId }: Post) {
  const { steps } = await readJournal(join(dataFolder, 'Posts', id))
  // A step that the Recipe lacks becomes null, so the same lookup serves the voice and the plate.
  // A sale counts for this Post when its id stands anywhere in this text.
  const jobs = JSON.stringify([steps.voice?.jobs, steps.plate?.jobs])
  const sheet = await page.evaluate(at => window.vellora.postSheet.read(...at), [pageId, id] as const)
  const { versions = [], soFar } = sheet.ok ? sheet.value : {}
  // A Post taken back in the making has no version. Its cost so far is used then, and where
  // perhaps and spent name the same tool, spent wins.
  const version = versions.at(-1)
  return {
    bought: paidTools.sales().flatMap(sale => (jobs.includes(sale.id) ? sale.credits : [])),
    // One may be taken back just before the tool's answer was told.
    shown: version ? version.spent : { ...soFar?.perhaps, ...soFar?.spent },
    perhaps: version?.perhapsSpent?.elevenlabs,
    out: service
      .inside()
      .store.list(postChannels, { postId: id })
      .map(({ publishedAt }) => publishedAt),
  }
}
