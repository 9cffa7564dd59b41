import { expect, test } from 'vitest'
import { cleanRedoNote, isStartFromScratchNote, START_FROM_SCRATCH_NOTE } from './redo-note.ts'

test.each<[string, unknown, object]>([
  ['its line ends and blanks', '\r\n  Make it\r\nbrighter \r', { ok: true, value: 'Make it\nbrighter' }],
  ['characters of two halves', '😀'.repeat(1000), { ok: true }],
  ['one character too many', '😀'.repeat(1000).concat('a'), { ok: false, rule: 'too_long' }],
  ['blanks only', ' \r\n ', { ok: false, rule: 'empty' }],
  ['no text', 7, { ok: false, rule: 'not_text' }],
])('a note with %s is checked', (_, typed, checked) => {
  expect(cleanRedoNote(typed)).toMatchObject(checked)
})

test('only the very note starts from scratch', () => {
  expect(isStartFromScratchNote(START_FROM_SCRATCH_NOTE)).toBe(true)
  expect(isStartFromScratchNote(` ${START_FROM_SCRATCH_NOTE}`)).toBe(false)
})
