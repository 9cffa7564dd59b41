import { expect, test } from 'vitest'
import { addressesIn, designIdIn, templateIdIn, textElementsByPage } from './canva-answers.ts'

test('the template of the wanted name goes before the first one', () => {
  const answer = {
    id: 'search',
    items: [
      { id: 'BTMa', title: 'Quotes' },
      { brandTemplateId: 'BTMb', name: ' QUOTE ' },
    ],
  }
  expect([templateIdIn(answer, 'quote'), templateIdIn(answer, 'other'), templateIdIn({}, 'quote')]).toEqual([
    'BTMb',
    'BTMa',
    undefined,
  ])
})

test.each([
  [6, 'D0123456789'],
  [7, undefined],
])('a design %i levels down is %s', (levels, found) => {
  const answer = Array.from({ length: levels }).reduce<unknown>(inner => [inner], { id: 'D0123456789' })
  expect(designIdIn(answer)).toBe(found)
})

test('what an answer repeats counts once', () => {
  const elements = [
    { locator_id: 'a', text: '' },
    { locatorId: 'a', text: 'again' },
    { locator_id: 'picture' },
  ]
  expect(textElementsByPage({ pages: [], elements })).toEqual([[{ locator: 'a', text: '' }]])
  const answer = { url: 'https://a', job: { urls: ['https://a', 'file:///b', 'HTTP://c'] } }
  expect(addressesIn(answer)).toEqual(['https://a', 'HTTP://c'])
})
