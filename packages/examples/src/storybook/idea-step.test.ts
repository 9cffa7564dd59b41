/*
 * Checks how a calendar, past briefs and stats become the prompt, the narrowed schema and the
 * finishing function of the idea step. The tests share one small calendar with two lanes and two
 * families, and pass in only the memory that each case needs.
 */
import { checkAgainstSchema } from '@vellora/records/recipes/answer-schema.ts'
import { expect, test } from 'vitest'
import { IDEA_PROMPT, ideaSchema, prepareIdeaStep } from './idea-step.ts'
import { readStoryCalendar } from './story-calendar.ts'
import { NO_MEMORY } from './story-memory.ts'

const lane = (name: string) => ({ look: `${name} look`, voice: `${name} voice` })
const calendar = {
  LANES: { road: lane('road'), forest: lane('forest') },
  MOODS: ['quiet', 'warm'],
  THEME_COOLDOWN: 2,
  SUBJECTS: { love: ['first love', 'old love'], home: ['moving out'] },
  FAMILY_COOLDOWN: 0,
  RARE: {},
}
const settings = { calendar, schema: ideaSchema(readStoryCalendar({ calendar })) }
const answer = { lane: 'forest', theme: 'old love', mood: 'warm', idea: 'A letter.' }

test('the prompt tells what may be chosen, and notes stand before how to reply', () => {
  // The last brief takes lane forest and theme first love out of the choice. The second brief has
  // no idea, so the note on past ideas lists just the first one, trimmed.
  const briefs = [
    { lane: 'road', theme: 'moving out', idea: ' A box is left. ' },
    { lane: 'forest', theme: 'first love' },
  ]
  const stats = { days: 90, best: [{ title: 'Rain', engagement: 0.05, views: 10 }], worst: [] }
  const { prompt, schema = {} } = prepareIdeaStep(IDEA_PROMPT, settings, { ...NO_MEMORY, briefs, stats })
  expect(prompt).toContain('first first:\n  (none)\n')
  expect(prompt).toContain('in a row):\n  - road: road look\n\n')
  // Moving out is still offered although it is among the last 2 reels; only the newest theme stays
  // out.
  expect(prompt).toContain(
    '(the themes of the last 2 reels, and the families of the last 0, are left out):\nold love, moving out\n',
  )
  expect(prompt).toMatch(
    /"Rain": .*\nWorst:\nLean .*\n\nWhat the past .*\n {2}- A box is left\.\n\nReply with only .*\n\{"lane": .*\}$/,
  )
  expect(checkAgainstSchema({ ...answer, lane: 'road' }, schema)).toEqual([])
  expect(checkAgainstSchema({ ...answer, theme: 'first love' }, schema)).toHaveLength(2)
})

// The first prompt lacks both phrases and gets a closing sentence. The second has the old phrase
// replaced, and its "Never Empty" counts in any case of letters, so nothing is appended.
test.each([
  ['Reply.', /^Reply\.\n\nThe "idea" is never empty: /],
  [
    'An idea, or empty if none was waiting. Never Empty!',
    /^An idea, or if none was waiting, your own idea .* mood\. Never Empty!$/,
  ],
])('the older prompt %j asks for an idea', (prompt, expected) => {
  expect(prepareIdeaStep(prompt, settings, NO_MEMORY).prompt).toMatch(expected)
})

test('the brief has the look, the voice and the family of what was chosen', () => {
  const { finish } = prepareIdeaStep('', settings, NO_MEMORY)
  expect(finish({ ...answer, look: 'mine' })).toEqual({ ...answer, ...lane('forest'), family: 'love' })
  // The calendar has no theme tea, so the family that the answer claims is dropped, not kept.
  expect(finish({ ...answer, theme: 'tea', family: 'love' })).not.toHaveProperty('family')
  // An inherited object key must not pass for a lane.
  expect(() => finish({ ...answer, lane: 'constructor' })).toThrow(
    new Error('got an answer with a lane that is not in the calendar.'),
  )
})

test("a Pipeline's own themes take the place of the families", () => {
  const briefs = [{ lane: 'road', theme: 'old love' }]
  const { prompt, finish } = prepareIdeaStep(
    '{resting}: {themes}',
    settings,
    { ...NO_MEMORY, briefs },
    {
      themes: ['old love', 'tea'],
      rest: 1,
    },
  )
  expect(prompt).toMatch(/^the themes of the last 1 reels are left out: tea\n/)
  // Old love belongs to a family in the calendar, but the rotation's own themes have none.
  expect(finish(answer)).not.toHaveProperty('family')
})
