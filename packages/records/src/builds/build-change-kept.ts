import type { Fix } from '../checks/fixes/check-fixes.ts'
import { readRepair } from '../checks/fixes/repairs.ts'
import { fieldsOf, isText, isTextList, isTime } from '../core/parsed.ts'
import { redoNotes } from '../making/redo/redo-plan.ts'
import type { Step } from '../recipes/recipe.ts'
import type { AskedChange, BuildChangeKept, BuildRecord } from './build-folder.ts'

export function readBuildChangeKept(value: unknown): BuildChangeKept | undefined {
  const { change, from, parts, keep, earlier } = fieldsOf(value)
  const { asked, fixed } = fieldsOf(earlier)
  const own = readAsked(value)
  if (change !== 1 || !own || !isText(from) || !isTextList(parts) || !isTextList(keep)) return undefined
  if (!Array.isArray(asked) || !Array.isArray(fixed)) return undefined
  const before = Array.from(asked, readAsked).filter(each => each !== undefined)
  if (before.length < asked.length) return undefined
  const repairs = Array.from(fixed, readRepair).filter(repair => repair !== undefined)
  return { change, ...own, parts, from, keep, earlier: { asked: before, fixed: repairs } }
}

/** The way back into the Recipe by which a change begins. */
export function changeFix({ from, keep, sentence }: BuildChangeKept, steps: readonly Step[]): Fix {
  const notes = Object.entries(redoNotes(steps, from, sentence)).filter(([step]) => !keep.includes(step))
  return {
    from,
    notes: Object.fromEntries(notes),
    ...(keep.length > 0 && { keep }),
    problems: [],
    byPerson: true,
  }
}

/** Every change that the Member has asked for in a Build, oldest first. */
export function buildChangesOf({ change }: Pick<BuildRecord, 'change'>): readonly AskedChange[] {
  const kept = readBuildChangeKept(change)
  return kept ? [...kept.earlier.asked, { sentence: kept.sentence, at: kept.at }] : []
}

/** A later fix of a change; the notes to its steps repeat the change. */
export function changeKeptInNotes(fix: Fix, sentence: string): Fix {
  const reminder = `The person had also asked for this change, which still holds:\n"""\n${sentence}\n"""`
  const notes = Object.entries(fix.notes).map(([step, note]) => [step, `${note}\n\n${reminder}`])
  return { ...fix, notes: Object.fromEntries(notes) }
}

function readAsked(value: unknown): AskedChange | undefined {
  const { sentence, at } = fieldsOf(value)
  return isText(sentence) && isTime(at) ? { sentence, at } : undefined
}
