import { expect, test } from 'vitest'
import { readSource, textsSaid } from './english-texts.ts'

const TABLES = readSource(
  'tables.ts',
  `const LATER = 'Later on'
  export const WORDS = { a: 'Alpha', b: { short: 'Beta', long: LATER } }
  export function labelOf(kind: string) { return kind === 'x' ? t('Said there') : 'Returned' }`,
)

test.each([
  ["t('Plain', { place: 'no text' })", ['Plain']],
  ["tn(count, 'One thing', '{count} things')", ['{count} things']],
  ["t(isBusy ? 'Saving…' : (label ?? `Save`))", ['Saving…', 'Save']],
  ["const ROWS = [{ id: 'x', name: 'First' }]; ROWS.map(({ id, name }) => t(name))", ['First']],
  ["const ROWS = ['First', 'Second']; ROWS.map(row => t(row))", ['First', 'Second']],
  ['t(WORDS[kind])', ['Alpha', 'Beta', 'Later on']],
  ['t(labelOf(kind))', ['Returned']],
  // biome-ignore lint/suspicious/noTemplateCurlyInString: it is source code.
  ['t(`Hello ${name}`)', ['Hello {…}']],
  ["throw new LibraryCacheError('That is gone.')", ['That is gone.']],
  ["ask({ path: '/pages', what: 'read your Pages' })", ['read your Pages']],
  ['log(\'Started\'); <p className="t">{id}</p>', []],
])('%s says %j', (code, texts) => {
  expect([...textsSaid(readSource('screen.tsx', code), [TABLES])]).toEqual(texts)
})
