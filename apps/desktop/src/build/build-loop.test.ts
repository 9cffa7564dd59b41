import { writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { BuildChangeKept } from '@vellora/records/builds/build-change-kept.ts'
import { changeFix } from '@vellora/records/builds/build-change-kept.ts'
import type { TakeId } from '@vellora/records/builds/build-takes.ts'
import type { BuildTurnRequest } from '@vellora/records/builds/build-turn.ts'
import type { BuildEvent } from '@vellora/records/builds/build-wait.ts'
import { MINUTE_MS } from '@vellora/records/core/calendar-days.ts'
import { describe, expect, onTestFinished, test, vi } from 'vitest'
import { systemClock } from '../base/clock.ts'
import { PermanentStepFailure } from '../base/permanent-step-failure.ts'
import { AiUsageWait, AnswerRefused, MayHaveCharged, ReadAnswerRefused } from '../runner/step-failures.ts'
import { SiteAway } from '../steps/launch-film/capture/capture-problem.ts'
import { DRAFT, FULL, testBuild, VOICE_PRICE, wrongWords } from './fixtures/test-build.ts'
import { endWithDraft } from './make-in-full.ts'
import { forgetTries } from './run-folder.ts'
import { runTakes } from './run-takes.ts'
import { readRecordAt } from './stored-runs.ts'

const [ONE, TWO] = [[wrongWords('Wrong.')], [wrongWords('Wrong.'), wrongWords('Garbled.')]]

test('a failed Look is repaired from the blamed step on, and the record says what was done', async () => {
  const build = await testBuild(ONE)
  const outcome = await build.run()
  expect(outcome).toMatchObject({
    kind: 'passed',
    winner: 2,
    reel: join(build.folder, 'tries/2/draw/post.mp4'),
    aiSteps: 5,
  })
  expect(build.ran.join(' ')).toBe('script voice words draw the-look words draw the-look')
  expect(build.notes).toEqual([expect.stringContaining('Wrong.')])
  expect(build.events.map(({ kind }) => kind).join(' ')).toBe(
    'try_started try_judged fixing try_started try_judged ended',
  )
  expect(await readRecordAt(build.folder)).toMatchObject({
    outcome,
    tries: [{ repaired: [{ step: 'words' }] }, { mustFix: 0 }],
  })
})

test.each([
  ['three failed tries', [TWO, ONE, TWO], {}, { why: 'tries', winner: 2, stillWrong: ['Wrong.'] }],
  ['no AI steps for another round', [ONE], { aiStepsUsed: 4 }, { why: 'ai_steps', winner: 1, aiSteps: 7 }],
  ['no AI step for the Look', [], { aiStepsUsed: 6 }, { why: 'ai_steps', stillWrong: [] }],
  [
    'a fix that only the Member may choose',
    [[{ ...wrongWords('English.'), madeOf: 'language' }]],
    {},
    { why: 'no_repair', offered: [{ choice: { kind: 'language' } }] },
  ],
])('%s end with the closest try', async (_, looks, options, expected) => {
  const build = await testBuild(...looks)
  expect(await build.run(options)).toMatchObject({ kind: 'closest', ...expected })
})

test('a broken try leaves the one before it as the winner, or its sentence when there is none', async () => {
  for (const [breaksAt, expected] of [
    [1, { kind: 'nothing', why: 'No fonts.' }],
    [2, { kind: 'closest', why: 'tries', winner: 1 }],
  ] as const) {
    const build = await testBuild(ONE)
    build.when(
      'draw',
      (_, time) => time === breaksAt && Promise.reject(new PermanentStepFailure('No fonts.')),
    )
    expect(await build.run()).toMatchObject(expected)
  }
})

test.each([
  ['words', new AnswerRefused('Unusable.', ['Too long.'])],
  ['draw', new ReadAnswerRefused('Unusable.', 'words/out.txt', ['Too long.'])],
])('an answer that %s refuses is asked for again with its problems, twice at most', async (step, refusal) => {
  const build = await testBuild()
  build.when(step, () => Promise.reject(refusal))
  expect(await build.run()).toMatchObject({ kind: 'nothing', why: 'Unusable.' })
  expect(build.ran.filter(id => id === 'words')).toHaveLength(3)
  expect(build.notes[0]).toContain('could not use your last answer:\n- Too long.')
})

test('a step that asks an AI from inside itself asks it again', async () => {
  const waiting = vi.spyOn(systemClock, 'wait').mockResolvedValue()
  onTestFinished(() => waiting.mockRestore())
  const build = await testBuild()
  const refusal = new AnswerRefused('Claude answered in words.', ['No form.'])
  build.when('draw', (_, time) => time === 1 && Promise.reject(refusal))
  expect(await build.run()).toMatchObject({ kind: 'passed', winner: 1 })
})

test('a step and a Look that meet the usage limit wait for their turn and are not counted', async () => {
  const build = await testBuild()
  const resumesAt = '2099-01-01T00:00:00.000Z'
  const asks: BuildTurnRequest[] = []
  for (const step of ['words', 'the-look']) {
    build.when(step, (_, time) => time === 1 && Promise.reject(new AiUsageWait('Limit.', { resumesAt })))
  }
  const outcome = await build.run({ turn: async asked => void asks.push(asked) })
  expect(outcome).toMatchObject({ kind: 'passed', aiSteps: 3 })
  expect(asks.map(({ planOut }) => planOut)).toEqual([undefined, resumesAt, resumesAt])
})

test("a Build says that the product's site is away while it keeps trying it", async () => {
  const build = await testBuild()
  const stop = new AbortController()
  build.when('draw', () => Promise.reject(new SiteAway('No answer.')))
  const events: BuildEvent[] = []
  const onEvent = (event: BuildEvent) => {
    events.push(event)
    if (event.kind === 'drafting') stop.abort()
  }
  await build.run({ signal: stop.signal, onEvent })
  expect(events).toContainEqual({ kind: 'drafting', n: 1, siteAway: true })
})

test('a try whose judging a stop cut short has not passed', async () => {
  const build = await testBuild()
  const stop = new AbortController()
  const judge = async () => {
    stop.abort()
    return {}
  }
  expect(await build.run({ signal: stop.signal, judge })).toMatchObject({ kind: 'closest', why: 'stopped' })
})

test('waiting for a turn takes none of the working time, which cuts a long step short', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] })
  onTestFinished(() => void vi.useRealTimers())
  const build = await testBuild()
  build.when('voice', () => vi.advanceTimersByTime(19 * MINUTE_MS))
  build.when('draw', () => vi.advanceTimersByTime(MINUTE_MS))
  const outcome = await build.run({ turn: async () => void vi.advanceTimersByTime(15 * MINUTE_MS) })
  expect(build.ran).toContain('draw')
  expect(outcome).toMatchObject({
    kind: 'nothing',
    why: "The Build's 20 minutes ran out before a try was made.",
  })
})

