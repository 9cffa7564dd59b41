import { writeFile } from 'node:fs/promises'
import { HEBREW } from '@vellora/hebrew/he.ts'
import type { AiAccount } from '@vellora/records/accounts/ai-accounts.ts'
import { addWords } from '@vellora/records/core/words.ts'
import { TALKING_FILES } from '@vellora/records/footage/talking/talking.ts'
import { UPLOADED_FILES } from '@vellora/records/footage/uploaded/uploaded-video.ts'
import { expect, test } from 'vitest'
import { testPost, testStep } from '../../runner/fixtures/test-recipe.ts'
import { uploadedTextStep } from './uploaded-text-step.ts'

const WORDS = testStep('words', 'ai', {
  prompt: 'Write.',
  settings: { uploaded: 'words' },
  reads: ['said/said.txt'],
})

async function writeWords(account: AiAccount, transcript: string, titles: string[]) {
  const { run, write } = await testPost([WORDS])
  await write('said/said.txt', transcript)
  const prompts: unknown[] = []
  const ai = uploadedTextStep({
    account,
    rules: { wordsToAvoid: [' cheap ', ''], quoteMemory: 0 },
    async ai({ prompt }, { output }) {
      prompts.push(prompt)
      const words = {
        title: titles.shift(),
        caption: 'Warm.',
        hashtags: ['#bread'],
        youtube_description: 'Warm.',
      }
      await writeFile(output, JSON.stringify(words))
    },
  })
  return { result: await run({ executors: { ai } }), prompts }
}

test('the AI is told which words to avoid, and is asked again when it uses one', async () => {
  const { result, prompts } = await writeWords('claude', '', ['Cheap bread', 'Good bread'])
  expect(result.ok).toBe(true)
  expect(prompts).toEqual(Array(2).fill(expect.stringMatching(/^Write\.\n\n.*hashtags included: "cheap"\.$/)))
})

test.each([
  ['a Talking Post', TALKING_FILES.transcript, 'Write.\n\nOnly this of it'],
  ['a video uploaded in its place', UPLOADED_FILES.transcript, 'Write.'],
])('the words for %s come from what is in it', async (_, transcript, told) => {
  const { run, write } = await testPost([{ ...WORDS, reads: [transcript] }])
  await write(transcript, 'My party. Water it less.')
  const cut = { text: 'My party.', from: 0, to: 1, seconds: 1, cut: 'not_needed' }
  const kept = { text: 'Water it less.', from: 2, to: 4, seconds: 1, at: 0 }
  const record = { lines: [cut, kept], seconds: 1, shortest: 1, longest: 60, more: [] }
  await write(TALKING_FILES.kept, JSON.stringify(record))
  let asked = ''
  const ai = uploadedTextStep({
    account: 'claude',
    rules: { wordsToAvoid: [], quoteMemory: 0 },
    async ai({ prompt = '' }) {
      asked = prompt
    },
  })
  await run({ executors: { ai } })
  expect([asked.startsWith(told), asked.includes('Water it less.'), asked.includes('My party.')]).toEqual([
    true,
    told !== 'Write.',
    false,
  ])
})

test('what the AI may not write is said in Hebrew, too, without the advice that is for the AI', async () => {
  addWords('he', HEBREW)
  const { result } = await writeWords('claude', '', Array(9).fill('Cheap bread'))
  expect(result.failed?.whyHe).toMatch(/שמסלול התוכן נמנע ממנה: \u2068"cheap"\u2069\.$/)
})

test('an AI that cannot look at pictures is not asked about a silent video', async () => {
  const { result, prompts } = await writeWords('codex', ' \n', [])
  expect([result.failed?.why, prompts]).toEqual([expect.stringContaining('Nobody speaks in this video'), []])
})
