import { fieldsOf, isRecord, isTextList } from './parsed.ts'
import { sameJson } from './same-json.ts'

/** What a field, or a list of texts, becomes of how it was before an edit, in the edit, and as somebody saved it since. */
type Merge = (before: unknown, edited: unknown, saved: unknown) => unknown

/** An unsaved edit on top of what somebody else saved meanwhile; where both changed one thing, the edit wins. */
export function rebasedEdit<Settings extends object>(
  before: Settings,
  edited: Settings,
  saved: Settings,
): Settings {
  return { ...saved, ...merged(before, edited, saved, ontoSaved) }
}

/** What the same edit is based on then: it still tells what both have changed. */
export function rebasedBasis<Settings extends object>(
  before: Settings,
  edited: Settings,
  saved: Settings,
): Settings {
  return {
    ...saved,
    ...merged(before, edited, saved, (old, now, theirs) => (sameJson(now, old) ? theirs : old)),
  }
}

/** Whether an edit would replace what somebody else saved since. Lists are joined. */
export function replacesOthers(before: object, edited: object, saved: object): boolean {
  let replaces = false
  merged(before, edited, saved, (old, now, theirs) => {
    const areLists = isTextList(old) && isTextList(now) && isTextList(theirs)
    replaces ||= !areLists && !sameJson(now, old) && !sameJson(theirs, old) && !sameJson(now, theirs)
  })
  return replaces
}

function merged(before: object, edited: object, saved: object, merge: Merge): Record<string, unknown> {
  const [old, now, theirs] = [fieldsOf(before), fieldsOf(edited), fieldsOf(saved)]
  const names = [...new Set([...Object.keys(old), ...Object.keys(now)])]
  return Object.fromEntries(
    names.map(name => {
      const [was, is, has] = [old[name], now[name], theirs[name]]
      const areRecords = isRecord(was) && isRecord(is) && isRecord(has)
      return [name, areRecords ? { ...has, ...merged(was, is, has, merge) } : merge(was, is, has)]
    }),
  )
}

function ontoSaved(before: unknown, edited: unknown, saved: unknown): unknown {
  if (sameJson(edited, before)) return saved
  if (!isTextList(before) || !isTextList(edited) || !isTextList(saved)) return edited
  const kept = saved.filter(text => edited.includes(text) || !before.includes(text))
  return [...kept, ...edited.filter(text => !before.includes(text) && !saved.includes(text))]
}
