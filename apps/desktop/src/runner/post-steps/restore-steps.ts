import { mkdir } from 'node:fs/promises'
import { isAbsolute, relative } from 'node:path'
import { type Sentence, sentence } from '@vellora/records/core/sentence.ts'
import { isCostTool } from '@vellora/records/costs/cost-tools.ts'
import type { SpentByTool } from '@vellora/records/costs/spent-by-tool.ts'
import { type CarriedStep, carriedOnOf } from '@vellora/records/making/carry-on.ts'
import type { JournalEntry, StepJournal } from '@vellora/records/making/journal/step-journal.ts'
import type { StepFile } from '@vellora/records/making/step-files.ts'
import type { Clock } from '../../base/clock.ts'
import { remove } from '../../files/move-and-remove.ts'
import { writeWhole } from '../../files/write-atomically.ts'
import { LibraryCacheError } from '../../session/library-cache-error.ts'
import { writeStepJournal } from '../journal-file.ts'
import { inPostFolder } from '../run-step.ts'

export type RestoreOptions = {
  /** Puts a file of a step whole at a path. */
  readonly download?: (stepId: string, file: StepFile, to: string, signal?: AbortSignal) => Promise<void>
  readonly signal?: AbortSignal | undefined
  readonly clock?: Clock | undefined
  /** More was made than is carried on. */
  readonly partial?: boolean
  /** The entries of steps that are not finished, but ordered for. */
  readonly ordered?: StepJournal['steps']
  /** What was paid for that is made anew. */
  readonly spentBefore?: SpentByTool
}

/**
 * Puts what another Computer made into a Post's folder, and returns how many steps that was. The journal comes last:
 * a folder without one counts as empty, and is filled again. Where nothing is carried on, what was paid before is not
 * counted: whoever picks the Post up says OK to its whole price, and would otherwise be asked for it twice. So a Post
 * whose journal was damaged may buy something again without asking.
 */
export async function restoreSteps(
  postFolder: string,
  carried: readonly CarriedStep[],
  { clock, partial = false, ordered = {}, spentBefore = {}, ...options }: RestoreOptions,
): Promise<number> {
  if (carried.length === 0 && Object.keys(ordered).length === 0) return 0
  const steps = { ...(await restoreFiles(postFolder, carried, options)), ...ordered }
  const paidAnew = Object.keys(spentBefore).length > 0 && { spentBefore }
  const journal = { steps, carriedOn: carriedOnOf(carried, { partial }), ...paidAnew }
  await writeStepJournal(postFolder, journal, clock)
  return carried.length
}

/** Puts the steps into the folder, in place of what lies there of them, and returns their entries for the journal. */
export async function restoreFiles(
  postFolder: string,
  carried: readonly CarriedStep[],
  { download, signal }: Pick<RestoreOptions, 'download' | 'signal'>,
): Promise<StepJournal['steps']> {
  await mkdir(postFolder, { recursive: true })
  for (const { step, text, files } of carried) {
    // What lies there may be a link to another folder.
    await remove(inPostFolder(postFolder, step.id))
    if (text) {
      const output = placeInside(
        postFolder,
        step.writes,
        sentence('The step {id} writes a file that', { id: step.id }),
      )
      await writeWhole(output, JSON.stringify(text))
    }
    for (const file of files) {
      signal?.throwIfAborted()
      const place = placeInside(
        postFolder,
        file.path,
        sentence('The file {path} of the step {id}', { path: file.path, id: step.id }),
      )
      if (!download) {
        throw new LibraryCacheError(
          sentence('The step {id} left the file {path}, and there is nothing to download it with.', {
            id: step.id,
            path: file.path,
          }),
          false,
        )
      }
      await download(step.id, file, place, signal)
    }
  }
  return Object.fromEntries(carried.map(result => [result.step.id, entryOf(result)]))
}

/** What came from outside must not lead out of the folder. */
function placeInside(postFolder: string, path: string, what: Sentence): string {
  const place = inPostFolder(postFolder, path)
  const way = relative(postFolder, place)
  if (way !== '' && !way.startsWith('..') && !isAbsolute(way)) return place
  throw new LibraryCacheError(
    sentence("{what} is outside the Post's folder, so it is not restored.", { what }),
    false,
  )
}

function entryOf(result: CarriedStep): JournalEntry {
  const { step, attempts, assets, creditsUsed, startedAt, activeMs, size, fits } = result
  const job = creditsUsed > 0 &&
    isCostTool(step.tool) && { tool: step.tool, ids: { carried_on: step.id }, credits: creditsUsed }
  return {
    state: 'done',
    attempts,
    ...(assets.length > 0 && { assets }),
    ...(job && { jobs: [job] }),
    ...(startedAt !== undefined && { startedAt }),
    ...(activeMs !== undefined && { activeMs }),
    ...(size && { size }),
    ...(fits && { fits }),
  }
}
