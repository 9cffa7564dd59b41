/*
 * Pins down how the picture cache shares reads, drops old pictures and treats late answers.
 */
import { expect, test, vi } from 'vitest'
import { createPictureCache, type ReadPicture } from './picture-cache.ts'

const answer = (value: string) => async () => ({ ok: true, value }) as const

test('two who ask at once share one read, and a failed read is tried again', async () => {
  const cache = createPictureCache()
  // Only the first call fails, so both early askers get `null` from it. The third ask reads again
  // and the fourth is cached: two reads for four asks.
  const read = vi.fn<ReadPicture>(answer('logo')).mockRejectedValueOnce(new Error('gone'))
  expect(await Promise.all([cache.ask('a', read), cache.ask('a', read)])).toEqual([null, null])
  expect([await cache.ask('a', read), await cache.ask('a', read)]).toEqual(['logo', 'logo'])
  expect(read).toHaveBeenCalledTimes(2)
})

test('a full cache drops the picture used longest ago', async () => {
  const cache = createPictureCache(2)
  // Asking for `a` again makes `b` the oldest, so `c` pushes `b` out.
  for (const key of ['a', 'b', 'a', 'c']) await cache.ask(key, answer(key))
  expect(['a', 'b', 'c'].map(cache.cached)).toEqual(['a', undefined, 'c'])
})

test('a picture that arrives after the cache was emptied is not kept', async () => {
  const cache = createPictureCache()
  const late = cache.ask('a', answer('private'))
  // Runs while the read is still pending.
  cache.forget()
  expect([await late, cache.cached('a')]).toEqual([null, undefined])
})
