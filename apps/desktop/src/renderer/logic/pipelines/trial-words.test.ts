import type { TestUnderWay } from '@vellora/records/pipelines/pipeline-builds.ts'
import { expect, test } from 'vitest'
import { deleteQuestionWords, othersBuildWords } from './trial-words.ts'

const NOW = Date.parse('2030-03-05T12:00:00.000Z')
const AWAY = '2030-03-05T11:05:00.000Z'

test.each<[TestUnderWay, boolean, RegExp]>([
  [{ stage: 'building', maker: 'noa' }, false, /^They look at it first/],
  [{ stage: 'building', maker: 'noa', awaySince: AWAY }, true, /^Their computer .* since \d\d:\d\d\./],
  [{ stage: 'building', maker: 'amir', awaySince: AWAY }, true, /^That computer .* since \d\d:\d\d\./],
  [{ stage: 'built', maker: 'noa' }, true, /^They look at it first/],
])('with %j elsewhere, another test Post is offered: %s', (build, isOffered, detail) => {
  const words = othersBuildWords(build, 'amir', 'reel', NOW)
  expect([words.another !== undefined, words.detail]).toEqual([isOffered, expect.stringMatching(detail)])
})

test('deleting a draft says whose test Post goes with it', () => {
  const draft = { state: 'draft', format: 'reel', postsAhead: 0, publishedPosts: 0, viewer: 'noa' } as const
  const wordsFor = (maker: string) =>
    deleteQuestionWords({ ...draft, test: { stage: 'built', maker } }).at(-1)
  expect(wordsFor('amir')).toMatch(/^The test reel .*@amir.* is deleted, too\.$/)
  expect(wordsFor('noa')).toBe('The test reel on your other computer is deleted, too.')
})
