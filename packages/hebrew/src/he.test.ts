import type { WordEntry } from '@vellora/records/core/words.ts'
import { expect, test } from 'vitest'
import { HEBREW } from './he.ts'

test('a Hebrew text has no place that its English text lacks', () => {
  const strange = Object.entries(HEBREW).flatMap(([english, entry]) =>
    textsOf(entry)
      .flatMap(placesIn)
      .filter(place => !placesIn(english).includes(place))
      .map(place => `${place} in ${english}`),
  )
  expect(strange).toEqual([])
})

function textsOf(entry: WordEntry): readonly string[] {
  if (typeof entry === 'string') return [entry]
  if ('by' in entry) return [`{${entry.by}}`, ...Object.values(entry.when), entry.other]
  return [entry.one, entry.two ?? entry.other, entry.other]
}

function placesIn(text: string): readonly string[] {
  return text.match(/\{\w+\}/g) ?? []
}
