import { expect, test } from 'vitest'
import { autopilotOkOf, costRaisedText, costToCompare, readAutopilotOk } from './autopilot-cost.ts'

test.each([
  [
    { higgsfield: 37.50000004, withFixes: true },
    { higgsfield: 37.5, withFixes: true },
  ],
  [{ elevenlabs: 0 }, { elevenlabs: 0 }],
  [{}, {}],
  [{ higgsfield: 37.5, withFixes: false }, undefined],
  [
    { heygen: 5, overCaps: { heygen: 4 } },
    { heygen: 5, overCaps: { heygen: 4 } },
  ],
  [{ heygen: 5, overCaps: { elevenlabs: 4 } }, undefined],
  [{ heygen: -1 }, undefined],
  [{ heygen: '1' }, undefined],
  [{ canva: 1 }, undefined],
  [{ heygen: 1e308 }, undefined],
])('the OK %o reads as %o', (stored, ok) => {
  expect(readAutopilotOk(stored)).toEqual(ok)
})

test('an OK from a receipt is held against the cost with fixes', () => {
  const ok = autopilotOkOf(
    [
      { tool: 'heygen', need: 1 },
      { tool: 'higgsfield', need: 0.1 + 0.2 },
      { tool: 'heygen', need: 2 },
    ],
    { withFixes: true },
  )
  expect(ok).toEqual({ higgsfield: 0.3, heygen: 2, withFixes: true })
  const now = { all: { heygen: 3 }, making: { heygen: 2 }, overCaps: [] }
  expect(costToCompare(ok, now)).toBe(now.all)
  expect(costToCompare({ heygen: 2 }, now)).toBe(now.making)
})

test('only what rose is said, with what it cost before', () => {
  const ok = { higgsfield: 37.5, heygen: 3 }
  expect(costRaisedText(ok, { higgsfield: 37.5000004, heygen: 1 })).toBeNull()
  expect(costRaisedText(ok, { higgsfield: 40, elevenlabs: 1100 })).toBe(
    'A Post costs more than you said OK to: Higgsfield was 37.5 credits a Post and is now 40 credits; ElevenLabs was not paid for a Post and is now 1,100 credits. Autopilot makes no more Posts until you say OK to the new cost.',
  )
  expect(costRaisedText(ok, { heygen: 3.5 }, 'evening')).toBe(
    'A Post costs more than you said OK to: HeyGen was $3 a Post and is now $3.50. Nothing is picked up at 21:00 until you say OK to the new cost.',
  )
})
