import type {
  CardField,
  ManualEdits,
  ManualEditValue,
} from '@vellora/records/making/manual/manual-making-state.ts'
import { withEdits } from './manual-parts.ts'

/** What the fields of one card share. */
export type FieldEditing = {
  /** As the step wrote them. */
  readonly fields: readonly CardField[]
  readonly edits: ManualEdits
  readonly onEdits: (edits: ManualEdits) => void
  readonly editable: boolean
}

/** A field as it stands on the screen. */
export function editedField({ fields, edits }: FieldEditing, key: string): CardField | undefined {
  return withEdits(fields, edits).find(field => field.key === key)
}

/** A value typed back to the step's own is no edit any more. */
export function editField(
  { edits, onEdits }: FieldEditing,
  { key, value: own }: CardField,
  value: ManualEditValue,
): void {
  const { [key]: _, ...others } = edits
  onEdits(JSON.stringify(value) === JSON.stringify(own) ? others : { ...others, [key]: value })
}
