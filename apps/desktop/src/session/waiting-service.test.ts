import { expect, test } from 'vitest'
import type { OnlineAnswer } from './online-service.ts'
import { waitingService } from './waiting-service.ts'

const ANSWER: OnlineAnswer = { kind: 'answer', status: 200, body: {}, retryAfter: null }
const GONE: OnlineAnswer = { kind: 'no_answer', reason: 'refused' }
const GATEWAY: OnlineAnswer = { ...ANSWER, status: 502 }

/** A service that gives these answers to what it is asked, and then only good ones. */
function serviceThatAnswers(...answers: OnlineAnswer[]) {
  let now = 0
  const sent: string[] = []
  const stop = new AbortController()
  const clock = {
    now: () => now,
    wait: async (ms: number) => {
      now += ms
      if (now > 10 * 3_600_000) stop.abort()
    },
  }
  const send = async (method: string, path: string) => {
    sent.push(`${method} ${path}`)
    return answers.shift() ?? ANSWER
  }
  return { ...waitingService({ send }, { clock, signal: stop.signal }), sent, stop }
}

test('a call waits for hours while the service is away, and is then sent again', async () => {
  const { service, presence, sent } = serviceThatAnswers(GONE, ...Array(999).fill(GATEWAY))
  const changes: boolean[] = []
  presence.onChange(isAway => changes.push(isAway))
  expect(await service.send('GET', '/pages')).toBe(ANSWER)
  expect([sent[0], sent.at(-1), changes]).toEqual(['GET /pages', 'GET /pages', [true, false]])
  expect(presence.awayMs()).toBe(999 * 10_000)
  expect([await presence.wasAwaySince(0), await presence.wasAwaySince(1e9)]).toEqual([true, false])
})

test.each([
  ['a POST, which may have arrived', 'POST', [GONE, GONE]],
  ['a call that failed while the service was there', 'GET', [GONE]],
])('the lost answer goes to the caller of %s', async (_, method, answers) => {
  const { service, sent } = serviceThatAnswers(...answers)
  expect(await service.send(method, '/posts')).toBe(GONE)
  expect(sent.filter(call => call.endsWith('/posts'))).toHaveLength(1)
})

test('a stop ends the wait', async () => {
  const { service } = serviceThatAnswers(...Array(9999).fill(GONE))
  expect(await service.send('GET', '/pages')).toBe(GONE)
})
