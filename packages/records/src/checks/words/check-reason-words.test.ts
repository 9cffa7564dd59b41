import { expect, test } from 'vitest'
import { addWords, spokenIn } from '../../core/words.ts'
import { checkReasonLine, checkReasonWords, type ProblemWords } from './check-reason-words.ts'

const problem = (
  summary: string,
  items: readonly string[] = [],
  where: string | null = null,
): ProblemWords => ({
  summary,
  items,
  where,
})

test.each<[string, readonly ProblemWords[], string | null]>([
  ['', [], null],
  ['2 more problems.', [], '2 more problems.'],
  [' Too dark (shot 3', [problem('Too dark (shot 3')], null],
  [
    '3 pictures are not 4:5. (picture 2, picture 3 and picture 5) 1 more problem.',
    [problem('3 pictures are not 4:5.', ['Picture 2', 'Picture 3', 'Picture 5'])],
    '1 more problem.',
  ],
  [
    'Two lines are off: line 2 is outside the safe area; line 5: set too small. Late. (1.2–3.4 s)',
    [
      problem('Two lines are off.', ['Line 2 · outside the safe area', 'Line 5 · set too small']),
      problem('Late.', [], '1.2–3.4 s'),
    ],
    null,
  ],
  [
    'Off. (picture 2, line 1 (x 10 to 20, y 3.5 to 4.), picture 3, line 2 (x 5, y 1))',
    [problem('Off.', ['Picture 2 · line 1 (x 10 to 20, y 3.5 to 4.)', 'Picture 3 · line 2 (x 5, y 1)'])],
    null,
  ],
  [
    'The camera jumps. (shots 3 and 4 (zoom in), shots 7 and 8 (pan left))',
    [problem('The camera jumps.', ['Shots 3 and 4 (zoom in), shots 7 and 8 (pan left)'])],
    null,
  ],
  ['Wrong words: a, b.', [problem('Wrong words: a, b.')], null],
])('the reason "%s" is split into its problems', (reason, problems, more) => {
  expect(checkReasonWords(reason)).toEqual({ problems, more })
  expect(checkReasonLine(reason)).toBe(reason)
})

test('in Hebrew the wordings that came with the Check are used, and the rest is gathered', () => {
  addWords('he', { '{seconds} s': '{seconds} שנ׳', 'picture {number}': 'תמונה {number}' })
  const said = [
    { of: 'Not there', problem: 'לא שם.' },
    { of: 'The logo is cut off', problem: 'הלוגו חתוך.', where: 'בסוף' },
  ]
  const reason = 'Blorp one. (5 s) Blorp two. (6 s) The logo is cut off. (picture 2) 3 more problems.'
  const words = spokenIn('he', () => checkReasonWords(reason, 3, said))
  expect(words.problems).toHaveLength(2)
  expect(words.problems[0]?.where?.split(', ')).toHaveLength(2)
  expect(words.problems[1]).toMatchObject({
    summary: 'הלוגו חתוך.',
    where: 'בסוף',
    items: [expect.any(String)],
  })
})
