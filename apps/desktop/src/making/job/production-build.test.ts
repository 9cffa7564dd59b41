import { writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { changeFix } from '@vellora/records/builds/build-change-kept.ts'
import { expect, test, vi } from 'vitest'
import type { BuildJob } from '../../build/build-job.ts'
import { DRAFT, FULL, START, scratchFolder, VOICE, VOICE_PRICE } from '../../build/fixtures/test-build.ts'
import type { StepExecutor } from '../../runner/run-types.ts'
import { makeBuild } from './production-build.ts'

const AT = '2025-03-01T12:00:00Z'

test('a change of a Build that was made again with another keeps to both', async () => {
  const folder = await scratchFolder()
  const prompts: string[] = []
  const execute: StepExecutor = async ({ id, prompt = '' }, { output, note = '' }) => {
    if (id === 'words') prompts.push(prompt + note)
    await writeFile(output, id)
  }
  const executors = { ai: execute, tool: execute, built_in: execute, check: execute }
  const work = {
    deps: { notConnected: async () => [], executors: async () => executors, log: () => {} },
    env: {},
    signal: new AbortController().signal,
  }
  const start = { ...START, changes: ['Warmer'] }
  const job: BuildJob = { start, recipe: DRAFT, request: '', folder, computer: 'graphics_card' }
  await makeBuild(job, work)

  const own = { sentence: 'Shorter', at: AT, parts: ['title'], from: 'words', keep: [] }
  const kept = { change: 1, ...own, earlier: { asked: [], fixed: [] } } as const
  await makeBuild(
    {
      ...job,
      start: { ...start, changes: ['Warmer', 'Shorter'] },
      folder: join(folder, 'changes/1'),
      change: { kept, fix: changeFix(kept, DRAFT.steps), draftBase: join(folder, 'tries/1') },
    },
    work,
  )
  expect(prompts).toEqual([expect.stringContaining('- Warmer'), expect.stringMatching(/- Warmer.*Shorter/s)])
  expect(prompts[1]).not.toContain('- Shorter')
})

test('a change keeps the voice that was bought, also once its tool is signed out of', async () => {
  const folder = await scratchFolder()
  const voices: (string | undefined)[] = []
  const execute: StepExecutor = async ({ id, tool }, { output, recordJob }) => {
    if (id === 'voice') voices.push(tool)
    if (tool === 'elevenlabs') await recordJob({ tool, ids: { job: 'voice' }, credits: VOICE_PRICE })
    await writeFile(output, id)
  }
  const executors = { ai: execute, tool: execute, built_in: execute, check: execute }
  const notConnected = vi.fn().mockResolvedValue([])
  const work = {
    deps: { notConnected, executors: async () => executors, log: () => {} },
    env: {},
    signal: new AbortController().signal,
  }
  const start = {
    ...START,
    costOk: { price: [{ tool: 'elevenlabs', amount: VOICE_PRICE }], at: AT },
  } as const
  const recipe = { ...FULL, tools: [VOICE] }
  const job: BuildJob = { start, recipe, request: '', folder, computer: 'graphics_card' }
  expect(await makeBuild(job, work)).toMatchObject({ full: 'made' })

  notConnected.mockResolvedValue(['elevenlabs'])
  const own = { sentence: 'Shorter', at: AT, parts: ['title'], from: 'words', keep: [] }
  const kept = { change: 1, ...own, earlier: { asked: [], fixed: [] } } as const
  const change = {
    kept,
    fix: changeFix(kept, recipe.steps),
    draftBase: join(folder, 'tries/1'),
    fullBase: join(folder, 'full'),
  }
  expect(await makeBuild({ ...job, folder: join(folder, 'changes/1'), change }, work)).toMatchObject({
    full: 'made',
  })
  expect(voices.filter(tool => tool === 'elevenlabs')).toHaveLength(1)
})
