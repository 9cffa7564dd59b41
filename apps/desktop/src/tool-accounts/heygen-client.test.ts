/*
 * Gives the client prepared answers through its `fetch` option, so no request leaves the test. The
 * first table checks which marks each failure carries and that the text "secret" does not reach
 * the log's words. The second checks that an unfit base address is refused as soon as the client
 * is made.
 */
import { expect, test } from 'vitest'
import { describeFailure } from '../session/describe-failure.ts'
import { heygenClient } from './heygen-client.ts'

/**
 * The message holds the same text as the key, so one search finds a leak of either.
 */
const refusal = (status: number, code: string) =>
  Response.json({ error: { code, message: 'secret' } }, { status })
const busy = (retryAfter: string) =>
  new Response(null, { status: 429, headers: { 'retry-after': retryAfter } })

// A wait of 900 seconds is cut to 600, which is 600,000 ms, and a date gives no wait at all. A 403
// without a code counts against the key, while one with an unlisted code is a refusal of the
// order.
test.each([
  [refusal(403, 'forbidden'), { signInRefused: true, mayHaveRun: false }],
  [new Response(null, { status: 403 }), { signInRefused: true }],
  [refusal(403, 'not_allowed'), { signInRefused: false, refusedByTool: true, retryable: false }],
  [refusal(400, 'has a space'), { detail: 'POST /v3/videos answered 400.' }],
  [busy('900'), { retryAfterMs: 600_000, retryable: true, mayHaveRun: false }],
  [busy('2.5'), { retryAfterMs: 2500 }],
  [busy('Wed, 21 Oct 2026 07:28:00 GMT'), { retryAfterMs: undefined }],
  [refusal(502, 'down'), { mayHaveRun: true, retryable: true }],
  [new Response(''), { mayHaveRun: true, retryable: false, status: 200 }],
  [Response.json({ data: {} }), { mayHaveRun: true, retryable: false, status: undefined }],
  [
    new TypeError('"secret" is no header value'),
    { mayHaveRun: true, detail: 'No answer to POST /v3/videos (TypeError).' },
  ],
])('an order that fails says whether it may have run, and holds no secret (%#)', async (answer, marks) => {
  // An Error in the table stands for a request that got no answer.
  const fetch = () => (answer instanceof Error ? Promise.reject(answer) : Promise.resolve(answer))
  const error = await heygenClient({ key: 'secret', fetch })
    .createVideo({}, 'once')
    .catch(error => error)
  expect(error).toMatchObject(marks)
  expect(describeFailure(error)).not.toContain('secret')
})

// `[::1]` is a loopback address too, but plain HTTP is allowed for two host names only, and it is
// not one of them.
test.each(['http://api.example', 'http://[::1]:9', 'nowhere'])('the key is not sent to %s', baseUrl => {
  expect(() => heygenClient({ key: 'secret', baseUrl })).toThrow(
    'The HeyGen key is only sent to an HTTPS address.',
  )
})
