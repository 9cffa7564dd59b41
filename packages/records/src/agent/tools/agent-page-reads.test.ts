import { expect, test } from 'vitest'
import type { Calendar } from '../../calendar/calendar.ts'
import { addWords, spokenIn } from '../../core/words.ts'
import type { LibraryView } from '../../library/library-view.ts'
import type { HeadlineCard } from '../../stats/stats-headline.ts'
import type { StatsCell, StatsPostRow, StatsPosts } from '../../stats/stats-posts.ts'
import { readPageNumbers } from '../chat/agent-shown.ts'
import { channel, NOW, postSheet, version } from '../fixtures/post-sheet.ts'
import { calendarPageAnswer, libraryPageAnswer, postReadAnswer, statsPageAnswer } from './agent-page-reads.ts'

const PAGE = { id: 'page', name: 'Noa cooks' }
const DAYS_AGO = (days: number) => new Date(NOW - days * 86_400_000).toISOString()

const some = (value: number): StatsCell => ({ value, why: null })
const none: StatsCell = { value: null, why: 'TikTok counts no saves.' }
const cells = {
  views: some(1234),
  likes: some(10),
  comments: some(1),
  shares: some(0),
  saves: none,
  engagement: some(0.052),
}

function row(publishedAt: string, more: Partial<StatsPostRow> = {}): StatsPostRow {
  return {
    postId: 'p1',
    title: 'Soup',
    pipelineId: 'pipe',
    pipelineName: 'Recipes',
    publishedAt,
    latestPublishedAt: publishedAt,
    cells,
    platforms: [{ platform: 'tiktok', cells, watch: some(6.6) }],
    ...more,
  }
}

function table(...posts: readonly StatsPostRow[]): StatsPosts {
  return { pageId: 'page', days: 7, platform: 'all', pipeline: null, tab: 'all', timeZone: 'UTC', posts }
}

const card = (
  key: 'views' | 'followers',
  value: number | null,
  change: HeadlineCard['change'],
): HeadlineCard => ({
  key,
  label: key === 'views' ? 'Views' : 'Followers',
  format: key === 'views' ? 'count' : 'gain',
  value,
  change,
  note: '',
  why: value === null ? 'no Post went out.' : null,
})
const CARDS = [
  card('views', 1234, { kind: 'percent', value: -12, direction: 'down', text: '\u221212%' }),
  card('followers', -3, null),
]

function statsOf(posts: StatsPosts, cards: readonly HeadlineCard[] = CARDS) {
  const headline = { days: 7, platform: 'all', pipeline: null, tab: 'all', updatedAt: null, cards } as const
  return statsPageAnswer({ page: PAGE, days: 7, headline, posts, now: NOW })
}

test('the numbers of a Page are told in words, and stand under the answer', () => {
  const copy = row(DAYS_AGO(4), { story: true, sharedFromReel: true })
  const answer = statsOf(table(row(DAYS_AGO(4), { title: 'Soup'.repeat(100) }), copy))
  expect(answer.text).toContain('2026-11-19 to 2026-11-25 (days in UTC')
  expect(answer.text).toContain('- Posts published: 1\n- Views: 1.2K, -12% on the 7 days before\n')
  expect(answer.text).toContain('- Followers: -3, nothing to compare it with\n')
  expect(answer.shown).toMatchObject({ posts: 1, views: { value: 1234 }, engagement: null })
  expect(readPageNumbers(answer.shown)).toEqual(answer.shown)
})

test('days without a Post, or with fresh ones only, have no best Post', () => {
  const fresh = statsOf(table(row(DAYS_AGO(1))))
  expect(fresh.text).toContain('- Best Post: none yet.')
  expect(fresh.shown?.best).toBeNull()
  expect(statsOf(table(), [card('views', null, null)])).toEqual({
    text: expect.stringContaining('- Posts published: 0\n- Views: none, because no Post went out.'),
  })
})

