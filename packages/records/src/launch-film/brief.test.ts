import { expect, test } from 'vitest'
import { launchFilmPostText, readLaunchFilmBrief } from './brief.ts'

const brief = {
  product: 'Tavik',
  features: [
    { heading: 'Plan your week', shows: 'A week is planned.' },
    { heading: 'Share it', shows: 'The plan is sent to a friend.' },
    { heading: 'See who came', shows: 'The list of guests opens.' },
  ],
  problem: 'Plans get lost in chats.',
  swapping: { line: 'One place for', words: ['dinners', '', 'trips', 7, 'games'] },
  slogan: 'Plans that happen.',
  url: 'tavik.example',
  title: 'a'.repeat(69),
  hashtags: ['#plans', ' friends ', '#', 3],
}

test('a brief is read without what is empty in it', () => {
  expect(readLaunchFilmBrief(brief)).toEqual({
    ok: true,
    value: {
      ...brief,
      swapping: { line: 'One place for', words: ['dinners', 'trips', 'games'] },
      caption: '',
      hashtags: ['plans', 'friends'],
    },
  })
})

test('a brief of a product whose address nobody told has none', () => {
  const { url: _, ...untold } = brief
  expect(readLaunchFilmBrief(untold)).toMatchObject({ ok: true, value: { url: '' } })
})

test('everything that is wrong with a brief is reported once', () => {
  const feature = { heading: 'Search', shows: '' }
  const wrong = {
    ...brief,
    product: 'Placeholder',
    slogan: 'Wait for it… todo',
    problem: '',
    url: 'a'.repeat(81),
    title: 'a'.repeat(70),
    features: [
      feature,
      { heading: 'Find the search bar', shows: 'A search.' },
      ...brief.features.slice(0, 1),
    ],
    swapping: { line: 'Todo', words: ['toolbar', 'plans'] },
  }
  expect(readLaunchFilmBrief(wrong)).toEqual({
    ok: false,
    problems: [
      'The brief has no problem as text.',
      "The brief's url is over 80 characters.",
      "The brief's title is over 69 characters.",
      "Feature 1's heading has 1 words; a heading has 2 to 4.",
      'Feature 1 does not say what the screen shows.',
      'The swapping line swaps through 2 words; it swaps through 3 to 4.',
      '"Placeholder" is a stand-in word; every word on the screen is a real one.',
      '"Wait for it… todo" has an ellipsis; no words on the screen have one.',
      '"Todo" is a stand-in word; every word on the screen is a real one.',
      '"Find the search bar" is a stand-in word; every word on the screen is a real one.',
    ],
  })
})

test.each([
  ['Todo', 'tavik.example', 'Share a todo', true],
  ['Salad Bar', 'salad-bar.example', 'Book the bar', true],
  ['Tavik', 'tavik.test.example', 'Start a test', true],
  ['Todo', 'todo.example', 'Find the bar', false],
])('a product called "%s", at %s, may say "%s": %s', (product, url, heading, isRight) => {
  const features = [...brief.features, { heading, shows: 'It is done.' }]
  expect(readLaunchFilmBrief({ ...brief, product, url, features }).ok).toBe(isRight)
})

test("the Post's words are all that is said in the film, with the captions that read", () => {
  const captions = { x: { caption: 'Plans, out.', hashtags: ['#plans'] } }
  expect(launchFilmPostText({ ...brief, captions })).toMatchObject({
    ok: true,
    value: {
      quote: '',
      narration:
        'Plans get lost in chats. One place for dinners trips games Plan your week Share it See who came Plans that happen.',
      platforms: [{ platform: 'x', caption: 'Plans, out.', hashtags: ['plans'] }],
    },
  })
  expect(launchFilmPostText({ ...brief, captions: 'none' })).toMatchObject({
    ok: true,
    value: { platforms: [] },
  })
})
