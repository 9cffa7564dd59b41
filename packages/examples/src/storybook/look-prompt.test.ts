/*
 * Checks lookPrompt by the exact text that it puts in place of the names in braces. The tests
 * share one look and one set of facts without words or shots, and spread over these what a case
 * needs. The prompts hold little but the names under test, so a change in spacing or order shows.
 */
import { expect, test } from 'vitest'
import { lookPrompt } from './look-prompt.ts'

const look = {
  picture: new Map([['C1', 'One.']]),
  script: new Map([
    ['D1', 'Two.'],
    ['D2', 'Three.'],
  ]),
}
const facts = {
  sheets: ['a.jpg', 'b.jpg'],
  words: [],
  post: { quote: 'Q', author: 'A', title: 'T', caption: 'C', hashtags: ['x', 'y'] },
  shots: [],
  history: 'Before.',
}
const heard = (...words: readonly (readonly [string, number])[]) =>
  words.map(([word, start]) => ({ word, start, end: start }))

test('everything that is told has its place', () => {
  expect(
    lookPrompt('{sheets} {quote} {author} {title} {caption} {hashtags} {report} {picture} {script}', look, {
      ...facts,
      post: { ...facts.post, captions: { facebook: { caption: 'F.', hashtags: ['z'] } } },
    }),
  ).toBe(
    'a.jpg\nb.jpg Q A T C #x #y\n- Captions for each platform, in place of the one above:\nFacebook: F. #z {} C1: One. D1: Two.\nD2: Three.',
  )
})

// 100.25 is told as 100.2, since Python rounds an exact half to the even digit where toFixed would
// give 100.3. A closing quote may follow the mark that ends a sentence, and words after the last
// end still get a line.
test('the narration is told by its sentences and when they start', () => {
  const words = heard(['Life', 0], ['goes?”', 1], ['on', 12], ['(well).', 13], ['And', 100.25], ['on', 101])
  expect(lookPrompt('{lines}', look, { ...facts, words })).toBe(
    '  0.0s  Life goes?”\n 12.0s  on (well).\n100.2s  And on',
  )
})

test('shots are told without what the look does not judge, and not without end', () => {
  const shots = [{ why: 'w', n: 1, plate: 'p' }]
  expect(lookPrompt('{shots}', look, facts)).toContain('no visual script')
  expect(lookPrompt('{shots}', look, { ...facts, shots })).toBe(
    '[{"n":1,"text":null,"start":null,"end":null,"place":null,"figures":null,"life":null,"camera":null,"why":"w"}]',
  )
  // 200 shots of 107 characters each, with commas and brackets, make 21,601 before the cut.
  expect(lookPrompt('{shots}', look, { ...facts, shots: Array(200).fill(shots[0]) })).toHaveLength(12_000)
})

test('who painted the plates is told before what came of earlier rounds', () => {
  expect(
    lookPrompt('{history}', look, { ...facts, grokReport: 'Fine.', libraryPlates: 'Stand-ins.' }),
  ).toMatch(/^\nGrok painted .*:\nFine\.\n\nStand-ins\. Pass every check .* as usual\.\nBefore\.$/)
  // An empty report counts as none, so no heading is left without text under it.
  expect(lookPrompt('{history}', look, { ...facts, grokReport: '' })).toBe('Before.')
})
