import { expect, test } from 'vitest'
import { isCaptionProblem, type StuckCard, stuckCard } from './stuck-card.ts'
import type { VersionCheck } from './version-checks.ts'
import type { PostSheetFix } from './version-next-steps.ts'

const passed: VersionCheck = { passed: true, reason: null }
const avoided = 'The Post uses a word the Pipeline avoids: "cheap" (in the caption and hashtags).'
const fix: PostSheetFix = {
  why: 'fixes_used_up',
  voice: false,
  reason: null,
  problems: [{ check: 4, problem: avoided, where: null }],
  started: false,
}
const card = (checks: readonly VersionCheck[] | null, waiting: PostSheetFix | null) =>
  stuckCard({ state: 'needs_approval', checks, fix: waiting })

test.each([
  [4, avoided, true],
  [4, 'The Post uses words the Pipeline avoids: "a" (in the caption), "b" (in the title).', false],
  [4, 'The Post uses a word the Pipeline avoids: "cheap".', false],
  [4, 'The Credit is missing: the YouTube description does not name Noa.', true],
  [4, 'The Credit is missing: the video does not name Noa.', false],
  [3, avoided, false],
])('Check %d with "%s" is about the caption: %s', (check, problem, isCaption) => {
  expect(isCaptionProblem(check, problem)).toBe(isCaption)
})

test('what stands in the caption is mended there, whoever makes the Post', () => {
  expect(card(null, { ...fix, maker: 'gone' })).toMatchObject<Partial<StuckCard>>({
    title: 'One thing left for you',
    line: `${avoided} Vellora wrote it again 2 times and it came back.`,
    action: { kind: 'caption', label: 'Open the caption' },
    note: null,
  })
})

test('Checks that a fix does not cover are left too, but not those that did not run', () => {
  const checks = [
    passed,
    { passed: false, reason: 'The video is dark' },
    { ...passed, notRun: true as const },
    { passed: false, reason: avoided },
    { passed: false, reason: null },
  ]
  expect(card(checks, { ...fix, why: 'no_time', voice: true, maker: 'other' })).toEqual({
    title: '3 things left for you',
    left: 3,
    things: [avoided, 'The video is dark.', 'The agent reviewed sample frames against the brief.'],
    line: `${avoided} The video is dark. The agent reviewed sample frames against the brief. Vellora has a fix ready but there wasn't time to make it before the Post's time. Fixing it uses more ElevenLabs credits.`,
    action: null,
    note: 'Only its Maker can fix it, on their computer.',
  })
})

test('there is no card when nothing is left or the fix is being made', () => {
  expect(card([passed, passed], null)).toBeNull()
  expect(card([{ passed: false, reason: 'Dark.' }], { ...fix, started: true })).toBeNull()
})
