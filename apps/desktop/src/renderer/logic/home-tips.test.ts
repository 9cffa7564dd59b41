import { expect, test } from 'vitest'
import { homeTips, keepsNeedingYouWords, type TipsPage, tipCardWords } from './home-tips.ts'

const suggestion = {
  kind: 'keeps_needing_you',
  neededYou: 3,
  mostFor: 'redo',
  posts: (['cover', 'redo', null, 'redo'] as const).map(topic => ({
    id: 'p',
    slotAt: '2026-01-01T00:00:00Z',
    topic,
  })),
} as const
const noteTip = {
  key: 'dark',
  text: 'Too dark',
  seenOn: [true, false, true, true],
  postId: 'p',
  version: 1,
  note: 0,
}
const page: TipsPage = {
  pageId: 'page',
  access: 'editor',
  pipelines: [{ id: 'a', name: 'Quotes', suggestion, noteTip }],
}

test('a Pipeline that keeps needing the person comes before its note, and a Viewer gets neither', () => {
  expect(homeTips(page).map(tip => [tip.key, tipCardWords(tip).title])).toEqual([
    ['needing a', 'Quotes keeps needing you'],
    ['a dark', 'The same thing came up on 3 of the last 10 Posts'],
  ])
  expect(homeTips({ ...page, access: 'viewer' })).toEqual([])
})

test('the reasons are given once each, the most common first', () => {
  expect(keepsNeedingYouWords({ pipelineName: 'Quotes', suggestion }).reasons).toEqual([
    'It was sent back with a Redo',
    'The cover was chosen by hand',
  ])
})
