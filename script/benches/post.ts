/** The time from pick-up to hand-in of each Example, and how much of it no program of a step was running. */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { EXAMPLE_NAMES, setUpOf } from '../../apps/desktop/testing/examples/all-set-ups.ts'
import { makeExample } from '../../apps/desktop/testing/examples/made-post.ts'
import { openStudio } from '../../apps/desktop/testing/examples/studio.ts'

const AIM = { ms: 2000, share: 0.1 }

const named = process.argv.slice(2)
console.log(`${'Example'.padEnd(18)}   in all   outside its programs (aim: at most 2 s or a tenth)`)
for (const name of named.length > 0 ? named : EXAMPLE_NAMES) {
  const { tookMs, outsideMs } = await measure(name)
  const share = `${Math.round((100 * outsideMs) / tookMs)}%`.padStart(4)
  const verdict = outsideMs <= Math.max(AIM.ms, AIM.share * tookMs) ? '' : '   over the aim'
  console.log(`${name.padEnd(18)} ${seconds(tookMs)} ${seconds(outsideMs)} ${share}${verdict}`)
}

async function measure(name: string) {
  const studio = await openStudio()
  try {
    const noted = join(studio.service.dataFolder, 'programs.txt')
    studio.environment.BENCH_PROGRAMS_FILE = noted
    studio.environment.NODE_OPTIONS = `--import=${import.meta.resolve('./note-programs.ts')}`
    const example = await (await setUpOf(name)).pipeline({ language: 'en', short: false })
    const { tookMs } = await makeExample(studio, example)
    return { tookMs, outsideMs: tookMs - coveredMs(readFileSync(noted, 'utf8')) }
  } finally {
    await studio.end()
  }
}

/** Programs that ran side by side count once. */
function coveredMs(noted: string): number {
  const runs = noted
    .trim()
    .split('\n')
    .map(line => line.split(' ').map(Number))
  let covered = 0
  let reached = 0
  for (const [from = 0, to = 0] of runs.toSorted(([first = 0], [second = 0]) => first - second)) {
    covered += Math.max(to - Math.max(from, reached), 0)
    reached = Math.max(reached, to)
  }
  return covered
}

function seconds(ms: number): string {
  return `${(ms / 1000).toFixed(1)} s`.padStart(8)
}
