import { expect, test } from 'vitest'
import { failureReason } from './failure-reason.ts'

test.each([
  ['The  Page is being\nmoved. ', 'The Page is being moved.'],
  ['Only 12 Posts fit here!', 'Only 12 Posts fit here!'],
  ['Failed.', undefined],
  ['The Page is being moved', undefined],
  ['The field page_id is missing.', undefined],
  ['Query 4711 failed.', undefined],
  ['See https://example.org for more.', undefined],
  ['Could not read {"a"}.', undefined],
  [`A ${'long '.repeat(40)}story.`, undefined],
  [17, undefined],
])('the reason %j is shown as %j', (reason, shown) => {
  expect(failureReason({ reason })).toBe(shown)
})
