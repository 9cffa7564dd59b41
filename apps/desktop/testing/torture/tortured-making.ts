/**
 * One making of the torture run's Post, in a process of its own that may be killed at any moment. Its steps are real
 * programs and real orders at the stand-in for paid tools; its Checks send the Post back twice, once for the worse.
 * What it makes goes to the online service, on a connection that loses calls.
 */

import { readFile, writeFile } from 'node:fs/promises'
import { dirname, extname, join } from 'node:path'
import type { ChecksReport } from '@vellora/records/checks/checks.ts'
import type { MakingPost } from '@vellora/records/making/making-post.ts'
import { parseRecipe } from '@vellora/records/steps/parse-recipe.ts'
import { isUploadAction } from '@vellora/records/steps/upload-step.ts'
import { onlineMaking } from '../../src/making/sources/making-source.ts'
import { onlinePostUpload } from '../../src/post-upload/post-upload.ts'
import { runToEnd } from '../../src/programs/run-to-end.ts'
import { readJournal } from '../../src/runner/journal-file.ts'
import { carryOnFromOnline } from '../../src/runner/post-steps/carry-on.ts'
import { onlinePastStepTimes } from '../../src/runner/post-steps/past-step-times.ts'
import { onlinePostSteps } from '../../src/runner/post-steps/post-steps-source.ts'
import { stepBoundaries } from '../../src/runner/post-steps/step-boundaries.ts'
import { onlineStepFiles } from '../../src/runner/post-steps/step-files-source.ts'
import { runRecipe } from '../../src/runner/run-recipe.ts'
import type { RunResult, StepContext, StepExecutor } from '../../src/runner/run-types.ts'
import { AiUsageWait } from '../../src/runner/step-failures.ts'
import { stepResultsWatcher } from '../../src/runner/step-results.ts'
import { uploadStep } from '../../src/steps/media-steps/upload/upload-step.ts'
import { memoryVault } from '../stand-ins/memory-vault.ts'
import { coverOf } from './made-files.ts'
import { type OnlineConnection, onlineParts } from './online-parts.ts'
import { paidSteps } from './paid-steps.ts'
import { patiently } from './patiently.ts'
import { randomFrom } from './torments.ts'
import { TORTURED_PLATES } from './tortured-recipe.ts'

export type TorturedOrder = {
  readonly folder: string
  readonly post: MakingPost
  /** The address of the paid tools. */
  readonly shop: string
  /** The credential store's entries, made up by the stand-in. */
  readonly secrets: readonly (readonly [string, string])[]
  readonly timeoutMs: number
  readonly online: OnlineConnection
  readonly seed: number
  readonly videoBytes: number
  /** How many faults the Checks find at first, and after each fix. */
  readonly faults: readonly number[]
  /** The Higgsfield credits that the Maker agreed to before the making began. */
  readonly approved: number
  /** Now and then the AI's usage is over. */
  readonly isAiScarce: boolean
}

/** What a making reports: that a step begins, that it lost a call, and how it ended. */
export type TorturedMessage =
  'a step begins' | 'lost a call' | { readonly result: RunResult } | { readonly error: string }

const CREDIT_CAP = 80

/** A renderer that goes on for long when nobody ends it with its making. */
const RENDER = 'sleep 0.03; kill -0 $PPID 2>/dev/null || sleep 60; cat "$@"'

