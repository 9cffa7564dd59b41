import { expect, test } from 'vitest'
import { storyNeedsCut } from './also-story.ts'
import {
  checkNewPipelineFormat,
  DEFAULT_FORMAT_SETTINGS,
  formatChannelsRefusal,
  formatProblemText,
  picturesRangeWords,
  readFormatSettings,
  withFormatChange,
} from './pipeline-format.ts'

const reel = DEFAULT_FORMAT_SETTINGS

test.each([
  [null, 'Its Format settings are not an object.'],
  [{ format: 'story' }, 'It has a Format or Format setting this app does not know.'],
  [{ ...reel, format: 'toString' }, 'It has a Format or Format setting this app does not know.'],
  [{ ...reel, picturesFrom: 3, picturesTo: 2 }, 'Its Format settings do not fit together.'],
  [{ ...reel, format: 'film', alsoStory: true }, 'Its Format settings do not fit together.'],
])('stored settings %j are refused: %s', (body, problem) => {
  expect(readFormatSettings(body)).toEqual({ ok: false, problem })
})

test('a Pipeline from before there were Formats makes Reels', () => {
  expect(readFormatSettings({ id: 'p' })).toEqual({ ok: true, value: reel })
})

test.each([
  [
    { picturesFrom: 0, alsoStory: true, format: 'film' },
    ['Pictures in each Post is a whole number from 1 to 20.'],
  ],
  [{ picturesTo: '3' }, ['Pictures in each Post is a whole number from 1 to 20.']],
  [{ picturesFrom: 5, picturesTo: 4 }, ['The most pictures in a Post cannot be fewer than the fewest.']],
  [{ format: 'gif' }, ["A Pipeline's Format is Reel, Story, Picture and Film."]],
])('a new Format %j is refused', (typed, sentences) => {
  const checked = checkNewPipelineFormat(typed)
  expect(checked.ok ? [] : checked.problems.map(formatProblemText)).toEqual(sentences)
})

test('the fewest pictures alone raise the most', () => {
  expect(checkNewPipelineFormat({ format: 'picture', picturesFrom: 5 })).toMatchObject({
    ok: true,
    value: { picturesFrom: 5, picturesTo: 5 },
  })
})

test('a Pipeline that leaves Reels stops sharing them as Stories', () => {
  const shared = { ...reel, alsoStory: true }
  expect(withFormatChange(shared, { format: 'picture' }).alsoStory).toBe(false)
  expect(withFormatChange(shared, { picturesTo: 4 })).toEqual({ ...shared, picturesTo: 4 })
  expect(withFormatChange(shared, { format: 'film', alsoStory: true }).alsoStory).toBe(true)
})

test('Channels that a Format cannot post to are named once a platform', () => {
  const channels = [
    { id: 'a', platform: 'youtube' },
    { id: 'b', platform: 'instagram' },
    { id: 'c', platform: 'youtube' },
  ] as const
  expect(formatChannelsRefusal('reel', channels)).toBeNull()
  expect(formatChannelsRefusal('story', channels)).toEqual({
    channelIds: ['a', 'c'],
    text: 'A Story Pipeline cannot post to YouTube. Only Instagram and Facebook take Stories.',
  })
})

test('pictures are counted in words, and long Reels cut for their Story', () => {
  expect([picturesRangeWords(1, 1), picturesRangeWords(2, 5)]).toEqual(['1 picture', '2 to 5 pictures'])
  expect([60.05, 60.06, Number.NaN].map(storyNeedsCut)).toEqual([false, true, false])
})
