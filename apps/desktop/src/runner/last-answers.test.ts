import { rm } from 'node:fs/promises'
import { join } from 'node:path'
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { expect, test } from 'vitest'
import { type TestPost, testPost, testStep } from './fixtures/test-recipe.ts'

const WORDS = 'words/out.json'
const STEPS = [
  testStep('words', 'ai', { writes: WORDS }),
  testStep('video', 'built_in', { reads: [WORDS] }),
  testStep('check', 'check', { reads: ['video/out.txt'], writes: 'check/report.json' }),
  testStep('upload', 'built_in', {
    settings: { action: 'upload', inputs: { words: WORDS } },
    reads: ['video/out.txt'],
  }),
]
const DULL = { step: 'words', problem: 'Dull.', fix: 'Liven it up.' }
const TYPED = { typedCaptions: { x: 'Ours.' } }

/** Notes which caption for X its words are told to keep, and has the Checks find what is given, one after the other. */
async function postOfWords(...found: readonly (readonly object[])[]) {
  const post: TestPost = await testPost(STEPS)
  const kept: unknown[] = []
  post.when('words', ({ lastAnswer }) => {
    kept.push(fieldsOf(fieldsOf(fieldsOf(lastAnswer).captions).x).caption)
    const captions = { x: { caption: `The AI's, ${kept.length}`, hashtags: ['bread'] } }
    return post.write(WORDS, JSON.stringify({ title: 'Bread', captions }))
  })
  let time = 0
  post.when('check', () => {
    const problems = found[time] ?? []
    time += 1
    const passed = problems.length === 0
    const checks = [{ check: 1, name: 'Plan and sources', passed, problems }]
    return post.write('check/report.json', JSON.stringify({ passed, checks }))
  })
  return { post, kept }
}

test('a typed caption outlives a fix that follows a Redo of another step', async () => {
  const { post, kept } = await postOfWords([], [DULL])
  await post.run()
  await post.run({ startRedo: { id: 'r', note: 'Slower', from: 'video' }, ...TYPED })
  expect(kept).toEqual([undefined, 'Ours.'])
})

test('captions that a Redo wrote anew are not put back by the fix that follows it', async () => {
  const { post, kept } = await postOfWords([], [DULL])
  await post.run()
  await post.run({ startRedo: { id: 'r', note: 'Other captions', from: 'words' }, ...TYPED })
  expect(kept).toEqual([undefined, 'Ours.', "The AI's, 2"])
})

test.each([
  ['Redo', { startRedo: { id: 'r', note: 'Green', from: 'words' } }],
  ['fix', { startFix: 'f' }],
])('a %s of a Post of which no answer is left keeps the words that stand on it', async (_, start) => {
  const { post, kept } = await postOfWords()
  const captions = { x: { caption: 'Theirs.', hashtags: ['bread'] } }
  await post.run({ ...start, lastWords: { title: 'Bread', captions } })
  expect(kept).toEqual(['Theirs.'])
})

test('the tour of a launch film is planned again from the last one, and hears the note', async () => {
  const settings = { action: 'launch_film_screens' }
  const post = await testPost([
    testStep('brief', 'ai'),
    testStep('screens', 'built_in', { settings, writes: 'screens' }),
  ])
  const tour = { features: [{ heading: 'Take an order' }] }
  const told: unknown[] = []
  post.when('screens', async ({ output, lastAnswer, note }) => {
    told.push([lastAnswer, note?.includes('Slower')])
    await rm(output)
    await post.write('screens/tour.json', JSON.stringify(tour))
  })
  post.when('brief', () => rm(join(post.folder, 'screens'), { recursive: true, force: true }))
  await post.run()
  await post.run({ startRedo: { id: 'r', note: 'Slower', from: 'brief' } })
  expect(told).toEqual([
    [undefined, undefined],
    [tour, true],
  ])
})
