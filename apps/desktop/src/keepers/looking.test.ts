import { expect, test } from 'vitest'
import { createLooking } from './looking.ts'

/** Looks that end when the test says so. */
function lookingByHand() {
  const ends: (() => void)[] = []
  const failures: unknown[] = []
  let time = 0
  let looks = 0
  const looking = createLooking({
    look: () => {
      looks++
      return new Promise((resolve, reject) => ends.push(resolve, () => reject(new Error('no'))))
    },
    failed: error => failures.push(error),
    now: () => time,
  })
  const settle = () => new Promise(resolve => setImmediate(resolve))
  return {
    ...looking,
    failures,
    looks: () => looks,
    settle,
    pass: (ms: number) => (time += ms),
    async end(how: 'well' | 'badly' = 'well') {
      await settle()
      ends.splice(-2)[how === 'well' ? 0 : 1]?.()
      await settle()
    },
  }
}

test('the first look is made once for everybody, and counts as recent for 15 seconds', async () => {
  const looking = lookingByHand()
  const starts = [looking.start(), looking.start(), looking.refresh()]
  await looking.end()
  await Promise.all(starts)
  looking.pass(10_000)
  await looking.refresh()
  expect(looking.looks()).toBe(1)
  looking.pass(6_000)
  void looking.refresh()
  await looking.end()
  expect(looking.looks()).toBe(2)
})

test('a clock that is set back puts no look off', async () => {
  const looking = lookingByHand()
  void looking.refresh()
  await looking.end()
  looking.pass(-3_600_000)
  void looking.refresh()
  await looking.end()
  expect(looking.looks()).toBe(2)
})

test('a look that failed is told, and is never recent', async () => {
  const looking = lookingByHand()
  void looking.refresh()
  await looking.end('badly')
  void looking.refresh()
  await looking.end()
  expect([looking.looks(), looking.failures.length]).toEqual([2, 1])
})

test('a rescan looks at once; asked for during a look, it makes one more for all who asked', async () => {
  const looking = lookingByHand()
  void looking.rescan()
  await looking.settle()
  const rescans = [looking.rescan(), looking.rescan(), looking.rescan()]
  await looking.end()
  await looking.end()
  await Promise.all(rescans)
  expect(looking.looks()).toBe(2)
})
