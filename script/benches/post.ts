/**
 * The time from pick-up to hand-in of each Example, and how much of it neither a program of a step was running nor a paid
 * tool at work.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { EXAMPLE_NAMES, setUpOf } from '../../apps/desktop/testing/examples/all-set-ups.ts'
import { makeExample } from '../../apps/desktop/testing/examples/made-post.ts'
import { openStudio } from '../../apps/desktop/testing/examples/studio.ts'
import type { Span } from '../../apps/desktop/testing/stand-ins/paid-tools/paid-tools.ts'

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
  // A paid tool's job is over at once: how long Vellora waits before it asks again says nothing about Vellora.
  const studio = await openStudio({ workMs: 0 })
  try {
    const noted = join(studio.service.dataFolder, 'programs.txt')
    studio.environment.BENCH_PROGRAMS_FILE = noted
    studio.environment.NODE_OPTIONS = `--import=${import.meta.resolve('./note-programs.ts')}`
    const example = await (await setUpOf(name)).pipeline({ language: 'en', short: false })
    const { tookMs } = await makeExample(studio, example)
    const programs = readFileSync(noted, 'utf8').trim().split('\n').map(readSpan)
    return { tookMs, outsideMs: tookMs - coveredMs([...programs, ...studio.paidTools.madeFiles()]) }
  } finally {
    await studio.end()
  }
}

function readSpan(line: string): Span {
  const [from = 0, to = 0] = line.split(' ').map(Number)
  return { from, to }
}

/** What ran side by side counts once. */
function coveredMs(spans: readonly Span[]): number {
  let covered = 0
  let reached = 0
  for (const { from, to } of spans.toSorted((first, second) => first.from - second.from)) {
    covered += Math.max(to - Math.max(from, reached), 0)
    reached = Math.max(reached, to)
  }
  return covered
}

function seconds(ms: number): string {
  return `${(ms / 1000).toFixed(1)} s`.padStart(8)
}
