/*
 * These tests drive the calls in three steps: raw arguments are read into a call, the chat's Page
 * is filled in where the call may take it, and the call is decided against the Member's Pages.
 * Wrong input is tested at the reading step, while access, missing Pages and planning are tested
 * on the final decision. Two helpers chain the steps, so a test that needs a decision states only
 * the tool, its arguments and the Pages.
 */
import { expect, test } from 'vitest'
import {
  type AgentToolCall,
  agentCallNamesPage,
  askAsMaker,
  decideAgentToolCall,
  onChatPage,
  readAgentToolCall,
} from './agent-tool-calls.ts'

/**
 * Each Page's id is also the Member's access on it, so a test picks a role by naming the Page:
 * `page: 'viewer'` asks as a Viewer.
 */
const PAGES = (['viewer', 'editor', 'manager'] as const).map(access => ({
  id: access,
  name: `${access}'s Page`,
  access,
}))

/**
 * Throws on a wrong call, so a test that expects a good one fails with the problems as its
 * message.
 */
function callOf(tool: string, args: unknown): AgentToolCall {
  const read = readAgentToolCall(tool, args)
  if (!read.ok) throw new Error(read.problems.join(' '))
  return read.value
}

/**
 * The chat's Page is filled in before the decision, because deciding looks only at the Page the
 * call carries.
 */
function decide(tool: string, args: unknown, chatPage?: string, pages = PAGES) {
  return decideAgentToolCall(onChatPage(callOf(tool, args), chatPage), pages, 'en')
}

// A null `days` counts as not given, while '028' is given but has three digits, so the two get
// different answers. Names of reads are compared untrimmed, which is why the leading space in '
// read_stats' fails.
test.each([
  ['stats', { read: 'read_stats', page: 'p', days: '028' }, 'Stats has the last 7, 28 or 90 days'],
  ['stats', { read: 'read_stats', page: 'p', days: null }, 'The read read_stats takes days.'],
  ['stats', { read: ' read_stats', page: 'p', days: 7 }, 'The stats tool has no read  read_stats.'],
  ['calendar', { read: 'read_calendar', from: '2026-11-16' }, 'takes page and until.'],
  ['calendar', { read: 'read_stats' }, 'The calendar tool has no read read_stats.'],
  ['posts', { read: 'read_tiktok_allows' }, 'The posts tool has no read read_tiktok_allows.'],
  ['toString', {}, 'Vellora has no tool toString.'],
  ['library', null, 'has no read of that name.'],
  ['ask_to_do', { action: ' ' }, 'Name the action to ask for.'],
])('%s with %j is a wrong call', (tool, args, problem) => {
  const read = readAgentToolCall(tool, args)
  expect(read.ok ? '' : read.problems.join(' ')).toContain(problem)
})

// Both ends count: 2026-11-16 plus 41 days is 2026-12-27, the 42nd and last day allowed, and one
// day more is refused.
test.each([
  ['2026-11-16', '2026-12-27', undefined],
  ['2026-11-16', '2026-12-28', 'The Calendar is read 42 days at a time at most.'],
  ['2026-11-16', '2026-11-15', 'until is before from.'],
  ['2026-02-30', '2026-03-01', 'Give from and until as days, such as 2026-11-16.'],
])('the Calendar from %s until %s', (from, until, problem) => {
  const read = readAgentToolCall('calendar', { read: 'read_calendar', page: 'p', from, until })
  expect(read.ok ? undefined : read.problems[0]).toBe(problem)
})

test('a read keeps only what it takes', () => {
  // `list_pages` takes no input, so the foreign Page is dropped on reading. Had it been kept, the
  // decision would be that it is not one of the Member's Pages.
  const call = callOf('library', { read: 'list_pages', page: 'stranger' })
  expect(agentCallNamesPage(call)).toBe(false)
  expect(decide('library', { read: 'list_pages', page: 'stranger' })).toMatchObject({
    run: { action: { name: 'list_pages' } },
  })
  expect(callOf('stats', { read: 'read_stats', page: ' p ', days: '28', post: 'x' })).toEqual({
    kind: 'read',
    action: expect.objectContaining({ name: 'read_stats' }),
    page: 'p',
    days: 28,
  })
})

// The marks are taken out at any depth: inside a sentence, and in rows and lists nested under
// `set`. The rows must come out as a 'change', since inputs that fail their check would come out
// as an 'ask'.
test('the marks of what was quoted never come into a change', () => {
  const caption = { post: 'p1', version: 1, platform: 'instagram', caption: '⟦Two trays\n\n#bread⟧ #rye' }
  const rows = [{ period: '⟦week⟧', days: ['⟦mon⟧'], time: '⟦08:00⟧' }]
  const asked = (action: string, given: object) => callOf('ask_to_do', { action, page: 'p', ...given })
  expect(asked('edit_caption', caption)).toMatchObject({ asked: { caption: 'Two trays\n\n#bread #rye' } })
  expect(asked('save_cadence', { pipeline: 'pipe', set: { cadence: rows } })).toMatchObject({
    kind: 'change',
  })
})

