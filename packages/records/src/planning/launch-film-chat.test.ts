import { expect, test } from 'vitest'
import {
  launchFilmCardWords,
  launchFilmChat,
  launchFilmQuestionFits,
  launchFilmQuestionsLeft,
  launchFilmRound,
  launchFilmWordsFit,
} from './launch-film-chat.ts'
import type { FormatMessage } from './planning-format.ts'

const WISH: FormatMessage = { role: 'person', text: 'Make a demo video of my app' }
const QUESTION = { ask: 'Which?', suggestions: ['One'] }
const ROUND: FormatMessage = {
  role: 'agent',
  text: '',
  plan: { round: { number: 1, questions: [QUESTION, QUESTION] } },
}

test('only a wish for a launch film makes a launch film chat', () => {
  const film = { role: 'person', text: 'Film' } as const
  const asks = { role: 'agent', text: '', plan: { askFormat: true } } as const
  expect(launchFilmChat([WISH, ROUND, { ...ROUND, problem: true }])).toMatchObject({ questionsAsked: 2 })
  expect(launchFilmChat([asks, film])).toBeUndefined()
  expect(launchFilmChat([WISH, asks, { role: 'person', text: 'reel' }])).toBeUndefined()
})

test.each([
  [2, 1, 1],
  [0, 3, 0],
  [5, 1, 0],
])('after %i questions in %i rounds, %i may be asked', (questionsAsked, rounds, left) => {
  expect(launchFilmQuestionsLeft({ questionsAsked }, rounds)).toBe(left)
})

test.each([
  ['It runs 90 s.', true],
  ['It runs 1,5 min or 60-100 seconds.', true],
  ['A 30-second film, or two minutes.', true],
  ['It runs 30 s.', false],
  ['It runs 2 minutes.', false],
  ['A 45 to 60 second film.', false],
  ['סרט של 3 דקות', false],
  ['Take 5 steps.', true],
  ['I can’t see your app.', false],
  [' ', false],
])('%j may be shown: %s', (text, fits) => {
  expect(launchFilmWordsFit(text)).toBe(fits)
})

test.each([
  [{ ask: 'Who is it for?', suggestions: ['Designers'] }, true],
  [{ ask: "What is your product's web address?", suggestions: ['It has none'] }, false],
  [{ ask: 'How do people log-in?', suggestions: ['By phone'] }, false],
  [{ ask: 'How long?', suggestions: ['90 s', '2 minutes'] }, false],
])('the question %j may be asked: %s', (question, fits) => {
  expect(launchFilmQuestionFits(question)).toBe(fits)
})

test('the look is not asked of a Page that has a Brand', () => {
  const folder = { id: 'f', name: 'Brand assets', kinds: '1 picture' }
  const asks = (assets: number, most: number) =>
    launchFilmRound({ folders: [{ ...folder, assets }] }, most).map(({ ask }) => ask)
  expect(asks(0, 3)).toHaveLength(3)
  expect(asks(1, 3)).toEqual(['What kind of product is it?', 'Which features should the film show?'])
  expect(asks(1, 1)).toHaveLength(1)
})

test('a card loses every other length, and keeps the rest of its words', () => {
  expect(launchFilmCardWords({ name: 'A 30 s film', goal: 'It runs 30 s. It shows the app!' })).toEqual({
    name: 'Product launch film',
    goal: 'It shows the app!',
  })
  expect(launchFilmCardWords({ name: 'Waves', goal: 'It runs 2 minutes.' })).toEqual({
    name: 'Waves',
    goal: expect.stringMatching(/^A launch film of 60 to 100 seconds that/),
  })
})
