import { expect, test } from 'vitest'
import { trialMadeKindOf } from './trial-made-files.ts'

test.each([
  ['Voice/LINE.MP3', 'voice'],
  ['page.htm', 'page'],
  ['line.mp3.txt', 'file'],
])('%s is a made file of kind %s', (path, kind) => {
  expect(trialMadeKindOf(path)).toBe(kind)
})
