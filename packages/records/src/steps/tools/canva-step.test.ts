import { expect, test } from 'vitest'
import { parseCanvaPicturesStep } from './canva-step.ts'

const standIn = { action: 'quote_picture' }

test('a free way is read only when the step itself is right', () => {
  const problemsOf = (settings: object) => {
    const read = parseCanvaPicturesStep({ settings, reads: ['quote/quote.json'] })
    return read.ok ? [] : read.problems
  }
  expect(problemsOf({ action: 'pictures', template: 'Quotes', standIn, size: 1 })).toEqual([
    'has the setting "size", which a Canva step does not have (only action, template, standIn).',
  ])
  expect(problemsOf({ action: 'pictures', template: 'Quotes', standIn })).toContain(
    'has a free way (standIn) that needs the quote among its inputs, as the path of the file the AI step wrote.',
  )
  expect(problemsOf({ standIn: { action: 'upload' } })).toEqual([
    'needs settings.action "pictures" to make pictures with Canva (it has missing).',
    "needs the template: the name or id of one of the Maker's Canva templates, up to 120 characters.",
    'has a standIn action "upload"; the free way is one of quote_picture, swipe_pictures.',
  ])
})
