import { fieldsOf, isText } from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'

/** Somebody as others are told of them. */
export type NamedUser = { readonly id: string; readonly username: string }

export function readNamedUser(value: unknown): NamedUser | undefined {
  const { id, username } = fieldsOf(value)
  return isRecordId(id) && isText(username) ? { id, username } : undefined
}
