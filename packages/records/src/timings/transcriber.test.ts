/*
 * Checks that `transcribeArguments` adds the language flag and its value at the end, or leaves
 * both out.
 */
import { expect, test } from 'vitest'
import { transcribeArguments } from './transcriber.ts'

test('the transcriber is told a language only when there is one', () => {
  expect(transcribeArguments({ model: 'small' }, 'a.wav', 'work')).not.toContain('--language')
  expect(transcribeArguments({ model: 'small', language: 'he' }, 'a.wav', 'work').slice(-2)).toEqual([
    '--language',
    'he',
  ])
})
