import { expect, test } from 'vitest'
import { applyManualEdits } from './manual-edits.ts'
import { answerPartOf, blankLine, blankRequired, captionLimits, manualFields } from './manual-fields.ts'

const hashtags = (maxLength: number) => ({ type: 'array', items: { type: 'string', maxLength }, maxItems: 9 })
const platform = (tag: number, characters = 280) => ({
  type: 'object',
  properties: { caption: { type: 'string', maxLength: characters }, hashtags: hashtags(tag) },
})
const schema = {
  type: 'object',
  properties: {
    hook: { type: 'string', maxLength: 40 },
    mood: { type: 'string', enum: ['calm', 'loud'] },
    script: { type: 'string', minLength: 1 },
    author: { type: 'string', minLength: 1 },
    captions: {
      type: 'object',
      properties: {
        instagram: platform(30),
        tiktok: platform(25),
        x: platform(30),
        facebook: platform(30, 200),
      },
    },
    hashtags: { type: 'array', items: { type: 'string' }, maxItems: 3 },
  },
  required: ['hook'],
  additionalProperties: false,
}
const result = {
  made: 2,
  script: 'Once.',
  hook: 'Look',
  mood: 'calm',
  author: 'Noa',
  hashtags: [],
  captions: {
    instagram: { caption: 'Hi', hashtags: ['a'] },
    facebook: { caption: 'Hello', hashtags: [] },
  },
}
const problemsOf = (edits: Readonly<Record<string, unknown>>) => {
  const edited = applyManualEdits(result, schema, edits)
  return edited.ok ? [] : edited.problems
}

test('the fields of a result stand in the order of its schema', () => {
  const fields = manualFields(result, schema, ['mood'])
  expect(fields.map(({ key, kind }) => `${key}: ${kind}`)).toEqual([
    'hook: text',
    'mood: shown',
    'script: text',
    'author: text',
    'captions: captions',
    'hashtags: lines',
    'made: shown',
  ])
  expect(fields[0]).toEqual({
    key: 'hook',
    label: 'Hook',
    kind: 'text',
    value: 'Look',
    maxLength: 40,
    required: true,
  })
  expect(fields[5]).toMatchObject({ chips: true, maxItems: 3 })
  const plain = manualFields({ author: 'Noa', lines: [], constructor: 'x' }, {})
  expect(plain.map(({ kind }) => kind)).toEqual(['text', 'shown', 'text'])
})

test('captions keep to the closer of the two limits', () => {
  expect(captionLimits(schema)).toEqual({
    captionMax: { instagram: 280, facebook: 200, tiktok: 280, x: 240 },
    hashtagsMax: { instagram: 5, facebook: 9, tiktok: 5, x: 2 },
    hashtagMax: 25,
  })
})

test('a name that was left empty stays in the answer, but where its schema wants it filled', () => {
  expect(answerPartOf({ author: '' }, {})).toEqual({ author: '' })
  expect(answerPartOf({ author: '' }, schema)).toEqual({})
})

test('required words that are missing are asked for', () => {
  const captions = { instagram: { caption: ' ', hashtags: ['a'] } }
  const blanks = blankRequired(manualFields({ ...result, hook: ' ', script: '', captions }, schema))
  expect(blankLine(blanks)).toBe(
    'Write the hook, script and Instagram caption first, or press Change something to have the agent write it.',
  )
})

test('an edit changes its fields and nothing else', () => {
  const captions = { ...result.captions, facebook: { caption: ' Hey ', hashtags: ['#b'] } }
  expect(applyManualEdits(result, schema, { hook: 'See', author: '', captions })).toEqual({
    ok: true,
    value: {
      ...result,
      hook: 'See',
      author: '',
      captions: { ...result.captions, facebook: { caption: 'Hey', hashtags: ['b'] } },
    },
  })
})

const empty = (label: string) =>
  `${label} is empty, so nothing was saved: write it first, or press Change something to have the agent write it.`

test.each([
  [
    { toString: 'a', made: 3, hook: 5, hashtags: 'a', captions: [] },
    [
      'To string is not part of this result.',
      'Made is shown here and cannot be changed here.',
      'Hook is text.',
      'Hashtags is a list of lines.',
      'Captions is a caption and hashtags for each platform.',
    ],
  ],
  [{ hook: ' ' }, [empty('Hook')]],
  [
    { captions: { instagram: { caption: '', hashtags: ['a'] } } },
    [empty('Instagram caption'), empty('Facebook caption')],
  ],
  [{ mood: 'sad' }, ['Mood is not one of its choices.']],
  [{ hashtags: ['a', 'b', 'c', 'd'] }, ['Hashtags must have at most 3 items.']],
  [
    { captions: { ...result.captions, facebook: { caption: 'a'.repeat(201) } } },
    ['Facebook caption must have at most 200 characters.'],
  ],
])('the edit %j is not saved', (edits, problems) => {
  expect(problemsOf(edits)).toEqual(problems)
})

test('a choice that the schema does not list stands as long as it is not edited', () => {
  const own = { ...result, mood: 'dreamy' }
  expect(applyManualEdits(own, schema, { hook: 'See' })).toEqual({ ok: true, value: { ...own, hook: 'See' } })
})

test('what a result lacks is told in the words of its card', () => {
  const strict = {
    type: 'object',
    properties: {
      captions: { type: 'object', required: ['x', 'main_line'] },
      plan: { type: 'object', required: ['key_words'] },
    },
    required: ['hook'],
  }
  const edited = applyManualEdits({ captions: {}, plan: {}, title: '' }, strict, { title: 'A' })
  expect(edited).toEqual({
    ok: false,
    problems: [
      'The change does not fit what this step writes, so it was not saved: the result is missing "hook".',
      'X has no caption or hashtags.',
      'Captions has no main line.',
      'Plan has no key words.',
    ],
  })
})
