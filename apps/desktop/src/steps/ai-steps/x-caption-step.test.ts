import { writeFile } from 'node:fs/promises'
import { expect, test } from 'vitest'
import { testPost, testStep } from '../../runner/fixtures/test-recipe.ts'
import { readJsonFile } from '../../runner/read-json-file.ts'
import { xCaptionStep } from './x-caption-step.ts'

const GENERAL = 'The rye is back.'
const LINKED = 'Order at hollow.com.'
const PLAIN = 'Order on our site.'

const answerOf = (x: string, caption = GENERAL, instagram = LINKED) => ({
  caption,
  captions: { instagram: { caption: instagram, hashtags: [] }, x: { caption: x, hashtags: ['rye'] } },
})

test.each<
  [string, answers: readonly (object | Error)[], options: { typed?: string }, posted: string, asked: number]
>([
  ['without a link is taken', [answerOf(PLAIN)], {}, PLAIN, 1],
  ['with a link is written again', [answerOf(LINKED), answerOf(PLAIN)], {}, PLAIN, 2],
  ['that keeps its link gives way to the general one', [answerOf(LINKED)], {}, GENERAL, 2],
  ['does so when nothing else comes, too', [answerOf(LINKED), new Error('Signed out')], {}, GENERAL, 2],
  ['gives way to another one without', [answerOf(LINKED, LINKED, PLAIN)], {}, PLAIN, 2],
  ['stays where all have one', [answerOf(LINKED, LINKED)], {}, LINKED, 2],
  ['that a person typed keeps its link', [answerOf(LINKED)], { typed: `${LINKED}\n\n#rye` }, LINKED, 1],
])('a caption for X %s', async (_, answers, { typed }, posted, asked) => {
  const post = await testPost([testStep('words', 'ai')])
  const problems: (readonly string[] | undefined)[] = []
  const ai = xCaptionStep(async (_step, { output, refused }) => {
    const answer = answers[problems.length] ?? answers.at(-1)
    problems.push(refused?.problems)
    if (answer instanceof Error) throw answer
    await writeFile(output, JSON.stringify(answer))
  }, typed)
  expect((await post.run({ executors: { ai } })).ok).toBe(true)
  const written = await readJsonFile(`${post.folder}/words/out.txt`, 'the words')
  expect(written).toHaveProperty('captions.x', answerOf(posted).captions.x)
  expect(problems).toHaveLength(asked)
  if (asked > 1) expect(problems[1]).toEqual([expect.stringContaining('web address')])
})
