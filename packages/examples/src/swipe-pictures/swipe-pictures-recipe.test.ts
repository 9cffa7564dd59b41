/*
 * Checks that a swipe carousel gives one and the same number of pictures wherever it is named: in
 * the description, the prompt, the answer schema and the drawing settings. A step made for one
 * count and changed by withPictureCount has to equal what the recipe gives for the other count.
 * The last test holds sample answers to the schema itself.
 */
import { checkAgainstSchema } from '@vellora/records/recipes/answer-schema.ts'
import { expect, test } from 'vitest'
import { AGENT_CAPTIONS_EXAMPLE } from '../asked-captions.ts'
import { swipePicturesRecipe } from './swipe-pictures-recipe.ts'
import { swipePicturesSchema, withPictureCount } from './swipe-pictures-words.ts'

// A count is rounded and then kept within 3 to 20, so 2.6 becomes 3, 2 rises to 3 and 25 falls to
// 20. Without a count there are 6.
test.each([
  [undefined, 6],
  [2, 3],
  [2.6, 3],
  [20, 20],
  [25, 20],
])('asked for %s pictures, every step makes %i', (pictures, count) => {
  const [carousel, drawing] = swipePicturesRecipe({ pictures }).steps
  expect(carousel?.does).toContain(`carousel of ${count} pictures`)
  expect(carousel?.prompt).toContain(`swipe through ${count} pictures`)
  expect(carousel?.settings.schema).toEqual(swipePicturesSchema(count))
  expect(drawing?.settings.pictures).toBe(count)
})

test('a carousel of three is told of one point', () => {
  const prompt = swipePicturesRecipe({ pictures: 3 }).steps[0]?.prompt ?? ''
  expect(prompt).toContain('a picture for the point')
  expect(prompt).not.toMatch(/different from the others|says how many|1 points/)
})

test.each([
  [6, 3],
  [3, 5],
  [20, 4],
])('a Carousel step that was started for %i pictures can plan %i', (before, now) => {
  const [started, drawing] = swipePicturesRecipe({ pictures: before }).steps
  expect(started && withPictureCount(started, now)).toEqual(swipePicturesRecipe({ pictures: now }).steps[0])
  // The drawing step has no prompt, so the very same object has to come back, not a copy.
  expect(drawing && withPictureCount(drawing, now)).toBe(drawing)
})

test.each([
  [
    'Plans the carousel of 4 pictures, always about bread',
    'Plans the carousel of 8 pictures, always about bread',
  ],
  ['מתכנן קרוסלה של 4 תמונות, תמיד על לחם', 'מתכנן קרוסלה של 8 תמונות, תמיד על לחם'],
])('a Carousel step whose description was edited while it planned 4 pictures can plan 8: %s', (does, now) => {
  // The prompt and schema of this step say 6 while its description says 4, so the number to
  // replace must be found by the words around it and not by the schema's count.
  const [started] = swipePicturesRecipe({ pictures: 6 }).steps
  expect(started && withPictureCount({ ...started, does }, 8).does).toBe(now)
})

test('an answer needs a point for every picture between the hook and the ending', () => {
  const slide = { text: 'Salt late' }
  const answer = {
    look: 'clay',
    hook: slide,
    points: [slide, slide],
    ending: { ...slide, detail: 'Save it' },
    title: 'T'.repeat(69),
    caption: 'Soup',
    hashtags: ['soup'],
    ...JSON.parse(`{${AGENT_CAPTIONS_EXAMPLE}}`),
  }
  // Four pictures leave two points. Each later answer breaks one rule: a point too few, a field
  // that a slide does not have, and a title of 70 characters where 69 passed.
  const schema = swipePicturesSchema(4)
  expect(checkAgainstSchema(answer, schema)).toEqual([])
  expect(checkAgainstSchema({ ...answer, points: [slide] }, schema)).toHaveLength(1)
  expect(checkAgainstSchema({ ...answer, hook: { ...slide, number: 1 } }, schema)).toHaveLength(1)
  expect(checkAgainstSchema({ ...answer, title: 'T'.repeat(70) }, schema)).toHaveLength(1)
})
