import { expect, test } from 'vitest'
import {
  type GrokPlate,
  grokPlateKey,
  grokRequest,
  grokRequestFile,
  isGrokRequestName,
  readGrokAnswer,
} from './grok-plates.ts'
import { readGrokPickUpRefused, readGrokSendRefused } from './grok-refusals.ts'

type Order = Parameters<typeof grokRequest>[0]

const order: Order = {
  reelDate: '2026-10-28',
  postId: '0a1b2c3d-e4f5',
  plates: [
    { prompt: 'a hut, inked', place: 'a hut' },
    { prompt: 'a fox, inked', place: 'a fox', seed: 7, character: true },
  ],
  rules: { suffix: 'in ink', suffixIn: 'in ink, with the fox', reference: 'fox.png' },
}

function asked(change: Partial<Order> = {}) {
  return grokRequest({ ...order, ...change })
}

test('a request lists every plate with its key, its shot and the words for Grok', () => {
  const made = asked()
  expect(made).toEqual({
    ok: true,
    value: {
      request: expect.stringMatching(/^vellora-2026-10-28-0a1b2c3d-[0-9a-f]{6}$/),
      needed_by: '2026-10-28T04:00:00Z',
      plates: [
        { key: grokPlateKey(2000, 'a hut, inked'), shot: 1, prompt: 'a hut. in ink' },
        {
          key: grokPlateKey(7, 'a fox, inked'),
          shot: 2,
          character: true,
          reference: 'fox.png',
          prompt: 'a fox. in ink, with the fox',
        },
      ],
    },
  })
  expect(made.ok && grokRequestFile(made.value).startsWith('{\n  "request": "vellora-')).toBe(true)
})

test('the same plates have the same name, changed ones another', () => {
  const name = (plates: readonly GrokPlate[]) => {
    const made = asked({ plates })
    return made.ok ? made.value.request : made.problems
  }
  expect(name([...order.plates])).toBe(name(order.plates))
  expect(name([{ prompt: 'a hut, inkeD', place: 'a hut' }])).not.toBe(
    name([{ prompt: 'a hut, inked', place: 'a hut' }]),
  )
})

test('all that keeps a request from being made is reported at once', () => {
  expect(asked({ reelDate: '2026-1-5', postId: '0A1b2c3d', plates: [] })).toEqual({
    ok: false,
    problems: [
      'The reel\'s date ("2026-1-5") is not a day written as 2026-10-28, so the request cannot be named.',
      "The Post's id does not start with 8 letters or digits a request can be named after, so the request cannot be named.",
      'The plate list has no plates to ask Grok for.',
    ],
  })
  const plate = { prompt: 'a hut', place: 'a hut' }
  expect(asked({ plates: [plate, { prompt: 'a hut' }, { ...plate, place: ' ' }] })).toEqual({
    ok: false,
    problems: [
      "Plates 2, 3 have no place to ask Grok for: the visual script is from before Vellora kept each plate's place. Make the Visual script step again.",
    ],
  })
})

test.each([
  ['vellora-2026-10-28', true],
  ['vellora-2026-10-28-0a1b2c3d-0a1b2c', true],
  ['vellora-2026-10-28-0a1b2c3d', false],
  ['vellora-2026-10-28\n', false],
])('%j names a request: %s', (name, isName) => {
  expect(isGrokRequestName(name)).toBe(isName)
})

test('an answer is read only for the request that was sent', () => {
  const kept = { request: 'vellora-2026-10-28', via: 'fox/plates', commit: '0a1b2c3', outcome: 'created' }
  const sentAt = '2026-10-27T12:00:00Z'
  const body = { ...kept, sentAt, state: 'waiting_for_grok_plates', again: 'true', lateUntil: 'soon' }
  expect(readGrokAnswer(body, kept.request)).toEqual({ ok: true, value: { ...kept, sentAt, again: false } })
  expect(readGrokAnswer({ ...body, via: 'fox', state: 'creating' }, 'vellora-2026-10-29')).toEqual({
    ok: false,
    problems: [
      "The online service's answer is for another request.",
      "The online service's answer does not say the Post waits for Grok's plates.",
      "The online service's answer names no repository.",
    ],
  })
})

test('another request keeps plates from being collected, not from being sent', () => {
  expect(readGrokPickUpRefused({ error: 'other_request' })).toBe('other_request')
  expect(readGrokSendRefused({ error: 'other_request' })).toBeNull()
  expect(readGrokSendRefused({ error: 'not_making', state: 'gone' })).toEqual({
    refusal: 'not_making',
    state: null,
  })
})
