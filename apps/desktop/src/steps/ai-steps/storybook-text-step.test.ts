import { hollowfernFiles } from '@vellora/examples/storybook/sample-files.ts'
import { NO_MEMORY, type PastScript } from '@vellora/examples/storybook/story-memory.ts'
import { storybookTextSteps } from '@vellora/examples/storybook/storybook-recipe.ts'
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { DEFAULT_RULES_LOOK } from '@vellora/records/pipelines/pipeline-rules-look.ts'
import { checkAgainstSchema } from '@vellora/records/recipes/answer-schema.ts'
import { expect, test } from 'vitest'
import { kindFor } from '../../../testing/stand-ins/ai/answers/kinds.ts'
import { RETELLINGS } from '../../../testing/stand-ins/ai/answers/storybook-retellings.ts'
import { STORIES } from '../../../testing/stand-ins/ai/answers/storybook-stories.ts'
import { choosePiece } from '../../../testing/stand-ins/ai/choose-piece.ts'
import { ffmpeg, mediaFolder } from '../../runner/fixtures/test-media.ts'
import type { StepExecutor } from '../../runner/run-types.ts'
import { AnswerRefused } from '../../runner/step-failures.ts'
import { writeJson } from '../../runner/step-io.ts'
import { type StorybookTextDeps, storybookTextStep } from './storybook-text-step.ts'

const { idea, script, layout } = storybookTextSteps(hollowfernFiles)
const { rules } = DEFAULT_RULES_LOOK

/** The stand-in's answers, without its process. */
const ai: StepExecutor = async ({ prompt = '', settings }, { output, postFolder: cwd }) => {
  const question = { prompt, schema: fieldsOf(settings.schema), system: undefined }
  const answer = kindFor(question).answer({
    ...question,
    cwd,
    failsCheck: false,
    choose: pieces => choosePiece(pieces, { prompt, used: [] }),
  })
  expect(checkAgainstSchema(answer, question.schema)).toEqual([])
  await writeJson(output, answer)
}

const writer = (deps: Partial<StorybookTextDeps> = {}) =>
  storybookTextStep({ ai, account: 'claude', rules, ffmpeg, ...deps })

test("the idea is the one that waits, on one of the Pipeline's own themes", async () => {
  const { run, json } = await mediaFolder()
  await run(
    writer({ rules: { ...rules, themes: ['bread'] }, takeIdea: async () => 'A baker sleeps in.' }),
    idea,
  )
  expect(await json(idea.writes)).toMatchObject({
    idea: 'A baker sleeps in.',
    theme: 'bread',
    look: expect.any(String),
  })
})

test('each script knows the past ones, and one that breaks a rule is refused', async () => {
  const { run, json } = await mediaFolder()
  const scripts: PastScript[] = []
  const remember = async () => ({ ...NO_MEMORY, scripts })
  await run(writer(), idea)
  await expect(run(writer({ rules: { ...rules, wordsToAvoid: ['the'] } }), script)).rejects.toThrow(
    /^Step "script" wrote a script that breaks the rules: /,
  )
  for (const _ of [...STORIES, ...RETELLINGS]) {
    await run(writer({ remember }), script)
    scripts.push(await json(script.writes))
  }
  expect(scripts.slice(0, 3).map(({ structure }) => structure)).toEqual(['close', 'turn', 'open'])
  await expect(run(writer({ remember }), script)).rejects.toThrow(AnswerRefused)
})

test('a layout on Codex fails before anything is read', async () => {
  const { run } = await mediaFolder()
  await expect(run(writer({ account: 'codex' }), layout)).rejects.toThrow('only Claude can look at one')
})

test.each([
  ['the owner has photos', true, []],
  ['they were painted', false, ['birds']],
])('what flies over the pictures where %s', async (_, isOwn, life) => {
  const { run, write, make, json } = await mediaFolder()
  const [visual = '', plates = ''] = layout.reads
  const flying = [{ kind: 'birds', where: 'across the sky' }]
  const texts = { text: 'One.', place: 'a pier', plate: 'one.png', camera: 'push', why: 'She waits' }
  await write(visual, {
    shots: [{ n: 1, start: 0, end: 2, frames: 60, figures: [], life: flying, ...texts }],
  })
  await make(`${plates}/one.png`, 'color=white:s=64x128')
  if (isOwn) await write(`${plates}/library-plates.md`, 'The plates are photos.')
  await run(writer({ ai: (_, { output }) => writeJson(output, { shots: [] }) }), layout)
  const { shots } = await json(layout.writes)
  expect(shots[0].life.map(({ kind }: { readonly kind: string }) => kind)).toEqual(life)
})
