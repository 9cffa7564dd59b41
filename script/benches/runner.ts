/** What a Recipe's step costs that does nothing, beside one flushed write and rename of a file like its journal. */
import { mkdtempSync, rmSync, statSync } from 'node:fs'
import { open, rename, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { runRecipe } from '../../apps/desktop/src/runner/run-recipe.ts'
import { median } from './median.ts'

const STEPS = 50
const ROUNDS = 9
const folder = mkdtempSync(join(tmpdir(), 'vellora-bench-'))
const steps = Array.from({ length: STEPS }, (_, place): Step => {
  const id = `step-${place}`
  return { id, name: id, kind: 'built_in', settings: {}, reads: [], writes: `${id}/out` }
})

const ours: number[] = []
const plain: number[] = []
// The first round warms up. The others take turns, since a disk has its moods.
for (let round = 0; round <= ROUNDS; round += 1) {
  const post = join(folder, `post-${round}`)
  const step = (await timed(() => runRecipe({ steps }, post, { executors: { built_in: touch } }))) / STEPS
  const text = 'x'.repeat(statSync(join(post, 'journal.json')).size)
  const write = (await timed(() => writeMany(join(post, 'plain'), text))) / STEPS
  if (round === 0) continue
  ours.push(step)
  plain.push(write)
}
rmSync(folder, { recursive: true, force: true })

const [step, write] = [median(ours), median(plain)]
console.log(`A step that does nothing        ${step.toFixed(2).padStart(6)} ms`)
console.log(`One flushed write and rename    ${write.toFixed(2).padStart(6)} ms`)
console.log(`${(step / write).toFixed(2)} writes a step (aim: at most 5)`)

async function touch(_: Step, { output }: { readonly output: string }): Promise<void> {
  await writeFile(output, '')
}

async function writeMany(file: string, text: string): Promise<void> {
  for (let time = 0; time < STEPS; time += 1) {
    const handle = await open(`${file}.tmp`, 'w')
    await handle.writeFile(text)
    await handle.sync()
    await handle.close()
    await rename(`${file}.tmp`, file)
  }
}

async function timed(work: () => Promise<unknown>): Promise<number> {
  const startedAt = performance.now()
  await work()
  return performance.now() - startedAt
}
