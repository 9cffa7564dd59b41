/*
 * Tests the check of a Pipeline's rules and look, the sentences for broken rules, and the reading
 * of stored settings. Most cases go through `sentencesFor`, which changes a few fields of the
 * defaults, so a reported sentence can only come from the change.
 */
import { expect, test } from 'vitest'
import {
  checkRulesLook,
  DEFAULT_RULES_LOOK,
  readPipelineRulesLook,
  rulesLookProblemText,
} from './pipeline-rules-look.ts'

const { rules, look } = DEFAULT_RULES_LOOK

/**
 * Returns the cleaned value when the check passes and the sentences when it does not, so one
 * helper serves both kinds of test.
 */
function sentencesFor(changed: { readonly rules?: object; readonly look?: object }) {
  const checked = checkRulesLook({
    ...DEFAULT_RULES_LOOK,
    rules: { ...rules, ...changed.rules },
    look: { ...look, ...changed.look },
  })
  return checked.ok ? checked.value : checked.problems.map(rulesLookProblemText)
}

test('lists are cleaned of blanks and repeats', () => {
  const typed = {
    rules: { themes: ['Calm', ' calm ', '', 'Focus'] },
    look: { colours: ['#FFFFFF', '#ffffff', ' #000000 '] },
  }
  expect(sentencesFor(typed)).toMatchObject({
    rules: { themes: ['Calm', 'Focus'] },
    look: { colours: ['#ffffff', '#000000'] },
  })
})

/**
 * Nine different colours, '#000000' to '#000008', one more than the limit.
 */
const COLOURS = Array.from({ length: 9 }, (_, place) => `#00000${place}`)

// 31 is a whole number past the limit and names the range; 2.5 is not whole, so it counts as
// unreadable.
test.each([
  [{ rules: { themes: ['a'.repeat(61)] } }, 'Themes may be at most 60 characters each.'],
  [
    { rules: { themes: Array.from({ length: 31 }, (_, place) => `${place}`) } },
    'At most 30 themes can be listed.',
  ],
  [{ rules: { wordsToAvoid: ['a\u200Bb'] } }, 'Words to avoid has a character that cannot be seen or typed.'],
  [{ rules: { themeRest: 31 } }, 'The Posts a theme rests must be a whole number from 0 to 30.'],
  [{ rules: { themeRest: 2.5 } }, 'The save has the Posts a theme rests in a form Vellora cannot read.'],
  [{ look: { colours: ['#fff'] } }, 'Colours are written like #1a2b3c, six digits after the #.'],
  [{ look: { colours: COLOURS } }, 'At most 8 colours can be listed.'],
])('a rule that is broken is reported (%#)', (typed, sentence) => {
  expect(sentencesFor(typed)).toEqual([sentence])
})

// Each of these emoji has a `length` of 2, so the note measures 400 that way but holds 200
// characters.
test('a note may have 200 characters, whatever they are made of', () => {
  expect(sentencesFor({ look: { captions: '😀'.repeat(200) } })).toMatchObject({ aiMadeLabel: true })
})

// Every plain object inherits `constructor`, so a lookup that is not held to own keys would find a
// function instead of a name.
test('a problem that the online service names by itself is reported as it stands', () => {
  expect(rulesLookProblemText({ field: 'constructor', rule: 'odd' })).toBe(
    'The save has constructor in a form Vellora cannot read.',
  )
})

// The settings missing here are filled in, and `alsoStory` is dropped because only `true` counts
// as a mark. The AI-made label gets no usual value, so leaving it out fails.
test('stored rules from before there were all settings read with their usual values', () => {
  const stored = { pageId: 'page', pipelineId: 'p', rules, look, aiMadeLabel: false, alsoStory: 'yes' }
  expect(readPipelineRulesLook(stored, 'page', 'p')).toEqual({
    ok: true,
    value: { pageId: 'page', pipelineId: 'p', ...DEFAULT_RULES_LOOK, aiMadeLabel: false },
  })
  expect(readPipelineRulesLook({ ...stored, aiMadeLabel: undefined }, 'page', 'p')).toEqual({
    ok: false,
    problems: [
      'The rules and look the online service sent cannot be read (The save does not say the AI-made label.).',
    ],
  })
})
