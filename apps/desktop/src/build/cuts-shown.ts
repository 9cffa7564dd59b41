import { join } from 'node:path'
import type { Fix } from '@vellora/records/checks/fixes/check-fixes.ts'
import { valueRead } from '@vellora/records/core/parsed.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { cutsAtSeconds, readCutList } from '@vellora/records/steps/cut-list.ts'
import { CUT_FOOTAGE_ACTION } from '@vellora/records/steps/fresh-steps.ts'
import { tryReadJson } from '../files/json-file.ts'

const AT_SECONDS = /\bat (\d+(?:\.\d+)?) s\b/g

/** Tells each AI step that wrote a cut list in which of its cuts the findings lie. */
export async function withCutsShown(fix: Fix, steps: readonly Step[], folder: string): Promise<Fix> {
  const notes = Object.entries(fix.notes).map(async ([id, note]) => {
    const step = steps.find(each => each.id === id)
    const lines = step && isCutList(step, steps) ? await cutsOfProblems(fix, step, folder) : []
    return [id, lines.length === 0 ? note : noteWithCuts(note, lines)]
  })
  return { ...fix, notes: Object.fromEntries(await Promise.all(notes)) }
}

function isCutList({ writes }: Step, steps: readonly Step[]): boolean {
  return steps.some(({ settings }) => settings.action === CUT_FOOTAGE_ACTION && settings.cutList === writes)
}

async function cutsOfProblems(
  { problems }: Fix,
  { id, writes }: Step,
  folder: string,
): Promise<readonly string[]> {
  const seconds = problems
    .filter(({ step }) => step === id)
    .flatMap(({ where = '' }) => Array.from(where.matchAll(AT_SECONDS), ([, second]) => Number(second)))
  const cuts = valueRead(readCutList(await tryReadJson(join(folder, writes))))
  return cuts ? cutsAtSeconds(cuts, seconds) : []
}

function noteWithCuts(note: string, lines: readonly string[]): string {
  return [
    note,
    'Where in your cut list each of these is:',
    ...lines.map(line => `- ${line}`),
    'Choose those cuts again, from moments of the files that show what the words say (look at the stills of each file around them).',
  ].join('\n')
}
