import { existsSync } from 'node:fs'
import { cp, readFile, rename, rm } from 'node:fs/promises'
import { join } from 'node:path'
import type { CheckProblem, ChecksReport } from '@vellora/records/checks/checks.ts'
import { NO_CREDIT_CAPS } from '@vellora/records/costs/cost-tools.ts'
import { expect, test } from 'vitest'
import { type TestPost, testPost, testStep } from './fixtures/test-recipe.ts'
import type { StepEnd } from './run-types.ts'
import { CreditCapReached, MayHaveCharged } from './step-failures.ts'

const PLATES = { tool: 'higgsfield', settings: { action: 'plates', model: 'flux_2' } }
const STEPS = [
  testStep('script', 'ai'),
  testStep('plates', 'tool', { ...PLATES, reads: ['script/out.txt'] }),
  testStep('video', 'built_in', { reads: ['plates/out.txt'] }),
  testStep('check', 'check', { reads: ['video/out.txt'], writes: 'check/report.json' }),
  testStep('upload', 'built_in', { settings: { action: 'upload' }, reads: ['video/out.txt'] }),
]
const VOICE_CHANGE: CheckProblem = { step: 'script', problem: 'Dull.', fix: 'Liven it up.' }
const JOB = { tool: 'higgsfield', ids: { job_id: 'j' }, credits: 1.5 }

function report(problems: readonly CheckProblem[]): ChecksReport {
  const passed = problems.length === 0
  return { passed, checks: [{ check: 1, name: 'Plan and sources', passed, problems }] }
}

/** Has each Check find so many problems, the last of them for good. */
function finding(post: TestPost, ...counts: readonly number[]) {
  let time = 0
  post.when('check', () => {
    const count = counts[Math.min(time, counts.length - 1)] ?? 0
    time += 1
    return post.write('check/report.json', JSON.stringify(report(Array(count).fill(VOICE_CHANGE))))
  })
}

const read = (post: TestPost, path: string) => readFile(join(post.folder, path), 'utf8')
const ROUND = ['script', 'plates', 'video', 'check']

test('a Post that fails its Checks is fixed within the same making', async () => {
  const post = await testPost(STEPS)
  finding(post, 1, 0)
  const notes: unknown[] = []
  post.when('script', ({ note }) => notes.push(note))
  // Paid repairs fit only a larger allowance.
  const { ok, steps } = await post.run({ fixCap: 'one_post' })
  expect([ok, steps.length, post.ran]).toEqual([true, 5, [...ROUND, ...ROUND, 'upload']])
  expect(notes).toEqual([undefined, expect.stringContaining('Dull. Fix: Liven it up.')])
  const { fixing, bestRound, repairs } = await post.journal()
  expect([fixing, bestRound, repairs?.map(({ outcome }) => outcome)]).toEqual([
    undefined,
    undefined,
    ['fixed'],
  ])
})

test('whoever writes the captions is told of a fault that was laid to the words before them', async () => {
  const words = testStep('words', 'ai', { reads: ['script/out.txt'] })
  const post = await testPost([...STEPS.slice(0, 3), words, ...STEPS.slice(3)])
  finding(post, 1, 0)
  const notes: unknown[] = []
  post.when('words', ({ note }) => notes.push(note))
  await post.run({ fixCap: 'one_post' })
  expect(notes).toEqual([
    undefined,
    expect.stringMatching(/Fix: Liven it up\.\nAn earlier step has been made again/),
  ])
})

test('a round that makes the Post worse is undone, and after two rounds the fix waits for a person', async () => {
  const post = await testPost(STEPS)
  finding(post, 1, 2, 1)
  const result = await post.run({ fixCap: 'one_post' })
  expect([result.ok, result.waitingFix?.why]).toEqual([true, 'fixes_used_up'])
  expect(post.ran).toEqual([...ROUND, ...ROUND, ...ROUND, 'upload'])
  // The third making stands: it is no worse than the first, which the second was undone for.
  expect(await read(post, 'video/out.txt')).toBe('video 11')
  const { repairs, waitingFix } = await post.journal()
  expect(repairs?.map(({ outcome }) => outcome)).toEqual(['undone', 'not_fixed'])

  finding(post, 0)
  expect((await post.run({ startFix: 'other' })).notStarted?.refusal).toBe('other_fix_waiting')
  expect((await post.run({ startFix: waitingFix?.id ?? '' })).ok).toBe(true)
  expect(post.ran.slice(13)).toEqual([...ROUND, 'upload'])
  expect((await post.run({ startFix: 'other' })).notStarted?.refusal).toBe('no_fix_waiting')
})

