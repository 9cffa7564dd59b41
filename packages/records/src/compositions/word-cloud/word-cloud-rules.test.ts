import { expect, test } from 'vitest'
import { RULES_FILE } from '../fixtures/word-cloud-rules.ts'
import { parseWordCloudRules } from './word-cloud-rules.ts'

test.each([
  [{ TRACKING: -1, EDGE: 0, MIXED: 1, STOPWORDS: [] }, true],
  [{ MIXED: 1.01 }, false],
  [{ OPEN_Q: '""' }, false],
  [{ OPEN_Q: '🙂' }, true],
  [{ WHITE: '&h00ffffff&' }, false],
  [{ GOLD_EDGE: 'bord4' }, false],
  [{ HEADER: '[Script Info]' }, false],
  [{ W: 1080.5 }, false],
])('rules with %j are read: %s', (changes, isRead) => {
  expect(parseWordCloudRules({ ...RULES_FILE, ...changes }).ok).toBe(isRead)
})

test('every wrong rule is reported, and margins that leave no room', () => {
  const narrow = { W: 340, MARGIN_L: 170, MARGIN_R: 170, EDGE: 0, FPS: '30', HEADER: undefined }
  expect(parseWordCloudRules({ ...RULES_FILE, ...narrow })).toEqual({
    ok: false,
    problems: [
      'has FPS "30" in director/word-cloud.json, which must be a whole number of frames a second above 0.',
      "has HEADER missing in director/word-cloud.json, which must be the ASS file's start, with {font} where the font's name goes.",
      'has MARGIN_L, MARGIN_R and EDGE in director/word-cloud.json that leave no room for a word in W.',
    ],
  })
  expect(parseWordCloudRules([])).toEqual({
    ok: false,
    problems: ['has director/word-cloud.json missing or not an object.'],
  })
})

test("stop words meet the words they stand for, I'm among them", () => {
  const rules = parseWordCloudRules(RULES_FILE)
  expect(rules.ok && rules.value.stopwords.has("I'm")).toBe(true)
})
