import { expect, test } from 'vitest'
import { readTiktokCreatorAnswer } from '../post-sheet/changes/tiktok-choices-answers.ts'
import { readSheetCreatorInfo, readSheetTiktok, readTiktokChoices } from './tiktok-choices.ts'

const choices = {
  privacy: null,
  allowComment: true,
  allowDuet: false,
  allowStitch: false,
  yourBrand: false,
  brandedContent: false,
}
const creator = {
  username: '',
  nickname: '',
  privacyOptions: ['SELF_ONLY', 'SELF_ONLY', 'PUBLIC_TO_EVERYONE'],
  commentDisabled: false,
  duetDisabled: true,
  stitchDisabled: true,
  maxVideoSeconds: 600,
}

test('every TikTok choice that is missing or wrong is reported', () => {
  expect(readTiktokChoices(choices)).toEqual({ ok: true, value: choices })
  expect(
    readTiktokChoices({ ...choices, privacy: undefined, allowDuet: 'no', yourBrand: undefined }),
  ).toEqual({
    ok: false,
    problems: [
      "Who can see it is not one of TikTok's levels.",
      'Duet is neither on nor off.',
      'Your brand is neither on nor off.',
    ],
  })
})

test('one Channel with unreadable choices hides the TikTok part of a sheet', () => {
  const channel = { channelId: 'c1', choices, picked: false }
  const tiktok = { posting: 'direct_post', rule: 'ask', aiMadeLabel: true, channels: [channel] }
  expect(readSheetTiktok(tiktok)).toEqual(tiktok)
  expect(readSheetTiktok({ ...tiktok, channels: [channel, { ...channel, choices: {} }] })).toBeUndefined()
})

test("an account's levels are listed once each, and there is at least one", () => {
  expect(readSheetCreatorInfo(creator)?.privacyOptions).toEqual(['SELF_ONLY', 'PUBLIC_TO_EVERYONE'])
  expect(readSheetCreatorInfo({ ...creator, privacyOptions: [] })).toBeUndefined()
})

test.each([
  [{ problem: 'Too many posts.', blocked: false }, true],
  [{ problem: '', blocked: false }, false],
  [{ creator: null, problem: 'Too many posts.', blocked: true }, false],
  [{ creator }, true],
])('the answer about an account %j reads: %s', (body, reads) => {
  expect(readTiktokCreatorAnswer(body) !== undefined).toBe(reads)
})
