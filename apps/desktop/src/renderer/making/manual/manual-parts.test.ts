import { expect, test } from 'vitest'
import { noteLead, readNote } from './manual-parts.ts'

const part = (id: string, ...keys: readonly string[]) => ({ id, label: id, kind: 'text' as const, keys })

test('a note stays with its part when the answer to it has one field more', () => {
  const note = `${noteLead(part('story', 'quote'))}Name who said it: he is known.`
  const now = [part('title', 'title'), part('story', 'quote', 'author')]
  expect(readNote(note, now)).toEqual({ part: now[1], text: 'Name who said it: he is known.' })
  expect(readNote('About bread: more', now)).toEqual({ text: 'About bread: more' })
})
