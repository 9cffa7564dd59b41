import { fieldsOf, isString, isTextList, valueRead } from '@vellora/records/core/parsed.ts'
import type {
  CardField,
  ManualEdits,
  ManualEditValue,
} from '@vellora/records/making/manual/manual-making-state.ts'
import { readAgentCaptions } from '@vellora/records/posts/captions/agent-captions.ts'
import { withEdits } from './manual-parts.ts'

/** Unsaved edits, by step id. */
export type StepEdits = Readonly<Record<string, ManualEdits>>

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

/** Reads edits that were kept over a crash; what does not read is left out. */
export function readStepEdits(value: unknown): StepEdits {
  const steps = Object.entries(fieldsOf(value)).map(([step, given]): [string, ManualEdits] => {
    const edits = Object.entries(fieldsOf(given)).flatMap(([key, edit]) => {
      const read = isString(edit) || isTextList(edit) ? edit : valueRead(readAgentCaptions(edit))
      return read === undefined ? [] : [[key, read] as const]
    })
    return [step, Object.fromEntries(edits)]
  })
  return Object.fromEntries(steps)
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
