/*
 * Checks the round trip of a Lesson edit: a request becomes a card and a step, the card is read
 * back, and the step later serves Undo. The tests share two Lessons, one of the Member's and an
 * unchecked one of Vellora's, and `cardOf` makes the card and step that the Undo tests start from.
 */
import { expect, test } from 'vitest'
import {
  type LessonEditAsked,
  lessonStillAsLeft,
  prepareLessonEdit,
  readLessonChangeShown,
  readLessonPutBack,
  recipeLessonsLines,
} from './agent-lessons.ts'

const LESSONS = [
  { id: 'l1', text: 'Keep the café warm', whose: 'member', checked: true },
  { id: 'l2', text: 'Speak slowly', whose: 'vellora', checked: false },
] as const

const ASKED = { action: 'edit_lessons', pipeline: 'p' } as const
const reword = (text: string): LessonEditAsked => ({ ...ASKED, edit: 'reword', lesson: 'l2', text })

/**
 * Adds an id to the prepared card and passes it through the card reader, so a card that its own
 * reader would reject fails here with a clear error.
 */
function cardOf(asked: LessonEditAsked) {
  const prepared = prepareLessonEdit(asked, LESSONS, 'Cats', 'page')
  const card = readLessonChangeShown({ id: 'card', ...(prepared.ok && prepared.card) })
  if (!prepared.ok || !card) throw new Error(prepared.ok ? 'The card does not read back.' : prepared.agent)
  return { card, step: prepared.step }
}

test.each([
  [
    'says what another says',
    { ...ASKED, edit: 'add', text: 'keep the CAFE, warm!' } as const,
    'already says that',
  ],
  ['changes nothing', reword('Speak slowly'), 'says that already'],
  ['is gone', { ...ASKED, edit: 'remove', lesson: 'l9' } as const, 'not on ⟦Cats⟧ any more'],
  ['is about what Posts are made of', reword('Add music'), 'change_recipe_in_words'],
])('there is no card for a Lesson that %s', (_, asked, why) => {
  const prepared = prepareLessonEdit(asked, LESSONS, 'Cats', 'page')
  expect(prepared).toMatchObject({ ok: false, agent: expect.stringContaining(why) })
})

test.each([
  [19, true],
  [20, false],
])("with %i of the Member's own there is room: %s", (count, hasRoom) => {
  // Twenty is where the list counts as full. With 19 of the Member's own plus `l2` there are 20
  // rows, yet the unchecked `l2` is not counted, so one more fits.
  const own = Array.from({ length: count }, (_, place) => ({
    ...LESSONS[0],
    id: `m${place}`,
    text: `Rule ${place}`,
  }))
  const asked = { ...ASKED, edit: 'add', text: 'Whisper' } as const
  expect(prepareLessonEdit(asked, [...own, LESSONS[1]], 'Cats', 'page').ok).toBe(hasRoom)
})

test("Undo of a rewording leaves another Member's later words alone", () => {
  const { card, step } = cardOf(reword('Speak quickly'))
  const putBack = readLessonPutBack({ action: card.action, pageId: 'page', steps: [step] }, card, 1)
  const [back] = putBack?.steps ?? []
  expect(back).toEqual({ pipelineId: 'p', edit: 'reword', lessonId: 'l2', was: 'Speak slowly' })
  // Undo may go on while `l2` has the card's words; `Speak softly` is newer than the card, so it
  // must stand.
  const stands = (text: string) => back && lessonStillAsLeft(card, back, [{ id: 'l2', text }])
  expect([stands('Speak quickly'), stands('Speak softly')]).toEqual([true, false])
})

test('a Lesson that was added to one saying the same is still in the record', () => {
  const { card, step } = cardOf({ ...ASKED, edit: 'add', text: 'Whisper' })
  const read = (steps: readonly unknown[]) =>
    readLessonPutBack({ action: card.action, pageId: 'page', steps }, card, 1)
  // An empty list of steps is a readable record, while an `add` step without a `lessonId` names
  // nothing that Undo could take off again.
  expect(read([])).toMatchObject({ steps: [] })
  expect(read([step])).toBeUndefined()
})

test('the agent reads each Lesson with its id', () => {
  expect(
    recipeLessonsLines([...LESSONS, { text: 'No id' }])
      .split('\n')
      .slice(1),
  ).toEqual([
    '- id "l1": ⟦Keep the café warm⟧ (the Member\'s own, checked on every Post)',
    '- id "l2": ⟦Speak slowly⟧ (kept by Vellora)',
  ])
  expect(recipeLessonsLines(undefined)).toContain('could not read')
})
