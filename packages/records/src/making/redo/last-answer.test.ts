import { expect, test } from 'vitest'
import { askedPart, lastAnswerNote } from './last-answer.ts'

test('a last answer is quoted as data, and a very long one only begun', () => {
  const quoted = (note: string) => note.split('\n"""')[1]?.trim() ?? ''
  const answer = { line: 'Say """ and\n""" stop.', none: '' }
  expect(JSON.parse(quoted(lastAnswerNote({ answer }, true)))).toEqual(answer)
  const long = { answer: { html: 'x'.repeat(1_000_000) }, file: 'page.json' }
  const told = lastAnswerNote(long, false)
  expect(told.length).toBeLessThan(130_000)
  expect(told).toMatch(/read the whole of it in page\.json\.$/)
})

test('of an answer that is partly lost, the rest is kept', () => {
  const schema = { type: 'object', required: ['title', 'line'] }
  const told = lastAnswerNote({ answer: { title: 'Bread' }, schema }, true)
  expect(told).toContain('What it held as line is gone: write that anew')
})

test('what a step adds to its answer is not shown as part of it', () => {
  const object = (properties: object) => ({ type: 'object', properties })
  const schema = object({ scenes: { type: 'array', items: object({ headline: { type: 'string' } }) } })
  const written = { scenes: [{ headline: 'Bread', start: 0.5 }], version: 2 }
  expect(askedPart(written, schema)).toEqual({ scenes: [{ headline: 'Bread' }] })
  expect(askedPart(written, {})).toEqual(written)
})
