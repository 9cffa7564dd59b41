import { expect, test, vi } from 'vitest'
import { createThumbnailKeeper } from './thumbnail-keeper.ts'

const asset = (id: string) => ({ id, pageId: 'page', type: 'image' }) as const
const DRAWN = 'data:image/webp;base64,YQ=='

function keeping(capacity?: number) {
  const clock = { now: 0 }
  const gate = Promise.withResolvers<void>()
  const draw = vi.fn(async (address: string) => {
    await gate.promise
    if (address.includes('broken')) throw new Error('No picture')
    return new Blob(['a'], { type: 'image/webp' })
  })
  const kept = async (_page: string, id: string) => (id === 'kept' ? 'data:kept' : null)
  const keeper = createThumbnailKeeper(
    { now: () => clock.now, kept, draw, keep: () => Promise.reject(new Error('full')) },
    capacity,
  )
  return { keeper, clock, draw, letDraw: gate.resolve }
}

test('tiles of one Asset share a drawing, a kept picture needs none, and the oldest picture goes first', async () => {
  const { keeper, draw, letDraw } = keeping(2)
  letDraw()
  const ask = (id: string) => keeper.ask(asset(id), 'png', true)
  expect(await Promise.all([ask('a'), ask('a')])).toEqual([DRAWN, DRAWN])
  expect(await ask('kept')).toBe('data:kept')
  expect(draw).toHaveBeenCalledTimes(1)
  await ask('b')
  expect([keeper.held(asset('a')), keeper.held(asset('b'))]).toEqual([undefined, DRAWN])
})

test('three are drawn at a time, and a tile that has gone by its turn is skipped without counting as failed', async () => {
  const { keeper, draw, letDraw } = keeping()
  const gone = new AbortController()
  const answers = ['a', 'b', 'c', 'gone', 'd'].map(id =>
    keeper.ask(asset(id), 'png', true, id === 'gone' ? gone.signal : undefined),
  )
  await vi.waitFor(() => expect(draw).toHaveBeenCalledTimes(3))
  gone.abort()
  letDraw()
  expect(await Promise.all(answers)).toEqual([DRAWN, DRAWN, DRAWN, null, DRAWN])
  expect(keeper.failedLately(asset('gone'))).toBe(false)
})

test.each([
  ['broken', true],
  ['undrawn', false],
])('the Asset "%s" counts as failed for a minute', async (id, mayDraw) => {
  const { keeper, clock, letDraw } = keeping()
  letDraw()
  expect(await keeper.ask(asset(id), 'png', mayDraw)).toBeNull()
  expect(keeper.failedLately(asset(id))).toBe(true)
  clock.now += 60_000
  expect(keeper.failedLately(asset(id))).toBe(false)
})
