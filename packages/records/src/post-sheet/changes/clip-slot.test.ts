import { expect, test } from 'vitest'
import { CLIP_NO_FREE_SLOT_LINE, readClipApproveRefusal, waitsForFreeSlot } from './clip-slot.ts'

test.each([
  [{ state: 'creating' }, true],
  [{ state: 'failed', failure: {} }, true],
  [{ state: 'failed' }, false],
  [{ state: 'scheduled' }, false],
] as const)('whether a Clip Post that is %j has no Slot yet', (post, waits) => {
  expect(waitsForFreeSlot({ clip: {}, ...post })).toBe(waits)
})

test.each([
  [
    { error: 'no_free_slot', text: '  ' },
    { kind: 'no_free_slot', text: CLIP_NO_FREE_SLOT_LINE },
  ],
  [
    { error: 'credit_missing', platforms: ['tiktok', 'vine', 'instagram'] },
    {
      kind: 'credit_missing',
      platforms: ['tiktok', 'instagram'],
      creator: '',
      text: 'The Credit is missing: the TikTok and Instagram caption does not name the Creator. Put the name back, or approve anyway.',
    },
  ],
  [{ error: 'not_waiting' }, null],
])('the refusal %j reads as %j', (body, refusal) => {
  expect(readClipApproveRefusal(body)).toEqual(refusal)
})
