import { expect, test } from 'vitest'
import { POST_FONT_CATEGORIES } from '../../text-style/post-fonts.ts'
import { TEXT_LOOKS, TEXT_SIZES } from '../../text-style/text-look.ts'
import { READING_FIELDS } from './reading-fields.ts'

test.each([
  ['size', TEXT_SIZES],
  ['look', TEXT_LOOKS],
  ['font', POST_FONT_CATEGORIES],
] as const)('the AI is offered every %s that there is', (field, known) => {
  const [, words = ''] = READING_FIELDS[field].replace(/ \([^)]*\)/g, '').split(': ')
  expect(words.split(', ')).toEqual(known.map(({ id }) => id))
})
