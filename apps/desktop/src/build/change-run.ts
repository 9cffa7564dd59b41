/** How the making process starts a change from the result before it. */
import { cp } from 'node:fs/promises'
import { join } from 'node:path'
import type { BuildChangeKept } from '@vellora/records/builds/build-change-kept.ts'
import { THE_LOOK_EARLIER } from '@vellora/records/builds/build-folder.ts'
import type { Fix } from '@vellora/records/checks/fixes/check-fixes.ts'
import { ownValue } from '@vellora/records/core/own-value.ts'
import { sameJson } from '@vellora/records/core/same-json.ts'
import { forgetLostOrder, sendBack } from '@vellora/records/making/journal/journal-changes.ts'
import type { StepJournal } from '@vellora/records/making/journal/step-journal.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { JOURNAL_FILE, readJournal, writeStepJournal } from '../runner/journal-file.ts'
import { exists } from '../runner/run-step.ts'
import { copyPostFolder, replaceFolder, sendFolderBack } from './post-folders.ts'

/** The folders are those of the run that is changed. */
export type ChangeJob = {
  readonly kept: BuildChangeKept
  readonly fix: Fix
  readonly draftBase: string
  readonly fullBase?: string
  readonly looksFrom?: string
}

/** Prepares a change's first try. One that had begun before carries on from its journal. */
export async function startChangeTry(change: ChangeJob, at: string, steps: readonly Step[]): Promise<void> {
  if (await exists(join(at, JOURNAL_FILE))) return
  await copyPostFolder(change.draftBase, at, copy => sendFolderBack(copy, steps, change.fix))
}

export async function carryEarlierLooks({ looksFrom }: ChangeJob, folder: string): Promise<void> {
  const from = looksFrom && join(looksFrom, THE_LOOK_EARLIER)
  if (from && (await exists(from))) await cp(from, join(folder, THE_LOOK_EARLIER), { force: false })
}

/**
 * Where a change's making in full starts, and the paid steps that it takes over from the full version before it.
 * `earliest` is the earliest step that a repair of this change went back to.
 */
export function changeFull(
  { kept, fullBase }: ChangeJob,
  ids: readonly string[],
  firstPaid: string,
  earliest = kept.from,
): { readonly from: string; readonly graft: readonly string[] } {
  if (fullBase === undefined) return { from: firstPaid, graft: [] }
  const paidAt = ids.indexOf(firstPaid)
  const changedAt = ids.indexOf(kept.from)
  const goneBack = Math.min(changedAt, ids.indexOf(earliest))
  const start = Math.max(paidAt, goneBack)
  const keep = goneBack === changedAt ? kept.keep : []
  return {
    from: ids[start] ?? firstPaid,
    graft: ids.filter((id, at) => at >= paidAt && (at < start || keep.includes(id))),
  }
}

/** Prepares the folder in which a change's best try is made in full. */
export function startChangeFull(
  change: ChangeJob,
  { best, at, ids, firstPaid }: { best: string; at: string; ids: readonly string[]; firstPaid: string },
): Promise<void> {
  const { draftBase, fullBase } = change
  return copyPostFolder(best, at, async copy => {
    const tried = await readJournal(copy)
    const inherited = (await readJournal(draftBase)).fixes?.length ?? 0
    const added = tried.fixes?.slice(inherited) ?? []
    const earliest = ids.find(id => added.some(fix => fix.from === id))
    const { from, graft } = changeFull(change, ids, firstPaid, earliest)

    const paid: StepJournal = fullBase === undefined ? { steps: {} } : await readJournal(fullBase)
    if (fullBase !== undefined)
      for (const id of graft) await replaceFolder(join(copy, id), join(fullBase, id))
    const fix: Fix = {
      ...change.fix,
      from,
      notes: joinedNotes(tried.fixes ?? [change.fix]),
      keep: graft.filter(id => ids.indexOf(id) > ids.indexOf(from)),
      problems: [],
    }
    const journal = sendBack(graftedJournal(tried, paid, ids, firstPaid), ids, fix)
    // An order without an answer stays, so that its tool is asked about it before anything is ordered again.
    const answered = ids.filter(id => !ownValue(journal.steps, id)?.ordering)
    await writeStepJournal(copy, answered.reduce(forgetLostOrder, journal))
  })
}

/**
 * Forgets an order that the version before a change never got an answer to, and that its tool cannot tell about.
 * Nobody is asked here, and the price of ordering again was agreed to. Returns false for an order of the change's own.
 */
export async function forgetEarlierOrder(
  { fullBase }: ChangeJob,
  folder: string,
  step: string,
): Promise<boolean> {
  if (fullBase === undefined) return false
  const journal = await readJournal(folder)
  const earlier = ownValue((await readJournal(fullBase)).steps, step)?.ordering
  if (!earlier || !sameJson(earlier, ownValue(journal.steps, step)?.ordering)) return false
  await writeStepJournal(folder, forgetLostOrder(journal, step))
  return true
}

function graftedJournal(
  tried: StepJournal,
  paid: StepJournal,
  ids: readonly string[],
  firstPaid: string,
): StepJournal {
  const paidAt = ids.indexOf(firstPaid)
  const entries = ids.flatMap((id, at) =>
    Object.entries((at < paidAt ? tried : paid).steps).filter(([step]) => step === id),
  )
  return { steps: Object.fromEntries(entries), ...(paid.spentBefore && { spentBefore: paid.spentBefore }) }
}

function joinedNotes(fixes: readonly Fix[]): Fix['notes'] {
  const notes = new Map<string, string>()
  for (const [step, note] of fixes.flatMap(fix => Object.entries(fix.notes))) {
    notes.set(step, notes.has(step) ? `${notes.get(step)}\n\n${note}` : note)
  }
  return Object.fromEntries(notes)
}
