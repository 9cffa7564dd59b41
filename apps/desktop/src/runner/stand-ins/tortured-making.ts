/**
 * One making of the torture run's Post, in a process of its own that may be killed at any moment. Its steps are real
 * programs and real orders at the stand-in for paid tools; its Checks send the Post back twice, once for the worse.
 */
import { readFile, writeFile } from 'node:fs/promises'
import type { ChecksReport } from '@vellora/records/checks/checks.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { runToEnd } from '../programs/run-to-end.ts'
import { runRecipe } from '../run/run-recipe.ts'
import type { RunResult, StepContext, StepExecutor } from '../run/run-types.ts'
import { paidSteps } from './paid-steps.ts'

export type TorturedOrder = {
  readonly folder: string
  /** The address of the paid tools. */
  readonly shop: string
  readonly timeoutMs: number
  readonly orderAgain?: { readonly step: string; readonly retry: number }
}

/** What a making says: that it begins, and how it ended. */
export type TorturedWord = 'begun' | { readonly result: RunResult } | { readonly error: string }

const FILE_BYTES = 256 * 1024

const PLATE = { tool: 'higgsfield', settings: { action: 'plate' } }
const VOICE = { tool: 'elevenlabs', settings: { action: 'text_to_speech' } }

const STEPS: readonly Step[] = [
  step('script', 'ai'),
  step('voice', 'tool', ['script'], VOICE),
  step('plate', 'tool', ['script'], PLATE),
  step('layout', 'ai', ['script']),
  step('video', 'built_in', ['voice', 'plate', 'layout']),
  step('check', 'check', ['video', 'layout']),
  step('upload', 'built_in', ['video']),
]

/** A renderer that goes on for long when nobody ends it with its making. */
const RENDER = 'sleep 0.03; kill -0 $PPID 2>/dev/null || sleep 60; cat "$@"'

function step(id: string, kind: Step['kind'], reads: readonly string[] = [], more: Partial<Step> = {}): Step {
  const settings = {}
  return {
    id,
    name: id,
    kind,
    settings,
    writes: `${id}/out`,
    reads: reads.map(read => `${read}/out`),
    ...more,
  }
}

const write: StepExecutor = async ({ id }, { output, note, fixes, postFolder, signal }) => {
  const { stdout } = await runToEnd('Writing', 'sh', ['-c', RENDER, 'sh', '/dev/null'], {
    signal,
    timeoutMs: 5000,
  })
  // The first fix makes the layout worse, the second one right.
  const faults = id === 'layout' ? [1, 2, 0][note === undefined ? 0 : fixes.length] : 0
  await writeFile(output, `${stdout}${id} of ${postFolder} ${crypto.randomUUID()} with ${faults} faults`)
}

const render: StepExecutor = async (_, { inputs, output, signal }) => {
  const { stdout } = await runToEnd('Rendering', 'sh', ['-c', RENDER, 'sh', ...inputs], {
    signal,
    timeoutMs: 5000,
  })
  await writeFile(output, Buffer.concat([stdout, Buffer.alloc(FILE_BYTES, '.')]))
}

const check: StepExecutor = async (_, { inputs, output }: StepContext) => {
  const layout = await readFile(inputs[1] ?? '', 'utf8')
  const count = Number(/with (\d) faults/.exec(layout)?.[1])
  const problems = Array(count).fill({ step: 'layout', problem: 'It is crooked.', fix: 'Straighten it.' })
  const passed = count === 0
  const report: ChecksReport = { passed, checks: [{ check: 1, name: 'Plan', passed, problems }] }
  await writeFile(output, JSON.stringify(report))
}

async function make({ folder, shop, timeoutMs, orderAgain }: TorturedOrder): Promise<TorturedWord> {
  const tool = paidSteps(shop, { timeoutMs })
  const clock = {
    now: Date.now,
    wait: (ms: number) => new Promise<void>(resolve => setTimeout(resolve, Math.min(ms, 50))),
  }
  try {
    const result = await runRecipe({ steps: STEPS }, folder, {
      executors: { ai: write, tool, built_in: render, check },
      clock,
      costApproval: { approved: { elevenlabs: Infinity, higgsfield: 80 }, creditCaps: { higgsfield: 80 } },
      ...(orderAgain && { orderAgain }),
    })
    return { result }
  } catch (error) {
    return { error: error instanceof Error ? error.message : String(error) }
  }
}

function say(word: TorturedWord): void {
  process.send?.(word)
}

// A limit on the size of files, where a small disk is not to be had, ends a process that does not ask for its signal.
process.on('SIGXFSZ', () => {})
say('begun')
say(await make(JSON.parse(process.argv[2] ?? '{}')))
process.disconnect()
