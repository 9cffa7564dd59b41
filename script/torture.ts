/** Prints what became of money, journals, Posts and processes; ends with a failure when any of them came to harm. */
import { availableParallelism } from 'node:os'
import { killRealProcesses } from '../apps/desktop/testing/torture/real-kills.ts'
import { torture } from '../apps/desktop/testing/torture/torture.ts'
import { HARM, namesOf, SUFFERED } from '../apps/desktop/testing/torture/torture-figures.ts'

const [rounds = 200, seed = Date.now() % 1_000_000, realRounds = 6] = process.argv.slice(2).map(Number)
const startedAt = Date.now()
const log = console.log
log(`${rounds} rounds, and ${realRounds} in the real application; seed ${seed}`)
const played = await torture({ rounds, seed, atOnce: Math.min(rounds, availableParallelism()), log })
const real = await killRealProcesses({ rounds: realRounds, seed, log })
const minutes = (Date.now() - startedAt) / 60_000

log(`\n${minutes.toFixed(1)} minutes`)
const words = { ...SUFFERED, ...HARM }
for (const name of namesOf(words)) log(`${String(played[name] + real[name]).padStart(6)}  ${words[name]}`)
process.exitCode = namesOf(HARM).some(name => played[name] + real[name] > 0) ? 1 : 0
