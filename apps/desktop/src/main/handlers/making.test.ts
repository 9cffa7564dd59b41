import { expect, test, vi } from 'vitest'
import { MAKING_CHANNELS, POST_MAKING_CHANNELS } from '../../making/window-calls.ts'
import { askHandlers } from '../fixtures/ask-handlers.ts'
import { makingHandlers, postMakingHandlers } from './making.ts'

test.each([
  ['pickUp', [7], "That is not a Post of Vellora's."],
  ['pickUp', ['post', 'continue'], 'That is not a way to take a Post over.'],
  ['makeTrial', ['page', '../other'], "That is not a Pipeline of Vellora's."],
  ['pickUp', ['post'], 'so it cannot pick the Post up.'],
  ['makeTrial', ['page', 'pipeline', 'poem'], 'so it cannot make the test reel.'],
  ['stopTrial', ['page', 'pipeline', 'story'], 'so it cannot stop the test Story.'],
] as const)(
  'in a build without an online service, %s of %j is refused in words',
  async (verb, args, sentence) => {
    const answer = await askHandlers(makingHandlers(undefined))(MAKING_CHANNELS[verb], ...args)
    expect(answer).toEqual({ ok: false, message: expect.stringContaining(sentence), retryable: false })
  },
)

test.each([
  ['../post', 1],
  ['post', 0],
  ['post', 1.5],
  ['post', '1'],
])('no step list is read for the Post %j in Version %j', async (postId, version) => {
  const read = vi.fn()
  const ask = askHandlers(postMakingHandlers({ read }))
  expect([
    await ask(POST_MAKING_CHANNELS.read, 'page', 'pipeline', postId, version),
    read.mock.calls,
  ]).toEqual([null, []])
})
