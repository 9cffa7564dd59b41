/*
 * Covers the two ways a Model and effort come in: stored values, which are repaired field by
 * field, and a typed change, which is refused with its problems.
 */
import { expect, test } from 'vitest'
import { checkModelAndEffortChange, parseAiAccount, parseAiDefaults } from './ai-accounts.ts'

test('stored defaults fall back field by field', () => {
  // Claude's old id is renamed and its "max" stays, while Codex offers neither "opus" nor "max"
  // and gets its defaults for both.
  const stored = {
    account: 'codex',
    choices: {
      claude: { model: 'claude-fable-5-1', effort: 'max' },
      codex: { model: 'opus', effort: 'max' },
    },
  }
  expect(parseAiDefaults(stored)).toEqual({
    account: 'codex',
    choices: {
      claude: { model: 'claude-fable-5-2', effort: 'max' },
      codex: { model: 'gpt-5-codex', effort: 'high' },
    },
  })
  expect(parseAiDefaults({ choices: { claude: { model: 'gpt-5-codex' } } }).choices.claude).toEqual({
    model: 'opus',
    effort: 'high',
  })
})

test.each([
  ['claude', { model: 'haiku' }, { ok: true, value: { model: 'haiku' } }],
  ['claude', { model: 'claude-fable-5-1' }, ['That is not a Model Claude offers.']],
  [
    'codex',
    { model: 7, effort: 'max' },
    ['That is not a Model Codex offers.', 'That is not an effort Codex offers.'],
  ],
  ['codex', null, ['Pick a Model or an effort to keep.']],
  ['gpt', {}, ['"gpt" is not an AI Account. The AI Accounts are claude and codex.']],
])('on %s the change %j is answered with %j', (account, typed, expected) => {
  // An array in the expected column stands for the problems of a refusal. The old id
  // "claude-fable-5-1" is refused here, because renaming applies to stored values and not to typed
  // ones.
  expect(checkModelAndEffortChange(account, typed)).toEqual(
    Array.isArray(expected) ? { ok: false, problems: expected } : expected,
  )
})

test('a missing account is named as missing', () => {
  expect(parseAiAccount(undefined)).toMatchObject({ problems: [expect.stringMatching(/^missing is not/)] })
})
