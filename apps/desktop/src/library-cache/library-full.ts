import { describeFileSize } from '@vellora/records/core/file-size.ts'
import { fieldsOf, isPositive } from '@vellora/records/core/parsed.ts'
import { isOverRoom, readLibraryFull } from '@vellora/records/library/library-room.ts'
import type { OnlineAnswered } from '../session/online-service.ts'

export function isLibraryFull({ status, body }: OnlineAnswered): boolean {
  return status === 413 && fieldsOf(body).error === 'library_full'
}

/** The limit that a "library_full" answer names, as a file size. */
export function libraryRoomIn(body: unknown): string | undefined {
  const { maxBytes } = fieldsOf(body)
  return isPositive(maxBytes) ? describeFileSize(maxBytes) : undefined
}

/** The room of a "library_full" answer, when the Library already holds more than it may. */
export function libraryOverRoomIn(body: unknown) {
  const room = readLibraryFull(body)
  return isOverRoom(room) ? room : undefined
}
