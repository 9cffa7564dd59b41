import { isText } from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import { type Read, readerOf } from '../core/shape.ts'

/** Somebody as others are told of them. */
export const readNamedUser = readerOf({ id: isRecordId, username: isText })
export type NamedUser = Read<typeof readNamedUser>
