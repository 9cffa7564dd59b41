/** Prints what became of money, journals, Posts and processes; ends with a failure when any of them came to harm. */
import { availableParallelism } from 'node:os'
import { fillServiceDisk } from '../apps/desktop/testing/torture/fill-service-disk.ts'
import { killRealProcesses } from '../apps/desktop/testing/torture/real-kills.ts'
import { torture } from '../apps/desktop/testing/torture/torture.ts'
import {
  HARM,
  namesOf,
  SUFFERED,
  type TortureFigures,
} from '../apps/desktop/testing/torture/torture-figures.ts'

/**
 * Runs three trials one after another with the same seed, then adds up their figures by name.
 * Numbers come by position: `40 7` means 40 rounds with seed 7, and the defaults for the rest. The
 * seed is printed first, so that a later run can be given it again.
 */
const [rounds = 200, seed = Date.now() % 1_000_000, realRounds = 6, fullDisks = 50] = process.argv
  .slice(2)
  .map(Number)
const startedAt = Date.now()
const log = console.log
log(`${rounds} rounds, ${realRounds} in the real application, and ${fullDisks} full disks; seed ${seed}`)
let ended = 0
const onRoundEnd = () => {
  ended += 1
  if (ended % 20 === 0) log(`${ended} rounds after ${((Date.now() - startedAt) / 60_000).toFixed(1)} minutes`)
}
/**
 * With 8 threads to use, 3 rounds give 3 at once, and 200 give 8.
 */
const atOnce = Math.min(rounds, availableParallelism())
const played = await torture({ rounds, seed, atOnce, log, onRoundEnd })
const real = await killRealProcesses({ rounds: realRounds, seed, log })
const online = await fillServiceDisk({ times: fullDisks, seed, log })
const minutes = (Date.now() - startedAt) / 60_000

log(`\n${minutes.toFixed(1)} minutes`)
const words = { ...SUFFERED, ...HARM }
/**
 * Each trial must return a number for every name: one undefined makes the sum NaN, which `> 0`
 * below takes for no harm.
 */
const countOf = (name: keyof TortureFigures) => played[name] + real[name] + online[name]
for (const name of namesOf(words)) log(`${String(countOf(name)).padStart(6)}  ${words[name]}`)
// What is only in SUFFERED is printed but fails nothing.
process.exitCode = namesOf(HARM).some(name => countOf(name) > 0) ? 1 : 0