describe('the winner in full', () => {
  test('is not paid for above the price that was agreed', async () => {
    const build = await testBuild()
    const costOk = {
      ...build.options.costOk,
      price: [{ tool: 'elevenlabs', amount: VOICE_PRICE - 1 }] as const,
    }
    expect(await build.run({ full: FULL, costOk })).toMatchObject({
      folder: join(build.folder, 'tries/1'),
      full: 'not_made',
      fullWhy: "Making it in full would cost more than the price that was OK'd.",
    })
    expect(build.paid).toEqual([])
  })

  test('is held to its agreed price, without which no pictures are ordered', async () => {
    const build = await testBuild()
    const agreed: unknown[] = []
    build.when('voice', ({ cost }) => void agreed.push(cost?.approved('higgsfield')))
    const price = [...build.options.costOk.price, { tool: 'higgsfield', amount: 37.5 } as const]
    await build.run({ full: FULL, costOk: { ...build.options.costOk, price } })
    expect(agreed).toEqual([undefined, 37.5])
  })

  test('is the mended try also after a quit before it was begun, whatever the Look passed in it', async () => {
    const build = await testBuild(ONE, [], ONE)
    const quit = new AbortController()
    const turns: BuildTurnRequest[] = []
    const turn = async (asked: BuildTurnRequest) => void (turns.push(asked) === 3 && quit.abort())
    expect(await build.run({ full: FULL, signal: quit.signal, turn })).toMatchObject({ full: 'not_made' })
    expect(await build.run({ full: FULL })).toMatchObject({ kind: 'passed', winner: 2, full: 'made' })
  })

  test('carries on after a quit without new tries, and buys nothing twice', async () => {
    const build = await testBuild(ONE, [], ONE)
    const quit = new AbortController()
    build.when('draw', (_, time) => time === 3 && quit.abort())
    expect(await build.run({ full: FULL, signal: quit.signal })).toMatchObject({
      fullWhy: 'The Build was stopped before the winner was made in full.',
    })
    // Stopped again before its making process began.
    const draft = await endWithDraft(build.folder)
    expect([draft, (await readRecordAt(build.folder))?.outcome]).toEqual([
      expect.objectContaining({ winner: 2, full: 'not_made' }),
      draft,
    ])
    const before = build.ran.length
    expect(await build.run({ full: FULL })).toMatchObject({
      kind: 'passed',
      winner: 2,
      full: 'made',
      reel: join(build.folder, 'full/draw/post.mp4'),
    })
    expect(build.ran.slice(before)).toEqual(['draw'])
    expect(build.paid).toEqual([VOICE_PRICE])
    expect((await readRecordAt(build.folder))?.tries).toHaveLength(2)
  })

  test('of a picked take speaks with the voice that was bought before, unless its words are others', async () => {
    const build = await testBuild()
    await build.run({ full: FULL })
    await runTakes(takesOf(build))
    const pick = async (n: number, id: TakeId) => {
      await forgetTries(build.folder)
      const firstTry = { from: join(build.folder, `takes/${n}`), take: { n, id } }
      expect(await build.run({ full: FULL, firstTry })).toMatchObject({ kind: 'passed', full: 'made' })
      return build.paid.length
    }
    expect(await pick(2, 'beat')).toBe(1)
    expect(build.ran.slice(-2)).toEqual(['words', 'draw'])
    await writeFile(join(build.folder, 'takes/3/script/out.txt'), 'Other words')
    expect(await pick(3, 'close')).toBe(2)
  })

  test('of a picked take collects the voice that was ordered before its Build was stopped', async () => {
    const build = await testBuild()
    const ordered = { tool: 'elevenlabs', ids: { job: 'slow' }, credits: VOICE_PRICE }
    build.when('voice', async ({ recordJob }, time) => {
      if (time === 1) return
      await recordJob(ordered)
      throw new PermanentStepFailure('Stopped.')
    })
    expect(await build.run({ full: FULL })).toMatchObject({ full: 'not_made' })
    await runTakes(takesOf(build))
    await forgetTries(build.folder)
    const known = vi.fn()
    build.when('voice', ({ earlierJobs }) => known(earlierJobs))
    await build.run({
      full: FULL,
      firstTry: { from: join(build.folder, 'takes/2'), take: { n: 2, id: 'beat' } },
    })
    expect(known.mock.lastCall).toEqual([[ordered]])
  })

  test.each([
    ['words', [], [VOICE_PRICE]],
    ['script', [{ tool: 'elevenlabs', amount: VOICE_PRICE }], [VOICE_PRICE, VOICE_PRICE]],
  ] as const)(
    'of a change from the %s on pays only for what the change reaches',
    async (from, price, paid) => {
      const build = await testBuild()
      await build.run({ full: FULL })
      const { at } = build.options.costOk
      const outcome = await build.run({ ...changeOf(build, from), costOk: { price, at } })
      expect(outcome).toMatchObject({ kind: 'passed', full: 'made' })
      expect(build.notes.at(-1)).toContain('Warmer')
      expect(build.paid).toEqual(paid)
    },
  )

  test('of a change has a tool look for an order without an answer before it orders again', async () => {
    const build = await testBuild()
    const ordering = { tool: 'elevenlabs', price: VOICE_PRICE }
    const known: unknown[] = []
    build.when('voice', async ({ earlierOrdering, recordOrdering }, time) => {
      if (time > 1) known.push(earlierOrdering)
      if (time === 2) await recordOrdering(ordering)
      if (time === 2 || earlierOrdering) throw new MayHaveCharged('No answer.', 'elevenlabs')
    })
    expect(await build.run({ full: FULL })).toMatchObject({ full: 'not_made' })
    expect(await build.run(changeOf(build, 'words'))).toMatchObject({ full: 'made' })
    expect([known, build.paid]).toEqual([[undefined, ordering, undefined], [VOICE_PRICE]])
  })
})

