/*
 * Checks that a report cut to its limits by redoWaitsOf still passes readRedoWaits unchanged, and
 * that its paid steps read as one phrase.
 */
import { expect, test } from 'vitest'
import { readRedoWaits, redoWaitsOf, redoWaitsPhrase } from './redo-waits.ts'

const step = (id: string, action?: string) => ({
  id,
  name: `${id} ${'😀'.repeat(300)}`,
  kind: 'tool',
  tool: 'elevenlabs',
  settings: { action },
})

test('a waits report always reads back, however long the Recipe and its names', () => {
  const waits = redoWaitsOf(
    ['early', ...'123456789'].map(id => step(id, id === '1' ? 'text_to_speech' : 'sing')),
    '1',
  )
  expect(readRedoWaits(waits)).toEqual({ ok: true, value: waits })
  // The limit of 200 counts whole characters, not UTF-16 units, so "1 " leaves room for 198 emoji.
  expect(waits.step).toBe(`1 ${'😀'.repeat(198)}`)
  // "early" lies before the start and "9" falls to the limit of eight, which leaves one priced
  // step and seven without a price.
  expect(waits.paid.map(({ amount }) => amount)).toEqual(['about 1,100 credits', ...new Array(7).fill(null)])
})

test('the paid steps are named as a sentence lists them', () => {
  const paid = ['Voice', 'Music', 'Sound'].map(name => ({ step: name, amount: null }))
  expect(redoWaitsPhrase({ step: 'Voice', paid })).toBe('the Voice, the Music and the Sound')
})
