/*
 * Checks which kind of accounts bar a set of statuses leads to, including no bar at all when
 * nothing is connected.
 */
import type { AiAccountStatuses } from '@vellora/records/accounts/ai-account-status.ts'
import { expect, test } from 'vitest'
import { accountsStatusBar } from './connections.ts'

const connected = { state: 'connected' } as const
const signedOut = { state: 'signed_out' } as const

test.each<[AiAccountStatuses, string | undefined]>([
  [{ claude: signedOut, codex: signedOut }, undefined],
  [{ claude: connected, codex: signedOut }, 'all_set'],
  // No steps are made on Codex for now.
  [{ claude: signedOut, codex: connected }, 'needs'],
])('%o is told as %s', (statuses, kind) => {
  expect(accountsStatusBar(statuses)?.kind).toBe(kind)
})

// The connected ElevenLabs account counts as having begun, and that is what raises the need for
// Claude. With everything signed out there would be no bar.
test('a paid tool alone does not make a computer ready for Posts', () => {
  const tools = {
    ...{ higgsfield: signedOut, elevenlabs: connected, heygen: signedOut, canva: signedOut },
    ...{ fal: signedOut, recraft: signedOut, runway: signedOut },
  }
  expect(accountsStatusBar({ claude: signedOut, codex: signedOut }, tools)).toMatchObject({
    needs: [{ account: { kind: 'ai', account: 'claude' }, fix: 'sign_in' }],
  })
})
