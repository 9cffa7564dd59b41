import { expect, test } from 'vitest'
import { CAPTION_TOLERANCE, readCaptionTolerance } from './caption-tolerance.ts'

const NO_OBJECT =
  'has caption_tolerance that is not an object such as { "different_words": 2, "missing_run": 3 }.'

test.each<[unknown, object, readonly string[]]>([
  [undefined, {}, []],
  [[2], {}, [NO_OBJECT]],
  [null, {}, [NO_OBJECT]],
  [
    { different_words: 0, different_share: 1, slack_seconds: 0 },
    { differentWords: 0, differentShare: 1, slackSeconds: 0 },
    [],
  ],
  [
    { words: 2, slack_seconds: '0.5', different_share: 1.5, missing_run: 0, different_words: 4 },
    { differentWords: 4 },
    [
      'has caption_tolerance.different_share 1.5, which must be a share of the words from 0 to 1.',
      'has caption_tolerance.slack_seconds "0.5", which must be a number of seconds, 0 or more.',
      'has caption_tolerance.missing_run 0, which must be a whole number of words, 1 or more.',
      'has caption_tolerance.words, which Check 3 does not take (only different_words, different_share, slack_seconds, missing_run).',
    ],
  ],
])('of %j only what is right is taken', (setting, taken, expected) => {
  const problems: string[] = []
  expect(readCaptionTolerance(setting, problems)).toEqual({ ...CAPTION_TOLERANCE, ...taken })
  expect(problems).toEqual(expected)
})
