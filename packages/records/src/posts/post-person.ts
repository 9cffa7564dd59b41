import { fieldsOf, isText } from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'

/** Somebody who did something with a Post. */
export type PostPerson = { readonly id: string; readonly username: string }

export function readPostPerson(value: unknown): PostPerson | undefined {
  const { id, username } = fieldsOf(value)
  return isRecordId(id) && isText(username) ? { id, username } : undefined
}
