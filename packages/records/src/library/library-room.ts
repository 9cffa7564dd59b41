import { describeFileSize } from '../core/file-size.ts'
import { fieldsOf, isCount, isText, isTime } from '../core/parsed.ts'
import { t } from '../core/words.ts'
import { BEING_MADE_STATES, type PostState } from '../posts/post-states.ts'

/** How long a Library may stay over its storage before its oldest files are deleted. */
export const LIBRARY_GRACE_DAYS = 30

/** The Posts whose files are kept even then. */
export const LIBRARY_PROTECTING_POST_STATES: readonly PostState[] = [
  ...BEING_MADE_STATES,
  'needs_approval',
  'scheduled',
  'publishing',
]

export type LibraryRoom = {
  readonly usedBytes: number
  /** Null for no limit. */
  readonly maxBytes: number | null
  /** When a Library that is over its storage has to fit, and the zone to say it in. */
  readonly graceEnds?: string
  readonly timeZone?: string
}

type LimitedRoom = LibraryRoom & { readonly maxBytes: number }

/** The room that stands at the top of a Library's answer. */
export function readLibraryRoom(body: unknown): LibraryRoom | undefined {
  const { usedBytes, maxBytes, graceEnds, timeZone } = fieldsOf(body)
  if (!isCount(usedBytes) || !(maxBytes === null || isCount(maxBytes))) return undefined
  if (!isTime(graceEnds)) return { usedBytes, maxBytes }
  return { usedBytes, maxBytes, graceEnds, ...(isText(timeZone) && { timeZone }) }
}

/** The room that the online service names when it takes no more files. */
export function readLibraryFull(body: unknown): LibraryRoom | undefined {
  const { heldBytes, maxBytes } = fieldsOf(body)
  return readLibraryRoom({ usedBytes: heldBytes, maxBytes })
}

export function isOverRoom(room: LibraryRoom | undefined): room is LimitedRoom {
  return room !== undefined && room.maxBytes !== null && room.usedBytes > room.maxBytes
}

/** What a Library holds against what it may hold, to follow "it". */
export function describeOverRoom({ usedBytes, maxBytes }: LimitedRoom): string {
  const used = describeFileSize(usedBytes)
  const max = describeFileSize(maxBytes)
  return used === max
    ? t('holds a little more than the {has} the Plan has', { has: max })
    : t('holds {holds} and the Plan has {has}', { holds: used, has: max })
}

export function overRoomReason(room: LimitedRoom): string {
  return t('The Library is over its storage: it {over}.', {
    over: describeOverRoom(room),
  })
}
