import { access, lstat, mkdir, open, readdir } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { sentence } from '@vellora/records/core/sentence.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { PermanentStepFailure } from '../base/permanent-step-failure.ts'
import { WordedError } from '../base/worded-error.ts'
import { remove } from '../files/move-and-remove.ts'
import type { StepExecutor, StepMemory, StepRecords } from './run-types.ts'
import { type StepFailure, stepFailureOf } from './step-failures.ts'

/** Runs a step once. Returns `undefined` when it succeeded. */
export async function runStep(
  step: Step,
  postFolder: string,
  executor: StepExecutor,
  signal: AbortSignal,
  more: StepMemory & StepRecords,
): Promise<StepFailure | undefined> {
  for (const read of step.reads) {
    if (!(await exists(inPostFolder(postFolder, read)))) {
      return stepFailureOf(
        new PermanentStepFailure(sentence('Needs "{file}", which is not there.', { file: read })),
      )
    }
  }
  const inputs = step.reads.map(path => inPostFolder(postFolder, path))
  const output = inPostFolder(postFolder, step.writes)
  try {
    if (!more.repaint) await remove(output)
    await mkdir(dirname(output), { recursive: true })
    await executor(step, { ...more, postFolder, inputs, output, signal })
    if (!(await exists(output))) {
      throw new WordedError(sentence('Finished without writing "{file}".', { file: step.writes }))
    }
    await untilOnDisk(output)
    return undefined
  } catch (thrown) {
    return stepFailureOf(thrown)
  }
}

export async function exists(path: string): Promise<boolean> {
  return access(path).then(
    () => true,
    () => false,
  )
}

/** Where a path of a Recipe lies on this computer. */
export function inPostFolder(postFolder: string, path: string): string {
  return join(postFolder, ...path.split('/'))
}

/** After a power cut, the journal must not call a step done whose output is lost. */
async function untilOnDisk(path: string): Promise<void> {
  const found = await lstat(path)
  if (found.isDirectory()) {
    for (const name of await readdir(path)) await untilOnDisk(join(path, name))
  } else if (found.isFile()) {
    const file = await open(path, 'r+').catch(() => undefined)
    try {
      await file?.sync()
    } finally {
      await file?.close()
    }
  }
}
