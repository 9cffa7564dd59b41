import { type VersionWords, wordsAsAnswered } from '@vellora/records/checks/words/version-words.ts'
import { mendedSheet } from '@vellora/records/compositions/kinetic/beats-of-line.ts'
import { type Fields, fieldsOf } from '@vellora/records/core/parsed.ts'
import { askedPart } from '@vellora/records/making/redo/last-answer.ts'

/** How the words of a line arrive: in so many beats that its Reel is long enough for the Checks. */
const BEATS = [
  ...['slam', 'whip', 'slam', 'flip', 'whip', 'slam', 'whip'].map(move => ({ words: 'word', move })),
  { words: 'last', move: 'extrude', hold: 2 },
]

/** What a film says beside its title. */
const FILM = {
  features: [
    { heading: 'Order the night before', shows: 'A loaf is put on the list for the morning' },
    { heading: 'See what is left', shows: 'The shelf, with the number of each loaf' },
    { heading: 'Pick it up warm', shows: 'The time at which the loaf leaves the oven' },
  ],
  problem: 'By nine, the good bread is gone.',
  swapping: { line: 'Bread for your breakfast', words: ['lunch', 'supper', 'picnic'] },
  slogan: 'Baked for you, by name.',
  url: 'hollowbakery.example',
}

/**
 * What the AI answered when it wrote a Post's words, as the schema of its step asks for it. `says` is what the Post's
 * pictures say.
 */
export function demoAnswer(schema: unknown, words: VersionWords, says: readonly string[]): Fields {
  const { title, caption } = words
  const slides = says.map(text => ({ text }))
  const answers = {
    ...wordsAsAnswered(words),
    ...{ line: caption.replace('\n\n', '. '), beats: BEATS, palette: 'ember' },
    ...{ look: 'paper', quote: says[0] ?? title },
    ...{ hook: slides[0], points: slides.slice(1, -1), ending: slides.at(-1) },
    ...{ ...FILM, product: title },
  }
  return fieldsOf(askedPart(mendedSheet(answers), schema))
}
