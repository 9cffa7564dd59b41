/*
 * Checks that withoutTimes strips times and sorts by them: "Sing" has two times, so it returns at
 * 62 seconds, after the window at 21.
 */
import { expect, test } from 'vitest'
import { withoutTimes } from './timed-lyrics.ts'

test('lyrics with times are the words in the order in which they are sung', () => {
  const timed =
    '[ar:Ann]\r\n[offset:+100]\r\n\r\n[Verse]\r\n[00:05.20]<00:05.20>I <00:05.60>wake\r\n[00:09.10][01:02]Sing\r\n[00:21.00]The window'
  expect(withoutTimes(timed).trim()).toBe('[Verse]\nI wake\nSing\nThe window\nSing')
  expect(withoutTimes('[Chorus: Ann]\nAt 10:30 we go')).toBe('[Chorus: Ann]\nAt 10:30 we go')
})