test('a broken take is recorded, and the next one is made', async () => {
  const build = await testBuild()
  await build.run()
  build.when('draw', (_, time) => time === 3 && Promise.reject(new PermanentStepFailure('No fonts.')))
  const record = await runTakes(takesOf(build))
  expect(record.made).toMatchObject([
    { id: 'slow', reel: join(build.folder, 'takes/1/draw/post.mp4') },
    { id: 'beat', broken: 'No fonts.' },
    { id: 'close', levers: ['words'] },
  ])
  expect(build.notes.at(-1)).toContain('Put the words at the top of the screen.')
  expect(build.ran.filter(id => id === 'script')).toHaveLength(1)
})

function changeOf({ options, folder }: Awaited<ReturnType<typeof testBuild>>, from: string) {
  const { at } = options.costOk
  const earlier = { asked: [], fixed: [] }
  const kept: BuildChangeKept = { change: 1, sentence: 'Warmer', at, parts: [], from, keep: [], earlier }
  const bases = { draftBase: join(folder, 'tries/1'), fullBase: join(folder, 'full') }
  const change = { kept, fix: changeFix(kept, DRAFT.steps), ...bases, looksFrom: folder }
  return { full: FULL, folder: join(folder, 'changes/1'), change }
}

function takesOf({ options, folder }: Awaited<ReturnType<typeof testBuild>>) {
  const base = join(folder, 'tries/1')
  return { ...options, executorsFor: async () => options.executors, base, onEvent: undefined }
}
