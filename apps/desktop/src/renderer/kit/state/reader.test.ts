import type { WindowCallAnswer } from '@vellora/records/window/window-call.ts'
import { expect, test } from 'vitest'
import { createReader, forgetReads, readAhead } from './reader.ts'

type Given = (answer: WindowCallAnswer<string>) => Promise<void>

const value = (text: string) => ({ ok: true, value: text }) as const
const refused = { ok: false, message: 'The Page is away.', retryable: true } as const

/** A reader whose asks wait until the test answers them, in whatever order. */
function readerOf(key: string, remember?: string, onlyUntilRead = false) {
  const asked: Given[] = []
  const phases: string[] = []
  const ask = () =>
    new Promise<WindowCallAnswer<string>>(resolve => {
      asked.push(async answer => {
        resolve(answer)
        await new Promise(setImmediate)
      })
    })
  const reader = createReader({ ask, key, remember, onlyUntilRead })
  reader.onChange(() => phases.push(reader.state().phase))
  const answer = (place: number, with_: WindowCallAnswer<string>) => asked[place]?.(with_)
  return { reader, phases, answer, asks: () => asked.length }
}

test('only the latest of overlapping reads is shown and remembered', async () => {
  const { reader, answer } = readerOf('page', 'overlapping')
  reader.refresh()
  reader.refresh()
  await answer(1, value('new'))
  await answer(0, value('old'))
  for (const shown of [reader, readerOf('page', 'overlapping').reader]) {
    expect(shown.state()).toMatchObject({ phase: 'ready', value: 'new' })
  }
})

test('news that comes while a read is under way asks for one more, and an action of one at once', async () => {
  const { reader, answer, asks } = readerOf('page')
  reader.refresh()
  await answer(0, value('first'))
  const shown = reader.state()
  if (shown.phase !== 'ready') return expect.unreachable()
  for (let news = 0; news < 5; news++) shown.catchUp()
  expect(asks()).toBe(2)
  await answer(1, value('second'))
  expect(reader.state()).toMatchObject({ value: 'second' })
  expect(asks()).toBe(3)

  shown.reload()
  expect(asks()).toBe(4)
  await answer(2, value('from before the action'))
  expect(reader.state()).toMatchObject({ value: 'second' })
  shown.catchUp()
  reader.stop()
  await answer(3, value('late'))
  expect(asks()).toBe(4)
})

test('a value stays through a failed refresh, and a reload by hand never hides it', async () => {
  const { reader, phases, answer } = readerOf('page')
  reader.refresh()
  await answer(0, value('first'))
  const shown = reader.state()
  if (shown.phase === 'ready') shown.reload()
  await answer(1, refused)
  expect(reader.state()).toEqual({ ...shown, mayBeOld: true })
  if (shown.phase === 'ready') shown.reload()
  await answer(2, value('second'))
  expect(reader.state()).toMatchObject({ phase: 'ready', value: 'second' })
  expect(reader.state()).not.toHaveProperty('mayBeOld')
  expect(phases).not.toContain('loading')
})

test('a long answer begins with its first part, which is no value to keep when the whole fails', async () => {
  for (const [whole, shown] of [
    [value('whole'), { phase: 'ready', value: 'whole' }],
    [refused, { phase: 'failed' }],
  ] as const) {
    const { promise, resolve } = Promise.withResolvers<WindowCallAnswer<string>>()
    const firstPart = { ask: async () => value('part'), isWhole: () => false }
    const reader = createReader({ ask: () => promise, key: 'page', remember: 'long', firstPart })
    reader.refresh()
    await new Promise(setImmediate)
    expect(reader.state()).toMatchObject({ phase: 'ready', value: 'part' })
    resolve(whole)
    await expect.poll(reader.state).toMatchObject(shown)
    forgetReads()
  }
})

test('what was read ahead shows at once, and never takes the place of a later answer', async () => {
  const question = { ask: async () => value('part'), key: 'page', remember: 'ahead' }
  await readAhead(question)
  const firstPart = { ask: question.ask, isWhole: (shown: string) => shown !== 'part' }
  const reader = createReader({ ...question, ask: async () => value('whole'), firstPart })
  expect(reader.state()).toMatchObject({ phase: 'ready', value: 'part' })
  reader.refresh()
  await expect.poll(reader.state).toMatchObject({ value: 'whole' })
  await readAhead(question)
  expect(createReader(question).state()).toMatchObject({ value: 'whole' })
})

test('trying again after a failure shows loading first', async () => {
  const { reader, phases, answer, asks } = readerOf('page')
  reader.refresh()
  await answer(0, refused)
  const shown = reader.state()
  expect(shown).toMatchObject({ phase: 'failed', message: 'The Page is away.', retryable: true })
  if (shown.phase === 'failed') shown.reload()
  expect(phases).toEqual(['failed', 'loading'])
  expect(asks()).toBe(2)
})

test('a call that throws is a failure in words', async () => {
  const reader = createReader({ ask: () => Promise.reject('gone'), key: 'page', remember: undefined })
  reader.refresh()
  await new Promise(setImmediate)
  expect(reader.state()).toMatchObject({
    phase: 'failed',
    message: 'Vellora could not ask for it: gone',
    retryable: true,
  })
})

test('a remembered read shows at once, even one whose screen had gone, until reads are forgotten', async () => {
  const left = readerOf('page', 'stats')
  left.reader.refresh()
  left.reader.stop()
  await left.answer(0, value('kept'))
  expect(left.reader.state().phase).toBe('loading')
  expect(readerOf('page', 'stats').reader.state()).toMatchObject({ phase: 'ready', value: 'kept' })
  expect(readerOf('other page', 'stats').reader.state().phase).toBe('loading')

  for (const [onlyUntilRead, phase] of [
    [false, 'ready'],
    [true, 'failed'],
  ] as const) {
    const unread = readerOf('page', 'stats', onlyUntilRead)
    unread.reader.refresh()
    await unread.answer(0, refused)
    expect(unread.reader.state().phase).toBe(phase)
  }

  const late = readerOf('page', 'stats')
  late.reader.refresh()
  forgetReads()
  await late.answer(0, value("the last person's"))
  expect(readerOf('page', 'stats').reader.state().phase).toBe('loading')
})
