import { writeFile } from 'node:fs/promises'
import { bundledExampleRecipes } from '@vellora/examples/bundled-recipes.ts'
import type { ExampleId } from '@vellora/records/recipes/examples.ts'
import { expect, test, vi } from 'vitest'
import { mediaFolder } from '../../runner/fixtures/test-media.ts'
import type { StepExecutor } from '../../runner/run-types.ts'
import { AnswerRefused } from '../../runner/step-failures.ts'
import { lyricMotionPlanStep, ownLineStep } from './lyric-plan-step.ts'
import { motionPromoStep } from './motion-promo-plan-step.ts'

const WORDS = { title: 'Early', caption: 'Up first.', hashtags: ['bread'], accent: 'gold' }
const answering = (answer: unknown) =>
  vi.fn<StepExecutor>((_, { output }) => writeFile(output, JSON.stringify(answer)))
const rotationWith = (hasOtherSongs: boolean) => ({
  memory: async () => ({ used: [] }),
  cannotClip: async () => hasOtherSongs,
  planned: vi.fn(() => Promise.reject(new Error('The disk is away.'))),
  earlierLines: async () => ['An older line'],
})

function planStep(example: ExampleId) {
  const step = bundledExampleRecipes(example, { name: 'Early', goal: 'Bread.' }).steps.find(
    ({ id }) => id === 'plan',
  )
  if (!step) throw new Error('The Example has no plan.')
  return step
}

test.each([
  [true, "another of the Pipeline's songs"],
  [false, "Put the whole song's lyrics"],
])(
  'lyrics too short for a clip, with other songs %s, stop the Post before the AI is asked',
  async (hasOtherSongs, why) => {
    const post = await mediaFolder()
    const words = [{ word: 'Hey', start: 1, end: 2, heard: true }]
    await post.write('timings/lyrics.json', {
      seconds: 30,
      heard: 1,
      lines: [{ n: 1, text: 'Hey', start: 1, end: 2, words }],
    })
    const ai = answering({})
    await expect(
      post.run(
        lyricMotionPlanStep({ ai, rotation: rotationWith(hasOtherSongs), takeIdea: async () => undefined }),
        planStep('lyric_motion'),
      ),
    ).rejects.toThrow(why)
    expect(ai).not.toHaveBeenCalled()
  },
)

test('an own line is written without the Page when that cannot be read, and a wrong answer is asked for again', async () => {
  const post = await mediaFolder()
  await post.write('sources/sources.json', {
    song: 'a.mp3',
    footage: 'a.mp4',
    footageSeconds: 30,
    songSeconds: 30,
    loudness: Array(30).fill(-14),
  })
  const rotation = rotationWith(false)
  const run = (ai: StepExecutor) =>
    post.run(
      ownLineStep({
        ai,
        rotation,
        sees: true,
        page: () => Promise.reject(new Error('away')),
        takeIdea: async () => undefined,
      }),
      planStep('footage_line'),
    )
  const line = { text: 'Up first', motion: 'rise', zone: 'lower', emphasis: [] }
  const ai = answering({ ...WORDS, lines: [line] })
  await run(ai)
  expect(ai.mock.calls[0]?.[0].prompt).toContain('An older line')
  expect(rotation.planned).toHaveBeenCalledWith(expect.any(Number), expect.any(Number), 'Early', 'Up first')

  await expect(run(answering({ ...WORDS, lines: [{ ...line, emphasis: ['last'] }] }))).rejects.toThrow(
    AnswerRefused,
  )
  await expect(post.json('plan/plan.json')).rejects.toThrow('ENOENT')
})

test("a promo's scenes that the video cannot use are asked for again", async () => {
  const post = await mediaFolder()
  await post.write('timings/words.json', [{ word: 'Bread', start: 0, end: 1 }])
  const ai = answering({ scenes: [] })
  await expect(post.run(motionPromoStep(ai), planStep('motion_promo'))).rejects.toThrow(
    'planned scenes the video cannot use',
  )
  expect(ai.mock.calls[0]?.[0].prompt).toContain('0: Bread (0.00 s)')
})
