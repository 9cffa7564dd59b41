/*
 * Checks how English texts are found in source code, on small snippets that are parsed but never
 * run. `readSource` collects what a snippet holds, and the functions under test then follow names
 * from there, partly into `TABLES`, which plays the imported file.
 */
import { expect, test } from 'vitest'
import { englishTexts, readSource, saidIn, textsSent, textsWorded } from './english-texts.ts'

/**
 * `labelOf` gives only 'Returned', since 'Said there' is translated on the spot. `sayIt`
 * translates its second argument, so a caller's text at that place counts.
 */
const TABLES = readSource(
  'tables.ts',
  `const LATER = 'Later on'
  export const WORDS = { a: 'Alpha', b: { short: 'Beta', long: LATER } }
  export function labelOf(kind: string) { return kind === 'x' ? t('Said there') : 'Returned' }
  export function sayIt(count: number, words: string) { return t(words, { count }) }`,
)

// Code, then the texts in the order they are found. `WORDS[kind]` gives 'Alpha' and 'Beta' at
// once, but 'Later on' last, because the constant `LATER` is followed only afterwards. The rows
// with an empty list hold texts that must not be taken.
test.each([
  ["t('Plain', { place: 'no text' })", ['Plain']],
  ["tn(count, 'One thing', '{count} things')", ['{count} things']],
  ["t(isBusy ? 'Saving…' : (label ?? `Save`))", ['Saving…', 'Save']],
  ["const ROWS = [{ id: 'x', name: 'First' }]; ROWS.map(({ id, name }) => t(name))", ['First']],
  ["const ROWS = ['First', 'Second']; ROWS.map(row => t(row))", ['First', 'Second']],
  ['t(WORDS[kind])', ['Alpha', 'Beta', 'Later on']],
  ["const TEXTS = new Map([['id', 'Mapped']]); const text = TEXTS.get(id); t(text)", ['Mapped']],
  ['t(labelOf(kind))', ['Returned']],
  // biome-ignore lint/suspicious/noTemplateCurlyInString: it is source code.
  ['t(`Hello ${name}`)', ['Hello {…}']],
  ["refuse('Not now'); function refuse(why) { return fail(t(why)) }", ['Not now']],
  ["sayIt(1, 'From afar')", ['From afar']],
  ["throw new LibraryCacheError('That is gone.')", ['That is gone.']],
  ["ask({ path: '/pages', what: 'read your Pages' })", ['read your Pages']],
  [
    "send({ refusals: { 404: 'It is gone.', '409 used': () => 'It is used.' } })",
    ['It is gone.', 'It is used.'],
  ],
  ["function final(why) { return new LibraryCacheError(why) } throw final('Too late.')", ['Too late.']],
  ["reading('read Stats'); function reading(what) { return { ok: false, message: what } }", ['read Stats']],
  ["passOn({ read: ['read the Post', pageIdOf], kinds: ['no text', 'at all'] })", ['read the Post']],
  ["const unit = 'no text'; t(row.unit)", []],
  ["const MOVES = { failed: ['no text'] }; t(texts.failed)", []],
  ['log(\'Started\'); <p className="t">{id}</p>', []],
])('%s says %j', (code, texts) => {
  const { translated, refused } = englishTexts(readSource('screen.tsx', code), [TABLES])
  // Translated texts come first, so a row that mixed both kinds would have to list its refusals
  // last.
  expect([...translated, ...refused]).toEqual(texts)
})

// Both sides of `??` are followed; `given` leads nowhere and `NONE` to its text. `id` is not among
// the fields asked for.
test('a text that is sent in a field is found, also behind a constant', () => {
  const source = readSource(
    'news.ts',
    "const NONE = 'No news'; tell({ id: 'Not this', detail: given ?? NONE })",
  )
  expect([...textsSent(source, [], ['detail'])]).toEqual(['No news'])
})

// Only the first argument of `worded` counts, so 'shot 1' is left out, as is everything given to
// `wordedApart`.
test('what a Check says without `t` is found', () => {
  const source = readSource(
    'check.ts',
    `worded(() => t('Known'))
    worded(() => \`It is \${length} long.\`, () => 'shot 1')
    wordedApart(() => \`\${who} is not named.\`, () => t('Known'))`,
  )
  expect([...textsWorded(source, [])]).toEqual(['It is {…} long.'])
})

// `readSource` gathers these by itself, from calls such as `unreadable` and from names that end in
// `problems`, like the function `pairProblems`.
test('what a reader finds wrong is found, wherever it says so', () => {
  const source = readSource(
    'clip.ts',
    `if (!isRecord(value)) return unreadable('It is empty.')
    problems.push(t('Known'))
    return checkedValue(clip, [!end && \`\${clip} has no end.\`, ...pairProblems(clip)])
    function pairProblems(clip) { return clip.pairs.flatMap(pair => (pair ? [] : ['A pair is apart.'])) }`,
  )
  expect(source.problems).toEqual(['It is empty.', '{…} has no end.', 'A pair is apart.'])
})

// 'Alpha is busy.' fits the form '{…} is busy.' with 'Alpha', which `TABLES` holds; 'Nobody'
// stands nowhere. The name within a place does not matter, so `{who}` matches `{name}`.
test.each([
  ['Later on', true],
  ['Hello {who}', true],
  ['Alpha is busy.', true],
  ['Nobody is busy.', false],
  ['Later today', false],
])('whether the sources still say "%s": %s', (text, expected) => {
  // biome-ignore lint/suspicious/noTemplateCurlyInString: it is source code.
  const greeting = readSource('greeting.ts', "t('Hello {name}'); say(`${what} is busy.`)")
  expect(saidIn([TABLES, greeting])(text)).toBe(expected)
})
