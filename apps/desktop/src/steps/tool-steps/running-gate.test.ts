/*
 * Walks a gate with a single slot through queueing, stopping and releasing.
 */
import { expect, test } from 'vitest'
import { runningGate } from './running-gate.ts'

test('slots go in arrival order, a stopped step leaves the line, and a slot is given back once', async () => {
  const gate = runningGate(1)
  const { signal } = new AbortController()
  const stop = new AbortController()
  const release = await gate.acquire(signal)
  const [stopped, second, third] = [gate.acquire(stop.signal), gate.acquire(signal), gate.acquire(signal)]
  stop.abort()
  await expect(stopped).rejects.toThrow('Making was stopped before HeyGen had room for the video.')
  release()
  // Must do nothing. If it counted, the third caller would enter too, and the count would end at
  // -1 instead of 0.
  release()
  expect(gate.running()).toBe(1)
  for (const turn of [second, third]) (await turn)()
  expect(gate.running()).toBe(0)
})
