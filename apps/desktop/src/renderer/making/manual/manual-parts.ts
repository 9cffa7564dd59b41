import { ownValue } from '@vellora/records/core/own-value.ts'
import { areStrings } from '@vellora/records/core/parsed.ts'
import { t } from '@vellora/records/core/words.ts'
import { type BlankField, blankRequired, GROUPS } from '@vellora/records/making/manual/manual-fields.ts'
import type { CardField, ManualEdits } from '@vellora/records/making/manual/manual-making-state.ts'
import { type ManualGroup, manualLanes } from '../../logic/posts/manual-making.ts'

/** Fields of a step's result that are shown and approved together. The label is in the window's language. */
export type ManualPart = ManualGroup & { readonly id: string; readonly label: string }

/** Stands for the whole of a step. */
export const WHOLE_STEP: ManualPart = { id: 'step', label: '', kind: 'read_only', keys: [] }

/** A group is formed only around one of these; a lone title or author is a part of its own. */
const GROUP_CORES: Readonly<Record<(typeof GROUPS)[number]['id'], readonly string[]>> = {
  story: ['quote', 'hook', 'script'],
  platforms: ['captions'],
  on_screen: ['key_word', 'key_words', 'visuals'],
}

/** In the order of their first fields; never empty. */
export function manualPartsOf(fields: readonly CardField[]): readonly [ManualPart, ...ManualPart[]] {
  const present = fields.map(({ key }) => key)
  const groups = GROUPS.filter(({ id }) => GROUP_CORES[id].some(key => present.includes(key))).map(
    (group): ManualPart => ({
      ...group,
      label: t(group.label),
      keys: group.keys.filter(key => present.includes(key)),
    }),
  )
  const lanes = manualLanes(fields.filter(({ key }) => !groups.some(({ keys }) => keys.includes(key))))
  const placeOf = ({ keys }: ManualPart) => present.findIndex(key => keys.includes(key))
  const [first = WHOLE_STEP, ...rest] = [...groups, ...lanes].sort(
    (one, other) => placeOf(one) - placeOf(other),
  )
  return [first, ...rest]
}

export function fieldsOfPart({ keys }: ManualPart, fields: readonly CardField[]): readonly CardField[] {
  return keys.flatMap(key => fields.filter(field => field.key === key))
}

export function blanksIn(parts: readonly ManualPart[], fields: readonly CardField[]): readonly BlankField[] {
  return blankRequired(parts.flatMap(part => fieldsOfPart(part, fields))).map(blank => ({
    ...blank,
    label: t(blank.label),
  }))
}

/** The fields as they stand on the screen, unsaved edits included. */
export function withEdits(fields: readonly CardField[], edits: ManualEdits): readonly CardField[] {
  return fields.map(field => {
    const value = ownValue(edits, field.key)
    if (value === undefined) return field
    if (typeof value === 'string')
      return field.kind === 'text' || field.kind === 'choice' ? { ...field, value } : field
    if (areStrings(value)) return field.kind === 'lines' ? { ...field, value } : field
    return field.kind === 'captions' ? { ...field, value } : field
  })
}

/** An approval counts for these values only, so a part that changed since is shown again. */
export function partValues(part: ManualPart, fields: readonly CardField[]): string {
  return JSON.stringify([part.id, ...fieldsOfPart(part, fields).map(({ value }) => value)])
}

const LEAD = /^About ([^:]+): /

/** Begins a note about one part. It names the keys: the AI knows the fields by them, in any language. */
export function noteLead({ keys }: ManualPart): string {
  return keys.length === 0 ? '' : `About ${keys.join(', ')}: `
}

export function readNote(
  note: string,
  parts: readonly ManualPart[],
): { readonly part?: ManualPart; readonly text: string } {
  // The answer to a note may have other fields than the one that it was about.
  const [lead = '', keys = ''] = LEAD.exec(note) ?? []
  const part = parts.find(each => keys.split(', ').some(key => each.keys.includes(key)))
  return part ? { part, text: note.slice(lead.length) } : { text: note }
}