async function make(order: TorturedOrder): Promise<RunResult> {
  const { folder, post, shop, timeoutMs, online, approved } = order
  const random = randomFrom(order.seed)
  const { signal } = new AbortController()
  const clock = {
    now: Date.now,
    wait: (ms: number) => new Promise<void>(resolve => setTimeout(resolve, Math.min(ms, 50))),
  }
  const parts = onlineParts(online, random, () => send('lost a call'))
  const { pageId, postId, version, orderAgain, stepRetries, costExtras } = post
  const [making, steps, files] = [onlineMaking(parts), onlinePostSteps(parts), onlineStepFiles(parts)]
  const recipe = parseRecipe({ steps: post.recipe?.steps })
  if (!recipe.ok) throw new Error(recipe.problems.join(' '))
  if (post.pausedForAiUsage) await patiently(() => making.aiUsageOver(post))

  const isEmpty = async () => Object.keys((await readJournal(folder)).steps).length === 0
  const log = () => {}
  if (await isEmpty()) {
    const work = { postId, version, steps: recipe.value.steps, postFolder: folder, signal }
    await patiently(() => carryOnFromOnline(work, { steps, files, clock, log }))
  }
  const reportStep = stepBoundaries({ sendReport: making.step, past: onlinePastStepTimes(parts), log })(
    post,
    recipe.value.steps,
  )
  const upload = uploadStep({
    upload: onlinePostUpload(parts),
    post: { pageId, postId, version, redoNote: null },
  })
  const result = await runRecipe(recipe.value, folder, {
    executors: {
      ai: writer(order.faults, order.isAiScarce ? () => random(20) === 0 : () => false),
      tool: paidSteps(shop, memoryVault(new Map(order.secrets)), { timeoutMs }),
      built_in: (step, context) =>
        isUploadAction(step.settings.action) ? upload(step, context) : render(order.videoBytes, context),
      check,
    },
    clock,
    watcher: stepResultsWatcher({
      steps,
      postId,
      version,
      files: { service: files, steps: recipe.value.steps },
      startsEmpty: await isEmpty(),
    }),
    onProgress(event) {
      if (event.phase === 'started') send('a step begins')
      reportStep({ ...event, postId, version })
    },
    costApproval: {
      approved: {
        elevenlabs: Infinity,
        heygen: Infinity,
        higgsfield: approved + (costExtras.higgsfield ?? 0),
      },
      creditCaps: { higgsfield: CREDIT_CAP },
    },
    ...(orderAgain && { orderAgain: { step: orderAgain, retry: Math.max(stepRetries, 1) } }),
  })
  await patiently(() => reportEnd(making, post, result))
  return result
}

/** Reports to the online service what a Post waits for, or why it was not made. */
async function reportEnd(
  making: ReturnType<typeof onlineMaking>,
  post: MakingPost,
  { waitingForAiUsage, waitingCostApproval, paused, failed }: RunResult,
): Promise<void> {
  if (waitingForAiUsage) await making.aiUsageWaits(post)
  else if (waitingCostApproval) await making.costWait(post, { ...waitingCostApproval, balance: null })
  else if (paused) await making.pause(post, paused)
  else if (failed) await making.fail(post, failed)
}

function writer(faultsOf: readonly number[], isUsedUp: () => boolean): StepExecutor {
  return async ({ id }, { output, note, fixes, postFolder, signal }) => {
    if (isUsedUp()) throw new AiUsageWait('No more today.', { resumesAt: new Date().toISOString() })
    await runToEnd('Writing', 'sh', ['-c', RENDER, 'sh', '/dev/null'], { signal, timeoutMs: 5000 })
    const faults = id === 'layout' ? faultsOf[note === undefined ? 0 : fixes.length] : 0
    const title = `${id} of ${postFolder} ${crypto.randomUUID()}`
    const plates = TORTURED_PLATES.map(name => ({ name, prompt: `${name} for ${title}` }))
    await writeFile(output, JSON.stringify({ title, narration: title, faults, plates }))
  }
}

/** All videos of a Post are of one size, and each has a cover of its own. */
async function render(bytes: number, { inputs, output, signal }: StepContext): Promise<void> {
  const files = inputs.flatMap(input =>
    extname(input) ? input : TORTURED_PLATES.map(name => join(input, `${name}.png`)),
  )
  const { stdout } = await runToEnd('Rendering', 'sh', ['-c', RENDER, 'sh', ...files], {
    signal,
    timeoutMs: 5000,
  })
  const video = Buffer.concat([stdout, Buffer.alloc(bytes, '.')], bytes)
  await writeFile(output, video)
  await writeFile(join(dirname(output), 'cover.jpg'), coverOf(video))
}

const check: StepExecutor = async (_, { inputs, output }) => {
  const { faults } = JSON.parse(await readFile(inputs[1] ?? '', 'utf8'))
  const problems = Array(faults).fill({ step: 'layout', problem: 'It is crooked.', fix: 'Straighten it.' })
  const passed = faults === 0
  const report: ChecksReport = { passed, checks: [{ check: 1, name: 'Plan', passed, problems }] }
  await writeFile(output, JSON.stringify(report))
}

/** Ends with whoever started it, without a word in the torture's report. */
function send(word: TorturedMessage): void {
  process.send?.(word, undefined, undefined, error => {
    if (error) process.exit()
  })
}

// A limit on the size of files, where a small disk is not to be had, ends a process that does not ask for its signal.
process.on('SIGXFSZ', () => {})
await make(JSON.parse(process.argv[2] ?? '{}')).then(
  result => send({ result }),
  (error: unknown) => send({ error: error instanceof Error ? error.message : String(error) }),
)
process.disconnect()
