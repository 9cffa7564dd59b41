/** Tells what became of money, journals, Posts and processes; ends with a failure when any of them came to harm. */
import { availableParallelism } from 'node:os'
import { torture } from '../apps/desktop/testing/torture/torture.ts'
import { HARM, SUFFERED } from '../apps/desktop/testing/torture/torture-figures.ts'

const [rounds = 200, seed = Date.now() % 1_000_000] = process.argv.slice(2).map(Number)
const startedAt = Date.now()
console.log(`${rounds} rounds, seed ${seed}`)
const figures = await torture({
  rounds,
  seed,
  atOnce: availableParallelism(),
  say: console.log,
})
const minutes = (Date.now() - startedAt) / 60_000

console.log(`\n${minutes.toFixed(1)} minutes`)
for (const [name, words] of Object.entries({ ...SUFFERED, ...HARM })) {
  const count = Object.entries(figures).find(([figure]) => figure === name)?.[1]
  console.log(`${String(count).padStart(6)}  ${words}`)
}
const harm = Object.keys(HARM).some(name =>
  Object.entries(figures).some(([figure, count]) => figure === name && count > 0),
)
process.exitCode = harm ? 1 : 0
