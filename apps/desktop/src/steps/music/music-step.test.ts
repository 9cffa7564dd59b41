import { afterAll, beforeAll, expect, test } from 'vitest'
import { memoryVault } from '../../../testing/stand-ins/memory-vault.ts'
import { type PaidTools, startPaidTools } from '../../../testing/stand-ins/paid-tools/paid-tools.ts'
import { mediaFolder, tone } from '../../runner/fixtures/test-media.ts'
import { testStep } from '../../runner/fixtures/test-recipe.ts'
import { musicStep } from './music-step.ts'

const STEP = testStep('music', 'tool', {
  tool: 'elevenlabs',
  settings: {
    action: 'compose_music',
    model_id: 'eleven_music_v1',
    prompt: '{mood}, {lane}',
    moods: { calm: 'slow and warm' },
    lanes: { story: 'felt piano' },
    tail_seconds: 2,
  },
  reads: ['brief.json', 'voice.wav'],
  writes: 'music/bed.wav',
})

let shop: PaidTools
beforeAll(async () => {
  shop = await startPaidTools()
})
afterAll(() => shop.stop())

async function voicedPost({ hasFolder = true } = {}) {
  const post = await mediaFolder()
  await post.write('brief.json', { mood: 'calm', lane: 'story' })
  await post.make('voice.wav', tone(1.2))
  const track = { id: 't', name: 'Calm.wav', file: await post.make('calm.wav', tone(2)) }
  const step = musicStep({
    account: shop.accounts.elevenlabs,
    store: memoryVault(shop.secrets()),
    musicTracks: async () => (hasFolder ? [track] : undefined),
    minPollMs: 10,
  })
  return { post, run: () => post.run(step, STEP) }
}

test("the bed is bought once, in the brief's mood and lane", async () => {
  const { post, run } = await voicedPost()
  await run()
  expect(shop.sales().map(({ prompt }) => prompt)).toEqual(['slow and warm, felt piano'])
  expect((await post.probe(STEP.writes)).audio?.seconds).toBeCloseTo(4, 0)
})

test.each(['creative_add_flow_node', 'price'])(
  'an account that %s says has no music gets a track as long as the voice and its tail',
  async call => {
    const { post, run } = await voicedPost()
    shop.fail(call, 'unoffered')
    expect((await run()).note).toMatch(/^The music is the track Calm\.wav .*not included in your plan/)
    expect((await post.probe(STEP.writes)).audio?.seconds).toBeCloseTo(4)
  },
)

test("without a Music Folder it gets Vellora's own bed, and the tool's reason", async () => {
  const { post, run } = await voicedPost({ hasFolder: false })
  shop.fail('price', 'unoffered')
  expect((await run()).note).toMatch(/not included in your plan.* No Music Folder.* Vellora's own soft bed/)
  expect((await post.probe(STEP.writes)).audio?.seconds).toBeCloseTo(4)
})

test.each([
  ['price', 'refused'],
  ['creative_run_flow_nodes', 'unoffered'],
] as const)('a call to %s that is %s fails the step', async (call, fault) => {
  const { run } = await voicedPost()
  shop.fail(call, fault)
  await expect(run()).rejects.toThrow(/Not today|not included/)
})
