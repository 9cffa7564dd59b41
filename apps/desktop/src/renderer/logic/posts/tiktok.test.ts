/*
 * Pins down what stops a Post with a TikTok Channel, how the sheet shows that Channel, and which
 * choices get saved. The cases share one stored entry, for Channel `c1`, and change just the
 * fields they are about. `stateWith` builds the sheet's side, a draft and the account's answer
 * under that same id, which the functions under test then compare with the stored entry.
 */
import { channel } from '@vellora/records/agent/fixtures/post-sheet.ts'
import type { PostChannel } from '@vellora/records/posts/post-channels.ts'
import { TRIAL_POST_SLOT } from '@vellora/records/posts/post-slot.ts'
import {
  type SheetTiktok,
  TIKTOK_PRIVACY_LEVELS,
  type TiktokCreatorInfo,
} from '@vellora/records/posts/tiktok-choices.ts'
import { expect, test } from 'vitest'
import {
  type TiktokCreator,
  type TiktokInHand,
  tiktokApproveProblem,
  tiktokEdits,
  tiktokEntries,
  tiktokProblem,
} from './tiktok.ts'

const CHOICES = {
  privacy: 'PUBLIC_TO_EVERYONE',
  allowComment: true,
  allowDuet: true,
  allowStitch: true,
  yourBrand: false,
  brandedContent: false,
} as const
/**
 * Equals what `savedInHand` makes of `CHOICES` under the preset rule, so a draft without changes
 * counts as nothing to save.
 */
const IN_HAND: TiktokInHand = { ...CHOICES, commercialOn: false }
const BRANDED = { commercialOn: true, brandedContent: true }
const TIKTOK: SheetTiktok = {
  posting: 'direct_post',
  rule: 'preset',
  aiMadeLabel: true,
  channels: [{ channelId: 'c1', choices: CHOICES, picked: false }],
}
/**
 * With `picked` false, this rule makes the stored level count as not chosen.
 */
const ASKS: SheetTiktok = { ...TIKTOK, rule: 'ask' }
/**
 * The id comes from the shared fixture and has to be `c1`, or `tiktokEntries` would find no
 * Channel for the stored entry.
 */
const CHANNEL: PostChannel = { ...channel, platform: 'tiktok', name: 'bakes' }
const POST = {
  tiktok: TIKTOK,
  slotAt: '2026-03-10T14:00:00.000Z',
  state: 'needs_approval',
  access: 'editor',
  channels: [CHANNEL],
} as const

function account(privacyOptions: TiktokCreatorInfo['privacyOptions'] = TIKTOK_PRIVACY_LEVELS): TiktokCreator {
  const allowed = { commentDisabled: false, duetDisabled: false, stitchDisabled: false }
  return {
    kind: 'ready',
    info: { username: 'b', nickname: 'B', privacyOptions, maxVideoSeconds: 61, ...allowed },
  }
}

/**
 * An undefined draft leaves the map empty, as `new Map(undefined)` does, while `{}` puts in a
 * draft equal to the stored choices. The last test relies on that difference.
 */
const stateWith = (draft: Partial<TiktokInHand> | undefined, creator = account()) => ({
  drafts: new Map(draft && [['c1', { ...IN_HAND, ...draft }]]),
  creators: new Map([['c1', creator]]),
})

// The account allows 61 seconds: 61.4 rounds to 61 and passes, 61.5 rounds to 62 and does not. The
// blocked row also lacks a level, which shows that the block is reported first. In the last row
// the public level would be narrowed to `SELF_ONLY`, so branded content is refused there too.
test.each<[string | undefined, Partial<TiktokInHand>, TiktokCreator, number]>([
  [undefined, {}, account(), 61.4],
  ['too_long', {}, account(), 61.5],
  ['blocked', { privacy: null }, { kind: 'blocked', text: 'No.' }, 6],
  ['pick', { privacy: null }, account(), 6],
  ['commercial', { commercialOn: true }, account(), 6],
  [undefined, { commercialOn: true, yourBrand: true, privacy: 'SELF_ONLY' }, account(), 6],
  ['branded_private', { ...BRANDED, privacy: 'SELF_ONLY' }, account(), 6],
  ['branded_private', BRANDED, account(['SELF_ONLY']), 6],
])('the problem is %s for %o', (kind, draft, creator, seconds) => {
  expect(tiktokProblem({ ...IN_HAND, ...draft }, creator, seconds, true)?.kind).toBe(kind)
})

// `isChanging` returns false throughout, so a form appears here only because a pick is needed.
test.each([
  [{}, ['summary']],
  [{ tiktok: ASKS }, ['form']],
  [{ tiktok: ASKS, access: 'viewer' }, ['summary_readonly']],
  [{ tiktok: { ...ASKS, posting: 'inbox_draft' } }, ['draft']],
  [{ slotAt: TRIAL_POST_SLOT }, []],
  [{ channels: [] }, []],
] as const)('a Post with %o shows its TikTok Channel as %o', (post, kinds) => {
  expect(tiktokEntries({ ...POST, ...post }, () => false).map(({ kind }) => kind)).toEqual(kinds)
})

test('choices as stored, or of an unticked Channel, are not saved', () => {
  expect(tiktokEdits(TIKTOK, stateWith({}), 6, true).changed).toBe(false)
  // The draft does differ from the stored choices; it is the unticked Channel that keeps it from
  // being saved.
  expect(
    tiktokEdits(TIKTOK, stateWith({ allowDuet: false }), 6, true, [{ ...CHANNEL, included: false }]).changed,
  ).toBe(false)
})

test('a level that the account lacks is saved as its narrowest, never a wider one', () => {
  const state = stateWith({ privacy: 'FOLLOWER_OF_CREATOR' }, account(['PUBLIC_TO_EVERYONE', 'SELF_ONLY']))
  expect(tiktokEdits(TIKTOK, state, 6, true).edits).toEqual([
    { channelId: 'c1', choices: { ...CHOICES, privacy: 'SELF_ONLY' } },
  ])
})

test('where each Post is asked for, approving waits for a pick, and picking the preset level saves it', () => {
  const post = { ...POST, tiktok: ASKS }
  expect(tiktokApproveProblem(post, stateWith(undefined), 6)).toBe(
    'Pick who can see it on TikTok to approve.',
  )
  // The draft has the same public level as the stored entry. It still counts as a change, because
  // under this rule the stored level reads as null until somebody picks.
  expect(tiktokApproveProblem(post, stateWith({}), 6)).toBeNull()
  expect(tiktokEdits(ASKS, stateWith({}), 6, true).edits).toHaveLength(1)
})
