import { expect, test } from 'vitest'
import {
  musicPrompt,
  musicSeconds,
  readMusicNode,
  readMusicPrice,
  saysNoMusicHere,
} from './elevenlabs-music.ts'

const step = {
  tool: 'elevenlabs',
  action: 'compose_music',
  modelId: 'm',
  prompt: '{mood}, {lane}, {mood}',
  moods: { calm: 'slow {lane}', glad: 'quick' },
  lanes: { piano: 'a piano for $1' },
  tailSeconds: 12,
} as const

test('the words for a mood and a lane take their places as they stand', () => {
  expect(musicPrompt(step, { mood: 'calm', lane: 'piano' })).toEqual({
    ok: true,
    value: 'slow {lane}, a piano for $1, slow {lane}',
  })
  expect(musicPrompt(step, { mood: 'Calm', lane: 'constructor' })).toEqual({
    ok: false,
    problems: [
      'The brief has mood "Calm", which the Recipe\'s music step has no words for (it has calm, glad).',
      'The brief has lane "constructor", which the Recipe\'s music step has no words for (it has piano).',
    ],
  })
})

test.each([
  [47.2, undefined, 60],
  [595, undefined, 600],
  [10, 0, 10],
])('music for %d seconds of voice and a tail of %s lasts %i seconds', (voice, tail, seconds) => {
  expect(musicSeconds(voice, tail)).toBe(seconds)
})

test('a node is read only when it is the one that was added', () => {
  expect(readMusicNode({ flow_id: 'f', node_ids: ['n'] })).toEqual({
    ok: true,
    value: { flowId: 'f', nodeId: 'n' },
  })
  expect(readMusicNode({ flow_id: 'f', node_ids: ['n', 'o'] }).ok).toBe(false)
  expect(readMusicNode({})).toEqual({
    ok: false,
    problems: [
      'ElevenLabs added the music node, but its answer had no flow_id and one node in node_ids (only nothing).',
    ],
  })
})

test.each([
  [{ estimate: { credits: 40 } }, 'priced'],
  [{ node_errors: [{ message: 'Music is not available on your plan' }] }, 'unavailable'],
  [{ node_errors: ['Something failed'] }, 'unreadable'],
  [{ estimate: { node_errors: ['Music is not available'] } }, 'unreadable'],
  [{ node_errors: ['Music is not available'], session_ids: [] }, 'unreadable'],
])('the price of music in %j is %s', (answer, state) => {
  expect(readMusicPrice(answer).state).toBe(state)
})

test.each([
  ['The tool creative_run_flow_nodes was not found', true],
  ['This tool failed. Page not found', false],
  ['Upgrade to make music', true],
  ['The planet is out of reach', false],
])('"%s" says that there is no music here: %s', (words, isSaid) => {
  expect(saysNoMusicHere(words)).toBe(isSaid)
})
