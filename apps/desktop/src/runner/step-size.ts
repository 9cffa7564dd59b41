import { lstat, readdir, readFile, stat } from 'node:fs/promises'
import { join } from 'node:path'
import { type StepSize, stepSizeBasis } from '@vellora/records/making/step-size.ts'

type MeasuredStep = Parameters<typeof stepSizeBasis>[0]
type StepPaths = { readonly output: string; readonly inputs: readonly string[] }

/** The size of a step that is done, or `undefined` when a part of it cannot be read. */
export async function measureStepSize(
  step: MeasuredStep,
  { output, inputs }: StepPaths,
): Promise<StepSize | undefined> {
  const { unit, of } = stepSizeBasis(step)
  try {
    if (unit === 'characters') return { unit, count: await charactersOf(output) }
    return { unit, count: await total(of === 'inputs' ? inputs : [output], bytesOf) }
  } catch {
    return undefined
  }
}

/** The bytes of a file, or of all that is in a folder. Links inside a folder count for nothing. */
export async function bytesOf(path: string): Promise<number> {
  const found = await stat(path)
  if (!found.isDirectory()) return found.size
  const inside = (await readdir(path)).map(name => join(path, name))
  return total(inside, async entry => ((await lstat(entry)).isSymbolicLink() ? 0 : bytesOf(entry)))
}

/** The characters of a text file; one beyond the basic plane counts once. */
export async function charactersOf(file: string): Promise<number> {
  let count = 0
  for (const _ of await readFile(file, 'utf8')) count += 1
  return count
}

async function total(paths: readonly string[], sizeOf: (path: string) => Promise<number>): Promise<number> {
  let sum = 0
  for (const path of paths) sum += await sizeOf(path)
  return sum
}
