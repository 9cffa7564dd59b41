import { expect, test } from 'vitest'
import { addWords, spokenIn } from '../../core/words.ts'
import { checkPlaceWords } from './check-place-words.ts'
import { checkSentenceWords, problemInPlace } from './check-words.ts'

addWords('he', {
  '{seconds} s': '{seconds} שנ׳',
  '{from}–{to} s': '{from}–{to} שנ׳',
  '{names} and {more} more': '{names} ועוד {more}',
  '{sentence} in {place}.': '{sentence} ב{place}.',
  'shot {number}': 'שוט {number}',
  'shots {first} and {second}': 'שוטים {first} ו-{second}',
  'picture {number}': 'תמונה {number}',
  '"{word}" is heard as "{heardWord}" ({seconds})': '"{word}" נשמע כמו "{heardWord}" ({seconds})',
  'The picture goes black.': 'התמונה נעשית שחורה.',
  'The video cannot be read.': 'אי אפשר לקרוא את הסרטון.',
  'The picture stands still for {seconds}; the most is {most}.': 'התמונה עומדת {seconds}; לכל היותר {most}.',
  '{count} shots are shorter than {seconds}.': {
    one: 'שוט אחד קצר מ-{seconds}.',
    other: '{count} שוטים קצרים מ-{seconds}.',
  },
  '{count} spoken words are not on screen while they are said.': { one: 'מילה אחת', other: '{count} מילים' },
  'The Post uses words the Pipeline avoids: {list}.': { one: 'מילה: {list}.', other: 'מילים: {list}.' },
  'You sing "{words}" at {time} that your lyrics don\'t have': '"{words}" ב-{time} לא בשיר',
  'The video is {width}×{height}, which is not upright 9:16.': 'הסרטון {width}×{height} ולא 9:16.',
  'The Credit is missing: not every caption names {creator}.': 'חסר קרדיט ל-{creator}.',
  'This Check found something wrong here.': 'משהו לא בסדר.',
  'The agent saw something wrong here.': 'הסוכן ראה משהו.',
})

test.each([
  ['The picture goes black', 'התמונה נעשית שחורה.'],
  ['The video cannot be read: it has no picture.', 'אי אפשר לקרוא את הסרטון.'],
  ['The picture stands still for 2.5 s; the most is 2 s.', 'התמונה עומדת 2.5 שנ׳; לכל היותר 2 שנ׳.'],
  ['1 shot is shorter than 1.2 s.', 'שוט אחד קצר מ-1.2 שנ׳.'],
  ['1 shots are shorter than 1.2 s.', 'שוט אחד קצר מ-1.2 שנ׳.'],
  ['0 shots are shorter than 1.2 s.', '0 שוטים קצרים מ-1.2 שנ׳.'],
  ['4 spoken words are not on screen while it is said.', '4 מילים.'],
  [
    'The Post uses words the Pipeline avoids: "cheap" (in the quote and title), "24/7" (in the caption).',
    'מילים: \u2068"cheap"\u2069, "24/7".',
  ],
  ['You sing "oh "my" love" at 0:42 that your lyrics don\'t have', '"oh "my" love" ב-0:42 לא בשיר.'],
  ['The video is 1920×1080, which is not upright 9:16.', 'הסרטון 1920×1080 ולא 9:16.'],
  ['The Credit is missing: the caption and the X caption do not name Noa.', 'חסר קרדיט ל-Noa.'],
  ['The quote "Go" was used in one of the Pipeline\'s last 5 Posts.', 'משהו לא בסדר.'],
  ['כבר נאמר', 'כבר נאמר'],
])('in Hebrew "%s" is said in Hebrew', (problem, expected) => {
  expect(spokenIn('he', () => checkSentenceWords(problem, 4))).toBe(expected)
  expect(checkSentenceWords(` ${problem} `)).toBe(problem)
})

test.each([
  ['shot 2 (0.8 s), shot 4 (0.9 s) and 3 more', 'שוט 2 (0.8 שנ׳), שוט 4 (0.9 שנ׳) ועוד 3'],
  ['shots 3 and 4 (drift left, then in), Shot 7', 'שוטים 3 ו-4, שוט 7'],
  ['picture 2 (two.jpg), 1080×1920 pixels; 1.2–3.4 s', 'תמונה 2 (two.jpg); 1.2–3.4 שנ׳'],
  ['"sea" is heard as "see" (4 s), 5 s "oh"', '"sea" נשמע כמו "see" (4 שנ׳), 5 שנ׳ "oh"'],
  // No word stands in the list for it.
  ['slide 2', null],
  ['the door, the window and 3 more', null],
])('in Hebrew a place is said piece by piece: %s', (place, expected) => {
  expect(spokenIn('he', () => checkPlaceWords(place))).toBe(expected)
})

test('a damaged place of endless brackets cannot be said', () => {
  const place = 'shot 1 ('.repeat(50_000) + ')'.repeat(50_000)
  expect(spokenIn('he', () => checkPlaceWords(place))).toBeNull()
})

test.each([
  ['The sky is cut off', 'Shot 3', 'The sky is cut off in Shot 3.'],
  ['Shot 12 is dark.', 'shot 1', 'Shot 12 is dark in shot 1.'],
  ['Shot 3 is dark.', 'shot 3', 'Shot 3 is dark.'],
  ['The picture goes black.', '1.2–3.4 s', 'The picture goes black (1.2–3.4 s).'],
  ['Too loud!', null, 'Too loud!'],
])('"%s" and its place "%s" make one sentence', (problem, where, expected) => {
  expect(problemInPlace(2, problem, where, { problem: 'לא כאן' })).toBe(expected)
})

test('the Hebrew that came with a finding is used before any other', () => {
  const said = spokenIn('he', () => [
    problemInPlace(5, 'The sky is cut off.', 'shot 3'),
    problemInPlace(5, 'The sky is cut off.', 'shot 3', { problem: 'השמיים חתוכים' }),
    problemInPlace(5, 'The sky is cut off.', 'shot 3', { problem: 'השמיים חתוכים', where: 'בסוף' }),
  ])
  expect(said).toEqual(['הסוכן ראה משהו בשוט 3.', 'השמיים חתוכים בשוט 3.', 'השמיים חתוכים (בסוף).'])
})
