import { expect, test } from 'vitest'
import { type ChangeSettled, type ChangeSteps, createChangeKeeper } from './change-keeper.ts'

const ID = 'card'
const ANSWERED = { ok: false, problem: 'This card has already been answered.' }

type Script = {
  /** What fails, once: "do 1", "back 0". */
  readonly fails?: string
  /** The step during which Cancel is pressed. */
  readonly cancelAt?: number
  readonly steps?: Partial<ChangeSteps>
}

function askCard({ fails, cancelAt, steps }: Script = {}) {
  const calls: string[] = []
  const settled: ChangeSettled[] = []
  const message = new AbortController()
  const keeper = createChangeKeeper({ onSettled: end => settled.push(end) })
  const work = (way: string) => async (index: number) => {
    const call = `${way} ${index}`
    const isFirst = !calls.includes(call)
    calls.push(call)
    if (way === 'do' && index === cancelAt) keeper.cancel(ID)
    if (call === fails && isFirst) throw new Error('No.')
    return call
  }
  const ended = keeper.ask(
    ID,
    { total: 3, step: work('do'), putBack: () => work('back'), nameOf: index => `file ${index}`, ...steps },
    message.signal,
  )
  return { keeper, calls, settled, message, ended, live: () => keeper.state()[0] }
}

const STOPPABLE = { putBack: undefined, stop: () => Promise.reject(new Error('Too late.')) }

test.each<[string, Script, object, string]>([
  ['runs every step', {}, { outcome: 'done', done: 3 }, 'do 0,do 1,do 2'],
  [
    'stops at a failure',
    { fails: 'do 1' },
    { outcome: 'failed', done: 1, problem: 'No.', stoppedAt: 'file 1' },
    'do 0,do 1',
  ],
  ['is put back by Cancel', { cancelAt: 1 }, { outcome: 'cancelled', done: 0 }, 'do 0,do 1,back 1,back 0'],
  [
    'is cancelled although its step failed',
    { cancelAt: 1, fails: 'do 1' },
    { outcome: 'cancelled', done: 0 },
    'do 0,do 1,back 0',
  ],
  [
    'keeps what Cancel could not put back',
    { cancelAt: 1, fails: 'back 0' },
    { outcome: 'failed', done: 1, problem: 'No.', stoppedAt: 'file 0' },
    'do 0,do 1,back 1,back 0',
  ],
  [
    'is done when Cancel comes too late',
    { cancelAt: 2, steps: STOPPABLE },
    { outcome: 'done', done: 3 },
    'do 0,do 1,do 2',
  ],
  [
    'says so when it cannot be put back',
    { cancelAt: 0, steps: STOPPABLE },
    { outcome: 'failed', done: 1, problem: 'it cannot be undone' },
    'do 0',
  ],
])('a pressed card %s', async (_name, script, end, made) => {
  const { keeper, calls, settled, message, ended } = askCard(script)
  expect(keeper.press(ID)).toEqual({ ok: true })
  expect(keeper.press(ID)).toEqual(ANSWERED)
  // From the press on, the message's end does not stop it.
  message.abort()
  expect(await ended).toEqual(end)
  expect(calls.join()).toBe(made)
  expect(settled).toHaveLength(1)
})

test.each(['left', 'stopped'])(
  'a card that is %s does nothing, and cannot be pressed afterwards',
  async outcome => {
    const { keeper, calls, settled, message, ended, live } = askCard()
    expect(keeper.asking()).toBe(true)
    if (outcome === 'left') keeper.leave(ID)
    else message.abort()
    expect(keeper.press(ID)).toEqual(ANSWERED)
    expect(await ended).toEqual({ outcome, done: 0 })
    expect([live()?.phase, keeper.asking(), calls, settled]).toEqual(['left', false, [], []])
  },
)

test('an Undo that fails half way carries on from there, and only once', async () => {
  const { keeper, calls, settled, ended, live } = askCard({ fails: 'back 1' })
  keeper.onChange(() => {
    throw new Error('A listener is broken.')
  })
  keeper.press(ID)
  await ended
  keeper.undo(ID)
  expect(keeper.undo(ID)).toEqual({ ok: false, problem: 'There is nothing to undo.' })
  await expect.poll(live).toMatchObject({ phase: 'undo_failed', done: 2, total: 3, stoppedAt: 'file 1' })

  // A sign-in restores the record's cards again.
  keeper.restore({ id: ID, phase: 'done', done: 3, total: 3 })
  keeper.undo(ID)
  await expect.poll(live).toEqual({ id: ID, phase: 'undone', done: 2, total: 2 })
  expect(calls.slice(3).join()).toBe('back 2,back 1,back 1,back 0')
  expect(keeper.undo(ID).ok).toBe(false)
  expect(settled.map(({ undoSteps }) => undoSteps?.join())).toEqual(['do 0,do 1,do 2', 'do 0,do 1', ''])
})
