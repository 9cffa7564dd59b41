import { describeFileSize } from '@vellora/records/core/file-size.ts'
import { type ReadResult, unreadable } from '@vellora/records/core/parsed.ts'
import { t, tn } from '@vellora/records/core/words.ts'
import { checkDroppedPaths } from '@vellora/records/library/dropped-files.ts'
import { describeFiling } from '@vellora/records/library/filing-outcome.ts'
import type { DropMeasure, FilingDone } from '@vellora/records/library/filing-progress.ts'
import { describeOverRoom, isOverRoom, type LibraryRoom } from '@vellora/records/library/library-room.ts'
import type { MyPage } from '@vellora/records/people/my-pages.ts'
import { localTimeZone, shortDateInZone } from './dates.ts'
import { shownFolderName } from './library.ts'

export function uploadsOffWords(): string {
  return t('Adding files is off while the Library is over its storage.')
}

/** The paths of a drop, or why it is not even measured. A path is empty for a file that is not on this Computer. */
export function admitDrop(
  page: Pick<MyPage, 'access' | 'name'>,
  paths: readonly string[],
  isOver: boolean,
): ReadResult<readonly string[]> {
  if (page.access === 'viewer') {
    return unreadable(
      t("You're a Viewer on {name}, so you can't add files to its Library.", { name: page.name }),
    )
  }
  if (isOver) return unreadable(uploadsOffWords())
  if (paths.length > 0 && paths.every(path => path === '')) {
    return unreadable(t('What was dropped is not a file on this Computer. Save it first, then drop it.'))
  }
  return checkDroppedPaths(paths)
}

export function uploadQuestionWords({ files, bytes, folderName }: DropMeasure) {
  const values = { count: files.toLocaleString('en-US'), folderName: folderName ?? '' }
  return {
    title:
      folderName === undefined
        ? tn(files, 'Upload 1 file to the Library?', 'Upload {count} files to the Library?', values)
        : tn(files, 'Upload 1 file into {folderName}?', 'Upload {count} files into {folderName}?', values),
    lead: t('{size} in all. The agent files each one into a Folder, and you can cancel while it uploads.', {
      size: describeFileSize(bytes),
    }),
  }
}

/** The main process names Folders as they are stored. */
export function filingOutcomeWords({ filed, notFiled, cancelled }: FilingDone) {
  return describeFiling({
    filed: filed.map(entry => ({ ...entry, folderName: shownFolderName({ name: entry.folderName }) })),
    notFiled,
    cancelled,
  })
}

/** `undefined` while the Library fits. */
export function storageNoticeWords(room: LibraryRoom | undefined, now: number) {
  if (!isOverRoom(room)) return undefined
  const over = describeOverRoom(room)
  const day = room.graceEnds && shortDateInZone(room.graceEnds, now, room.timeZone ?? localTimeZone())
  return {
    title: t('The Library is over its storage.'),
    text: day
      ? t('It {over}: delete files until it fits, or its oldest files are deleted on {day}.', { over, day })
      : t('It {over}: delete files until it fits.', { over }),
  }
}