test("the Calendar is told by the Page's clock", () => {
  const calendar: Calendar = {
    pages: [{ ...PAGE, colour: '#aa00ff', logo: null, timeZone: 'Asia/Jerusalem', access: 'editor' }],
    pipelines: [
      {
        id: 'pipe',
        pageId: 'page',
        name: 'Recipes',
        state: 'live',
        channels: [
          { id: 'c1', platform: 'instagram', name: '' },
          { id: 'c2', platform: 'x', name: '' },
        ],
      },
    ],
    posts: ['2026-11-25T21:30:00Z', '2026-11-25T22:30:00Z'].map((slotAt, index) => ({
      id: `p${index}`,
      pageId: 'page',
      pipelineId: 'pipe',
      slotAt,
      publishAt: null,
      state: 'needs_approval',
      channelTimes: [],
      ...(index === 1 && { name: 'Soup' }),
    })),
    slots: [{ pipelineId: 'pipe', at: '2026-11-26T08:00:00Z', channelTimes: [] }],
  }
  const days = { page: PAGE, from: '2026-11-26', until: '2026-11-26', now: NOW }
  const answer = calendarPageAnswer({ ...days, calendar })
  expect(answer.split('\n').slice(4)).toEqual([
    '- Thursday 2026-11-26 00:30: a Post ⟦Soup⟧ (id p1) of the Pipeline ⟦Recipes⟧, Needs approval, on Instagram and X.',
    '- Thursday 2026-11-26 10:00: an open Slot of the Pipeline ⟦Recipes⟧, on Instagram and X, with no Post made for it yet.',
  ])
  const clips = { ...calendar, posts: calendar.posts.map(post => ({ ...post, letGo: true as const })) }
  expect(calendarPageAnswer({ ...days, calendar: clips })).toContain("X. It doesn't go out at this time")
  const unknownZone = {
    ...calendar,
    pages: [{ ...PAGE, timeZone: 'Mars/Base', colour: '', logo: null, access: '' }],
  }
  for (const given of [unknownZone, { ...calendar, pages: [] }]) {
    expect(calendarPageAnswer({ ...days, calendar: given })).toBe(
      'The Calendar has nothing of the Page ⟦Noa cooks⟧.',
    )
  }
})

test('the Library is told as a tree, in English whatever Vellora speaks', () => {
  addWords('he', { '{amount} {unit}': 'גודל', '{names} and {last}': 'וגם' })
  const file = {
    pageId: 'page',
    type: 'image',
    size: 2048,
    filedByAgent: false,
    addedBy: '',
    savedFromPost: null,
  } as const
  const view: LibraryView = {
    folders: [
      { id: 'f1', pageId: 'page', name: 'Soups', isBrand: false },
      { id: 'f2', pageId: 'page', name: 'Hot', isBrand: false, parentId: 'f1' },
      { id: 'f3', pageId: 'page', name: 'Brand', isBrand: true },
    ],
    assets: [
      {
        ...file,
        id: 'a1',
        folderId: 'f2',
        name: 'leek.png',
        addedAt: '2026-11-01T10:00:00Z',
        description: 'Leek',
      },
    ],
    pipelines: [],
  }
  expect(
    spokenIn('he', () => libraryPageAnswer(PAGE, view))
      .split('\n')
      .slice(1),
  ).toEqual([
    'The Library of the Page ⟦Noa cooks⟧: 3 Folders and 1 file.',
    '- Folder ⟦Brand⟧ (the Brand folder; id f3): 0 files',
    '- Folder ⟦Soups⟧ (id f1): 0 files of its own, and 1 more file in the Folders inside it (listed under it)',
    '  - Folder ⟦Hot⟧ (id f2): 1 file',
    '    - ⟦leek.png⟧ (id a1): image, 2 KB, added 2026-11-01, described as ⟦Leek⟧',
  ])
})

test.each([
  [91, 'went out before them'],
  [0, 'Stats has no numbers for it yet'],
])('a Post that went out %i days ago and is not in Stats is told so', (days, sentence) => {
  const out = { ...channel, state: 'published', publishedAt: DAYS_AGO(days) } as const
  expect(postReadAnswer({ ...postSheet, channels: [out] }, table(), NOW)).toContain(sentence)
})

test('a caption that the sheet cuts is told whole beside it', () => {
  const facebook = `${'Bread. '.repeat(400)}\n\n#rye`
  const sheet = { ...postSheet, versions: [{ ...version, captions: { facebook } }] }
  const told = postReadAnswer(sheet, table(), NOW)
  expect(told).toContain(JSON.stringify(`⟦${facebook}⟧`))
  expect(postReadAnswer(postSheet, table(), NOW)).not.toContain('cut below')
})

test('how a Post did is told by platform when it is on more than one', () => {
  const out = {
    ...channel,
    platform: 'tiktok',
    state: 'published',
    publishedAt: DAYS_AGO(1),
    onlyMeUntilAudit: true,
  } as const
  const sheet = { ...postSheet, channels: [out] }
  const one = postReadAnswer(sheet, table(row(DAYS_AGO(1))), NOW).split('\n')
  expect(one.slice(2, 7)).toEqual([
    "It went out Tuesday 2026-11-24 12:00 on the Page's clock (UTC), on TikTok.",
    expect.stringContaining('Its numbers'),
    '- On all its Channels: Views 1.2K, Likes 10, Comments 1, Shares 0, Saves none (⟦TikTok counts no saves.⟧), Engagement rate 5.2%.',
    expect.stringContaining('  - Still counting: '),
    expect.stringContaining('- On TikTok, the Post sheet says: "TikTok only lets'),
  ])
  const story = row(DAYS_AGO(1), { story: true, sharedFromReel: true })
  expect(postReadAnswer(sheet, table(story), NOW)).toContain('  - On TikTok: Views 1.2K')
  expect(postReadAnswer(postSheet, undefined, NOW)).toContain('It has not gone out on any Channel yet')
})