test('what was agreed to for a Post that is carried on holds after a round of fixes too', async () => {
  const post = await testPost(STEPS)
  const carriedOn = { steps: ['script'], spent: { higgsfield: 2 } }
  await post.keep({ steps: {}, carriedOn })
  finding(post, 1, 0)
  await post.run({ fixCap: 'one_post' })
  const { fixes, ...journal } = await post.journal()
  expect([fixes?.length, journal.carriedOn]).toEqual([1, carriedOn])
})

test('a video that is put back has its own cover again', async () => {
  const post = await testPost([...STEPS, testStep('film', 'built_in', { reads: ['video/cover.jpg'] })])
  finding(post, 1, 2, 3)
  post.when('video', async () => post.write('video/cover.jpg', `of ${await read(post, 'video/out.txt')}`))
  await post.run({ fixCap: 'one_post' })
  expect(await read(post, 'video/cover.jpg')).toBe('of video 3')
})

test('a round that is put back is reported anew from its first step on, also by the next making', async () => {
  const post = await testPost(STEPS)
  finding(post, 1, 2, 0)
  const reported: string[] = []
  const watcher = {
    onStepsForgotten: (position: number) => void reported.push(`from ${position}`),
    onStepEnded: ({ step }: StepEnd) => void reported.push(step.id),
  }
  await post.run({ fixCap: 'one_post', watcher })
  const round = ['from 0', ...ROUND]
  // The second round is reported as it was made, and then as what it was put back to.
  expect(reported).toEqual([...round, ...round, ...round, ...round, 'upload'])
  reported.length = 0
  await post.run({ watcher })
  expect(reported).toEqual([...round, 'upload'])
})

test('a pressed fix is made to its end, though its Checks keep another and the making is cut off', async () => {
  const post = await testPost(STEPS)
  finding(post, 1)
  const { waitingFix } = await post.run()
  const startFix = waitingFix?.id ?? ''
  post.when('upload', () => Promise.reject(new Error('The service is away.')))
  const clock = { now: Date.now, wait: async () => {} }
  expect((await post.run({ startFix, clock })).failed?.step.id).toBe('upload')
  expect((await post.journal()).waitingFix?.id).not.toBe(startFix)
  post.when('upload', () => {})
  expect((await post.run({ startFix })).ok).toBe(true)
  expect((await post.run({ startFix })).notStarted?.refusal).toBe('other_fix_waiting')
})

test('a making that was cut off while it put a round back goes on with that', async () => {
  const post = await testPost(STEPS)
  finding(post, 1, 2)
  const cutOff = `${post.folder}-cut`
  const onStepEnded = async () => {
    const isFirst = post.ran.length === 8 && !existsSync(cutOff)
    if (isFirst) await cp(post.folder, cutOff, { recursive: true })
  }
  await post.run({ fixCap: 'one_post', watcher: { onStepEnded }, stopAfter: 'check' })
  await rm(post.folder, { recursive: true })
  await rename(cutOff, post.folder)
  // As the process leaves it when it ends between two moves.
  await rename(join(post.folder, 'rounds/best'), join(post.folder, 'rounds/back'))
  await rm(join(post.folder, 'script/out.txt'))

  post.ran.length = 0
  const result = await post.run({ fixCap: 'one_post', slotAt: Date.now() + 1 })
  expect([result.ok, result.waitingFix?.why, post.ran]).toEqual([true, 'no_time', ['upload']])
  expect([await read(post, 'script/out.txt'), await read(post, 'video/out.txt')]).toEqual([
    'script 1',
    'video 3',
  ])
  expect((await post.journal()).repairs?.map(({ outcome }) => outcome)).toEqual(['undone'])
})

test('a Credit cap inside a round leaves the fix to a person, and the Post goes out as it stood', async () => {
  const post = await testPost(STEPS)
  finding(post, 1)
  post.when('plates', async ({ recordJob }) => {
    if (post.ran.length > 4) throw new CreditCapReached('The cap is reached.')
    await recordJob(JOB)
  })
  const costApproval = { approved: { higgsfield: 100 }, creditCaps: { higgsfield: 80 } }
  const result = await post.run({ fixCap: 'one_post', costApproval })
  expect(result.waitingFix).toMatchObject({ why: 'credit_cap', reason: 'The cap is reached.', voice: false })
  expect([result.ok, post.ran]).toEqual([true, [...ROUND, 'script', 'plates', 'upload']])
  expect((await post.journal()).repairs?.map(({ outcome }) => outcome)).toEqual(['stopped'])
})

