/*
 * Merges three copies of a settings object field by field: an untouched field takes the saved
 * value, a changed one keeps the edit. Lists of texts are merged item by item, and nested records
 * go through `rebasedEdit` again.
 */
import { isRecord, isTextList } from '@vellora/records/core/parsed.ts'
import { sameJson } from '@vellora/records/core/same-json.ts'

/** An unsaved edit on top of what somebody else saved meanwhile; where both changed one thing, the edit wins. */
export function rebasedEdit<Settings extends object>(
  before: Settings,
  edited: Settings,
  saved: Settings,
): Settings {
  const old = new Map(Object.entries(before))
  const now = new Map(Object.entries(saved))
  const fields = Object.entries(edited).map(([name, value]) => [
    name,
    rebasedValue(old.get(name), value, now.get(name)),
  ])
  // Fields that only `saved` has are kept.
  return { ...saved, ...Object.fromEntries(fields) }
}

function rebasedValue(before: unknown, edited: unknown, saved: unknown): unknown {
  if (sameJson(edited, before)) return saved
  if (isTextList(before) && isTextList(edited) && isTextList(saved)) {
    // From [a, b], an edit to [a, c] and a save of [a, b, d] give [a, d, c]: b was removed, d came
    // from the save, and c goes last.
    const kept = saved.filter(text => edited.includes(text) || !before.includes(text))
    return [...kept, ...edited.filter(text => !before.includes(text) && !saved.includes(text))]
  }
  return isRecord(before) && isRecord(edited) && isRecord(saved) ? rebasedEdit(before, edited, saved) : edited
}