const NAME_THE_PAGE = /^Name the Page it is on/
// The order of the checks decides which text comes back. An unknown Page is reported before
// anything about the action, and a Maker's change with wrong inputs reports those inputs even on a
// Viewer's Page.
test.each([
  ['a read, without a Page', { action: 'read_stats' }, NAME_THE_PAGE],
  ['a read', { action: 'read_stats', page: 'editor' }, /^That is a read: ask the stats tool/],
  [
    'a read of no tool',
    { action: 'read_stats_posts', page: 'editor' },
    /^Vellora cannot do that for the agent yet/,
  ],
  ["another's Page", { action: 'pause_pipeline', pipeline: 'x', page: 'other' }, /^That is not one of the/],
  ['planning, without a Page', { action: 'make_pipeline' }, NAME_THE_PAGE],
  ["a Maker's change, put wrongly", { action: 'fix_post', page: 'viewer' }, /fix_post takes/],
])('%s is answered as a wrong call', (_, args, text) => {
  expect(decide('ask_to_do', args)).toEqual({ answer: { text: expect.stringMatching(text), isError: true } })
})

test.each([
  ['a Viewer who plans', { action: 'make_pipeline', page: 'viewer' }, 'access', 'members'],
  ['what only the screens do yet', { action: 'rename_asset', page: 'editor' }, 'not_moved_yet', 'library'],
  ['what is never done', { action: 'sign_out' }, 'never', 'settings'],
  ['what is on no list', { action: 'something_else' }, 'unknown', undefined],
])('%s is refused, and the Member is shown where', (_, args, why, screen) => {
  const decision = decide('ask_to_do', args)
  if (!('answer' in decision)) throw new Error('it was not refused')
  expect(decision.answer.isError).toBe(false)
  // `screen` is compared only where the row names one, so the 'unknown' row makes no claim about
  // it.
  expect(decision.refused).toMatchObject({ why, ...(screen && { screen }) })
  // A lack of access opens no screen, so the agent must not be told that one was opened.
  expect(decision.answer.text.includes('already opened the screen')).toBe(
    why === 'never' || why === 'not_moved_yet',
  )
})

test("the agent reads a Page's name quoted, and the Member as it is", () => {
  const decision = decide('page', { read: 'read_page', page: 'viewer' })
  expect(decision).toMatchObject({
    answer: { text: expect.stringContaining("on ⟦viewer's Page⟧.") },
    refused: { sentence: expect.stringContaining("on viewer's Page."), page: 'viewer' },
  })
})

// The Page of the chat serves both a prepared change and planning. Without it, the same pause is
// answered with a request to name the Page.
test('a change is prepared on its Page, or else on the one of the chat', () => {
  const pause = { action: 'pause_pipeline', pipeline: 'pipe' }
  expect(decide('ask_to_do', pause, 'editor')).toMatchObject({ change: { page: { id: 'editor' } } })
  expect(decide('ask_to_do', pause)).toMatchObject({ answer: { text: expect.stringMatching(NAME_THE_PAGE) } })
  expect(decide('ask_to_do', { action: 'make_pipeline' }, 'editor')).toMatchObject({
    planning: { pageId: 'editor', pageName: "editor's Page" },
  })
})

test("the Member's own change needs any Page to stand under", () => {
  const install = { action: 'install_addon', addon: 'blender' }
  // No Page is named, so the card goes under the first of the Member's Pages, here the Viewer's.
  expect(decide('ask_to_do', install)).toMatchObject({ change: { page: { id: 'viewer' } } })
  expect(decide('ask_to_do', install, undefined, [])).toMatchObject({
    answer: { text: expect.stringContaining('they have none yet') },
  })
})

// A Viewer's `ok_cost` still becomes a change, since the decision does not check a Maker's action.
// The refusal comes from `askAsMaker`, once it is told that the Member is not the Maker.
test('whether the Member is the Maker is weighed when the card is prepared', () => {
  const page = { id: 'editor', name: 'Noa', access: 'editor' } as const
  expect(decide('ask_to_do', { action: 'ok_cost', post: 'p1', page: 'viewer' })).toHaveProperty('change')
  expect(askAsMaker('ok_cost', page, true, 'en')).toBeUndefined()
  expect(askAsMaker('ok_cost', page, false, 'en')?.refused.sentence).toContain("is for the Post's Maker.")
})
