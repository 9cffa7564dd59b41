import { expect, test } from 'vitest'
import { startTestService } from '../../session/fixtures/test-service.ts'
import { download } from './paid-download.ts'

const NARRATION = { what: 'narration', file: { accepts: /^audio\//i, is: 'audio' } }
const OPTIONS = { stop: new AbortController().signal, retryMs: 1, maxBytes: 20 }

async function downloadFrom(...answers: readonly (readonly [status: number, type: string, body: unknown])[]) {
  const service = await startTestService(() => {
    const [status, type, json] = answers[service.calls.length - 1] ?? answers[answers.length - 1] ?? []
    return { status: status ?? 500, headers: { 'content-type': type ?? '' }, json }
  })
  const bytes = download(NARRATION, { name: 'ElevenLabs' }, `${service.address}/a.mp3`, OPTIONS)
  const answer = await bytes.then(
    got => Buffer.from(got).toString(),
    (error: Error) => error.message,
  )
  return { answer: answer.replace(service.address, 'ORIGIN'), asked: service.calls.length }
}

test('a busy storage is asked three times', async () => {
  expect(await downloadFrom([503, '', 1], [429, '', 1], [200, 'Audio/MPEG', 'tone'])).toEqual({
    answer: '"tone"',
    asked: 3,
  })
  const busy =
    "Vellora could not download the narration. The tool's file storage is busy. Try again in a minute."
  expect(await downloadFrom([500, '', 1])).toEqual({ answer: busy, asked: 3 })
})

test.each([
  [[404, '', 1], /could not find it, so it may have been deleted/],
  [[200, 'text/html', 'x'], 'ORIGIN sent text/html instead of audio.'],
  [[200, 'audio/mpeg', undefined], 'ORIGIN sent an empty file instead of audio.'],
  [
    [200, 'audio/mpeg', 'x'.repeat(30)],
    'ORIGIN sent more than 20 bytes for the narration, which is not one.',
  ],
] satisfies [[number, string, unknown], string | RegExp][])(
  '%j is no narration, and is not asked for again',
  async (answer, why) => {
    const got = await downloadFrom(answer)
    expect(got.answer).toMatch(why)
    expect(got.asked).toBe(1)
  },
)

test('nothing is fetched from an address that is not safe', async () => {
  await expect(
    download(NARRATION, { name: 'ElevenLabs' }, 'http://files.example/a', OPTIONS),
  ).rejects.toThrow(
    "ElevenLabs's address for the narration is not an https address (http://files.example), and Vellora does not use plain http.",
  )
})