test('Order again anyway is not taken for an order that a later round lost', async () => {
  const post = await testPost(STEPS)
  finding(post, 1, 0)
  const given: unknown[] = []
  post.when('plates', async ({ earlierOrdering, recordOrdering }) => {
    given.push(earlierOrdering)
    if (post.ran.length < 5) return
    await recordOrdering({ tool: 'higgsfield' })
    throw new MayHaveCharged('Perhaps.', 'higgsfield')
  })
  const making = { fixCap: 'one_post', orderAgain: { step: 'plates', retry: 1 } } as const
  await post.run(making)
  await post.run(making)
  expect(given).toEqual([undefined, undefined, { tool: 'higgsfield' }])
})

test('what a round pays counts against the limit of the fixes at every tool', async () => {
  const voice = { tool: 'elevenlabs', settings: { action: 'text_to_speech' }, reads: ['script/out.txt'] }
  const post = await testPost([...STEPS.slice(0, 1), testStep('voice', 'tool', voice), ...STEPS.slice(1)])
  finding(post, 1, 0)
  post.when('voice', ({ recordJob }) => recordJob({ ...JOB, tool: 'elevenlabs', credits: 120 }))
  post.when('plates', ({ recordJob }) => recordJob(JOB))
  await post.run({ fixCap: 'one_post' })
  expect((await post.journal()).fixSpent).toEqual({ elevenlabs: 120, higgsfield: 1.5 })
})

test('a round of its own may spend what the fixes may on top of the cap', async () => {
  const post = await testPost(STEPS)
  finding(post, 1, 0)
  const caps: unknown[] = []
  post.when('plates', ({ cost }) => caps.push(cost?.creditCaps, cost?.fixes))
  const costApproval = { approved: { higgsfield: 100 }, creditCaps: { higgsfield: 80 } }
  await post.run({ fixCap: 'one_post', costApproval })
  expect(caps).toEqual([NO_CREDIT_CAPS, undefined, { higgsfield: 117.5 }, { higgsfield: 37.5 }])
})

test('a Check whose report was never judged is judged before the next making goes on', async () => {
  const post = await testPost(STEPS)
  finding(post, 1, 0)
  await post.run({ noFixes: true, stopAfter: 'check' })
  expect((await post.journal()).fixes).toBeUndefined()
  await post.run({ fixCap: 'one_post' })
  expect(post.ran).toEqual([...ROUND, ...ROUND, 'upload'])
})

test('a Lesson checked by code fails the Post in which its fault shows again', async () => {
  const post = await testPost(STEPS)
  const notes = ['The captions are 3 px too low.']
  const noted = { ...report([]), checks: [{ check: 1, name: 'Plan', passed: true, problems: [], notes }] }
  post.when('check', () =>
    post.write('check/report.json', JSON.stringify(post.ran.length < 5 ? noted : report([]))),
  )
  const lesson = {
    id: 'l',
    key: 'k',
    text: 'Keep captions up.',
    origin: 'live_fix',
    whose: 'vellora',
    at: '2026-01-01T00:00:00Z',
    checked: true,
    checkedBy: 'code',
    fault: 'live 1 script the-captions-are-px-too-low',
  } as const
  await post.run({ fixCap: 'one_post', lessons: async () => [lesson] })
  expect((await post.journal()).fixes?.[0]?.problems[0]?.fix).toContain('Keep captions up.')
})

test('a fix that a person pressed is found again on a Computer that has only what was online of the Post', async () => {
  const post = await testPost(STEPS)
  finding(post, 0)
  await post.write('check/report.json', JSON.stringify(report([VOICE_CHANGE])))
  for (const id of ['script', 'plates', 'video']) await post.write(`${id}/out.txt`, id)
  const done = { state: 'done', attempts: 1 } as const
  const steps = Object.fromEntries(ROUND.map(id => [id, done]))
  await post.keep({ steps, carriedOn: { steps: ROUND, spent: {} } })
  expect(await post.run({ startFix: 'pressed' })).toMatchObject({ ok: true })
  expect([post.ran, (await post.journal()).startedFix]).toEqual([[...ROUND, 'upload'], 'pressed'])
})

test('a fix that a person pressed is made where only the first steps of the Post were brought', async () => {
  const post = await testPost(STEPS)
  finding(post, 0)
  await post.write('script/out.txt', 'script')
  const steps = { script: { state: 'done', attempts: 1 } } as const
  await post.keep({ steps, carriedOn: { steps: ['script'], spent: {} } })
  expect(await post.run({ startFix: 'pressed' })).toMatchObject({ ok: true })
  expect([post.ran, (await post.journal()).startedFix]).toEqual([[...ROUND.slice(1), 'upload'], 'pressed'])
})
