import { postSheet, version } from '@vellora/records/agent/fixtures/post-sheet.ts'
import { expect, test } from 'vitest'
import { postForOk } from './shown-for-ok.ts'

test('a card shows the words of the Version that it approves, and why a Check failed', () => {
  const passed = { passed: true, reason: null }
  const checks = [passed, passed, passed, passed, { passed: false, reason: 'A hand has six fingers.' }]
  const newer = { ...version, number: 2, captions: { instagram: 'Soup for three' } }
  const versions = [{ ...version, checks }, newer]
  expect(postForOk({ version: 1 }, { ...postSheet, versions })).toEqual({
    texts: [{ label: 'Instagram caption', text: 'Soup for two' }],
    found: ['Agent review: \u2068A hand has six fingers.\u2069'],
  })
})
