import { expect, test } from 'vitest'
import { readPostSheet } from './post-sheet.ts'

const at = '2025-03-01T12:00:00Z'
const channel = {
  channelId: 'c1',
  platform: 'x',
  name: '',
  included: true,
  state: 'waiting',
  publishAt: null,
  publishedAt: null,
  lastError: null,
}
const version = (number: number) => ({
  number,
  madeBy: null,
  redoNote: null,
  createdAt: at,
  lengthSeconds: 12,
  captions: {},
  checks: null,
})
const sheet = {
  id: 'p1',
  pageId: 'page',
  pageName: 'Noa cooks',
  pageColour: '#AA00FF',
  pipelineId: 'pipe',
  pipelineName: 'Recipes',
  state: 'needs_approval',
  slotAt: at,
  access: 'editor',
  channels: [channel],
  versions: [version(1)],
}
const problemsWith = (broken: object) => {
  const read = readPostSheet({ ...sheet, ...broken }, 'page', 'p1')
  return read.ok ? [] : read.problems
}

test('a Post sheet keeps what reads and leaves out what does not', () => {
  const read = readPostSheet(
    {
      ...sheet,
      pictures: 7,
      manual: { maker: 'none', by: 'x' },
      approvedBy: { id: 'u1', username: 'noa', email: 'a' },
      costWait: null,
      canMakeNew: true,
      deleted: { at },
      stories: [{}],
      expiredDisconnected: ['x', 'myspace'],
      autopilot: 1,
      heldBack: { note: null },
      clip: { kind: 'fail' },
    },
    'page',
    'p1',
  )
  expect(read).toEqual({
    ok: true,
    value: {
      ...sheet,
      pageLogo: null,
      publishAt: null,
      approvedBy: { id: 'u1', username: 'noa' },
      versions: [{ ...version(1), editedCaptions: {}, fix: null, redo: null, recipeChange: null }],
      manual: { maker: 'none' },
      heldBack: { note: null },
    },
  })
})

test('a Format always comes with its range of pictures', () => {
  const range = { ratio: '4:5', min: 2, max: 3 }
  const read = (pictures?: unknown) => readPostSheet({ ...sheet, format: 'picture', pictures }, 'page', 'p1')
  expect(read()).toMatchObject({ value: { format: 'picture', pictures: null } })
  expect(read(range)).toMatchObject({ value: { pictures: range } })
  expect(read({ ...range, max: 1 }).ok).toBe(false)
})

test('all that is wrong with an answer is reported, in its order', () => {
  expect(
    problemsWith({
      id: 'p2',
      pageColour: '#fff',
      approvedBy: { id: 'u1', username: '' },
      channels: [channel, {}, channel],
      versions: [version(1), version(3), {}, version(3)],
      maker: null,
      costWait: 3,
      manual: true,
      format: 'constructor',
    }),
  ).toEqual([
    'The online service answered with another Post than the one asked for.',
    "The Post's Page has no colour.",
    'The Post says it was approved by someone who cannot be named.',
    'Channel 2 of the Post is not one this app can show.',
    'Version 3 of the Post is not one this app can show.',
    "The Post's Versions are not in order.",
    'The Post says its Maker is someone this app does not know how to name.',
    'The Post says it waits for cost approval in a way this app cannot read.',
    'The Post says it is made by hand by someone this app does not know how to name.',
    'The Post is of a Format this app does not know.',
  ])
  expect(problemsWith({ publishAt: 'soon', versions: null })).toEqual([
    "The Post's publish time is not a time.",
    "The answer does not list the Post's Versions.",
  ])
})
