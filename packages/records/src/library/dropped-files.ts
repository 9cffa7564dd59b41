import { describeFileSize } from '../core/file-size.ts'
import { isText, type ReadResult, unreadable } from '../core/parsed.ts'
import { t } from '../core/words.ts'
import { hasHiddenCharacter } from '../people/page.ts'
import { ASSET_MAX_BYTES, ASSET_NAME_MAX } from './library.ts'
import type { LibraryRoom } from './library-room.ts'

/** The most files of one drop, with those in its folders; also the most that a chat message carries. */
export const FILING_FILES_MAX = 20_000
const DROPPED_PATHS_MAX = FILING_FILES_MAX
/** How many folders down a dropped folder is looked through. */
export const FILING_FOLDER_DEPTH_MAX = 10

const SYSTEM_FILES: readonly string[] = ['desktop.ini', 'thumbs.db']

/** Whether an entry of a dropped folder is one that people don't see, so that it isn't filed. */
export function isHiddenFolderEntry(name: string): boolean {
  return name.startsWith('.') || SYSTEM_FILES.includes(name.toLowerCase())
}

/** Why a file can't go into the Library. */
export function droppedFileProblem({
  name,
  isFile,
  size,
}: {
  readonly name: string
  /** False for a folder, a device or the like. */
  readonly isFile: boolean
  readonly size: number
}): string | undefined {
  if (!isFile) return t('Vellora files only ordinary files, and "{name}" is not one.', { name })
  if (size < 1) return t('The file "{name}" is empty, and the Library holds no empty file.', { name })
  if (size > ASSET_MAX_BYTES) {
    return t('The file "{name}" is too big to add ({size}). Files in the Library can be up to {most}.', {
      name,
      size: describeFileSize(size),
      most: describeFileSize(ASSET_MAX_BYTES),
    })
  }
  if (name.length > ASSET_NAME_MAX) {
    return t(
      'The file "{name}" has a name of more than {most} characters, which an Asset\'s name may not be. Rename it, then drop it again.',
      { name, most: ASSET_NAME_MAX },
    )
  }
  if (hasHiddenCharacter(name)) {
    return t(
      'The file "{name}" has a character in its name that shows nothing, which an Asset\'s name may not have. Rename it, then drop it again.',
      { name },
    )
  }
  return undefined
}

/** Why a drop does not fit into the Library. */
export function dropOverRoomProblem(
  room: Pick<LibraryRoom, 'usedBytes' | 'maxBytes'> | undefined,
  bytes: number,
): string | undefined {
  if (!room || room.maxBytes === null) return undefined
  const left = Math.max(0, room.maxBytes - room.usedBytes)
  if (bytes <= left) return undefined
  return t(
    'These files come to {size}, and the Library has {left} of storage left. Nothing was filed. Drop fewer files, or delete some first.',
    { size: describeFileSize(bytes), left: describeFileSize(left) },
  )
}

/** The paths of a drop, as the window sent them. */
export function checkDroppedPaths(value: unknown): ReadResult<readonly string[]> {
  if (!Array.isArray(value) || !Array.from(value).every(isPath)) {
    return unreadable(t('Vellora could not tell which files were dropped.'))
  }
  if (value.length === 0) return unreadable(t('No file was dropped.'))
  if (value.length > DROPPED_PATHS_MAX) {
    return unreadable(
      t(
        'That was {length} files and folders dropped at once, which is more than Vellora looks through at once. Drop them in parts.',
        { length: value.length.toLocaleString('en-US') },
      ),
    )
  }
  return { ok: true, value }
}

export function emptyFolderProblem(name: string): string {
  return t('The folder "{name}" has no files to file.', { name })
}

export function deepFolderProblem(name: string): string {
  return t('The folder "{name}" is more than {most} folders down, so the files in it were not filed.', {
    name,
    most: FILING_FOLDER_DEPTH_MAX,
  })
}

export function tooManyFilesProblem(): string {
  return t(
    'That drop holds more than {count} files, which is more than Vellora looks through at once. Nothing was filed. Drop its folders one at a time.',
    { count: FILING_FILES_MAX.toLocaleString('en-US') },
  )
}

export function tooMuchInFoldersProblem(): string {
  return t(
    'The folders in that drop hold too much to look through, so nothing was filed. Drop the files you want filed.',
  )
}

function isPath(value: unknown): value is string {
  return isText(value) && !value.includes('\0')
}
