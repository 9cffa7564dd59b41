import { expect, test } from 'vitest'
import {
  readSpeechEstimate,
  readSpeechJob,
  readSpeechStatus,
  speechJobInEstimate,
} from './elevenlabs-speech.ts'

test.each<[unknown, object | string]>([
  [{ estimate: { credits: 0, estimated_runtime_seconds: 3600 } }, { credits: 0, runtimeMs: 3_600_000 }],
  [{ estimate: { credits: 2.5, estimated_runtime_seconds: 3601 } }, { credits: 2.5 }],
  [
    { estimate: { credits: '3' } },
    "ElevenLabs' price had no estimate.credits (only estimate), so Vellora did not make the call.",
  ],
  [
    {
      estimate: { credits: 3, node_errors: [{ code: 'x'.repeat(300) }] },
      node_errors: ['Too long', { message: 'No voice' }],
    },
    `ElevenLabs says the narration cannot be made: Too long; No voice; {"code":"${'x'.repeat(191)}....`,
  ],
  [[], "ElevenLabs' price was something that is not an object (object), with no estimate."],
])('the price in %j is read as %j', (answer, expected) => {
  expect(readSpeechEstimate(answer)).toEqual(
    typeof expected === 'string' ? { ok: false, problems: [expected] } : { ok: true, value: expected },
  )
})

test('a price that comes with a job is none, and the job is not lost', () => {
  const answer = { session_ids: ['a'], estimate: { credits: 3 } }
  expect(speechJobInEstimate(answer)).toEqual({ credits: 3 })
  expect(speechJobInEstimate({ ...answer, flow_id: 'f' })).toEqual({
    ids: { flow_id: 'f', session_ids: ['a'] },
    credits: 3,
  })
  expect(readSpeechEstimate(answer, 'music')).toEqual({
    ok: false,
    problems: [
      'ElevenLabs answered the price call (estimate_only) with a job (only session_ids, estimate), so it started the music although it was only asked the price.',
    ],
  })
})

test('a job without all its ids is not taken', () => {
  expect(readSpeechJob({ flow_id: 'f', session_ids: ['a', ''] })).toEqual({
    ok: false,
    problems: [
      'ElevenLabs started the narration, but its answer had no flow_id and session_ids (only flow_id, session_ids).',
    ],
  })
})

test.each<[unknown, object | string]>([
  [
    { all_completed: true, has_failures: true, generations: [null, { error: 'No credits' }] },
    { state: 'failed', why: 'No credits' },
  ],
  [{ has_failures: true }, { state: 'failed', why: 'it did not say why' }],
  [
    { all_completed: false, poll_after_seconds: 5 },
    { state: 'waiting', afterSeconds: 5 },
  ],
  [{ has_failures: false, poll_after_seconds: -5 }, { state: 'waiting' }],
  [
    { all_completed: true, generations: [{ content_url: '' }, { content_url: 'https://a.test/b' }] },
    { state: 'done', url: 'https://a.test/b' },
  ],
  [
    { all_completed: true },
    'ElevenLabs said the narration was made, but none of its generations has a content_url for the audio (something that is not an object (undefined)).',
  ],
  [
    { all_completed: 'true' },
    "ElevenLabs' answer about the narration said neither all_completed nor has_failures (only all_completed).",
  ],
])('a job with the answer %j is %j', (answer, expected) => {
  expect(readSpeechStatus(answer)).toEqual(
    typeof expected === 'string' ? { ok: false, problems: [expected] } : { ok: true, value: expected },
  )
})
