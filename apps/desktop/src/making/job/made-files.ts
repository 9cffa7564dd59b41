import { readFile, stat } from 'node:fs/promises'
import { fieldsOf, isNotBlank } from '@vellora/records/core/parsed.ts'
import { reportedStep } from '@vellora/records/making/paid/tool-pause.ts'
import {
  TRIAL_MADE_FILES_MAX,
  type TrialMadeFile,
  trialMadeKindOf,
} from '@vellora/records/post-sheet/trial-made-files.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { writeWhole } from '../../files/write-atomically.ts'
import { inPostFolder } from '../../runner/run-step.ts'

const PAGE_JSON_MAX_BYTES = 5 * 1024 * 1024
const JSON_ENDING = /\.json$/i

/** What each step of a test Post left for the Members to look at. */
export async function madeFilesOf(
  folder: string,
  steps: readonly Pick<Step, 'id' | 'name' | 'writes'>[],
): Promise<readonly TrialMadeFile[]> {
  const files: TrialMadeFile[] = []
  for (const step of steps) {
    const path = (await writePageOut(folder, step.writes).catch(() => undefined)) ?? step.writes
    files.push({ step: reportedStep(step), kind: trialMadeKindOf(path), path })
  }
  if (files.length <= TRIAL_MADE_FILES_MAX) return files
  const worthMost = files.filter(({ kind }, index) => kind !== 'file' || index === files.length - 1)
  return worthMost.slice(-TRIAL_MADE_FILES_MAX)
}

/** Writes the HTML page that a JSON answer carries beside that answer, and returns its path. */
async function writePageOut(folder: string, path: string): Promise<string | undefined> {
  if (!JSON_ENDING.test(path)) return undefined
  const answer = inPostFolder(folder, path)
  const found = await stat(answer)
  if (!found.isFile() || found.size > PAGE_JSON_MAX_BYTES) return undefined
  const { html } = fieldsOf(JSON.parse(await readFile(answer, 'utf8')))
  if (!isNotBlank(html)) return undefined
  const page = path.replace(JSON_ENDING, '.html')
  await writeWhole(inPostFolder(folder, page), html)
  return page
}
