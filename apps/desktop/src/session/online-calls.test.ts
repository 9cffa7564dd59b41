import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { expect, test } from 'vitest'
import { LibraryCacheError } from './library-cache-error.ts'
import { onlineCalls } from './online-calls.ts'

function move(status: number, error?: string) {
  const answer = { kind: 'answer', status, body: { error }, retryAfter: '30' } as const
  const dependencies = { service: { send: async () => answer }, vault: { get: async () => 'abc' } }
  const shared = { forbidden: 'Only an Editor can', refusals: { 404: 'It is gone.', 409: 'Never said.' } }
  return onlineCalls(dependencies, shared).send({
    method: 'POST',
    path: '/move',
    what: 'move it',
    reads: [422, '409 full'],
    refusals: {
      400: body => (fieldsOf(body).error === 'past' ? 'That day is over.' : undefined),
      '403 not_maker': 'It is not yours.',
      '404 no_folder': 'The Folder is gone.',
      409: 'It changed meanwhile.',
      '409 used': 'It is in use.',
      429: (_, { retryAfter }) => new LibraryCacheError(`Wait ${retryAfter} seconds.`, true),
    },
    otherwise: (_, other) => (other.status === 413 ? 'It is too big.' : undefined),
  })
}

test.each([
  [409, 'used', 'It is in use.', false],
  [409, 'other', 'It changed meanwhile.', false],
  [404, 'no_folder', 'The Folder is gone.', false],
  [404, 'other', 'It is gone.', false],
  [403, 'not_maker', 'It is not yours.', false],
  [403, 'other', 'Only an Editor can, so Vellora cannot move it.', false],
  [400, 'past', 'That day is over.', false],
  [400, 'other', /^Vellora could not move it\. The online service did not accept that\./, false],
  [413, undefined, 'It is too big.', false],
  [429, undefined, 'Wait 30 seconds.', true],
  [503, 'used', /^Vellora could not move it\. .* is busy\./, true],
])('a refusal of %i "%s" has the words nearest to it', async (status, error, message, retryable) => {
  const failure = await move(status, error).catch((thrown: unknown) => thrown)
  expect(failure).toMatchObject({ message: expect.stringMatching(message), retryable })
})

test.each([
  [200, undefined],
  [422, 'other'],
  [409, 'full'],
])('an answer of %i "%s" comes back to a call that reads it', async (status, error) => {
  expect(await move(status, error)).toMatchObject({ status })
})
