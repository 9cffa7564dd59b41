import { writeFile } from 'node:fs/promises'
import { HEBREW } from '@vellora/hebrew/he.ts'
import type { AiAccount } from '@vellora/records/accounts/ai-accounts.ts'
import { addWords } from '@vellora/records/core/words.ts'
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

test('what the AI may not write is said in Hebrew, too, without the advice that is for the AI', async () => {
  addWords('he', HEBREW)
  const { result } = await writeWords('claude', '', Array(9).fill('Cheap bread'))
  expect(result.failed?.whyHe).toMatch(/שמסלול התוכן נמנע ממנה: \u2068"cheap"\u2069\.$/)
})

test('an AI that cannot look at pictures is not asked about a silent video', async () => {
  const { result, prompts } = await writeWords('codex', ' \n', [])
  expect([result.failed?.why, prompts]).toEqual([expect.stringContaining('Nobody speaks in this video'), []])
})
