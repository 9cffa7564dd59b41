import { textStart } from '@vellora/records/core/cut-text.ts'
import { describeFileSize } from '@vellora/records/core/file-size.ts'
import { joinedWithAnd } from '@vellora/records/core/joined-words.ts'
import { t, tn, wordsLocale } from '@vellora/records/core/words.ts'
import {
  type AssetType,
  type LibraryAsset,
  type LibraryFolder,
  MADE_FOLDER_WORDS,
} from '@vellora/records/library/library.ts'
import type { LibraryContents } from '@vellora/records/library/library-cache.ts'
import { ASSET_GONE } from '@vellora/records/library/library-edit.ts'
import { FOLDER_GONE, folderAndInside, folderPath, foldersIn } from '@vellora/records/library/library-tree.ts'

const KIND_WORDS: Readonly<Record<AssetType, () => string>> = {
  image: () => t('Image'),
  video: () => t('Video'),
  audio: () => t('Audio'),
  font: () => t('Font'),
  document: () => t('Document'),
}

const SHORT_NAME_MAX = 48

export function kindWord(type: AssetType): string {
  return KIND_WORDS[type]()
}

/** "Video · 48 MB" */
export function describeAsset({ type, size }: Pick<LibraryAsset, 'type' | 'size'>): string {
  return `${kindWord(type)} · ${describeFileSize(size)}`
}

/** The Folders that Vellora makes itself are named in the window's language. */
export function shownFolderName({ name }: Pick<LibraryFolder, 'name'>): string {
  const word = MADE_FOLDER_WORDS.get(name)
  return word === undefined ? name : t(word)
}

export function folderPathWords(folders: readonly LibraryFolder[], folderId: string): string {
  return folderPath(folders, folderId).map(shownFolderName).join(' / ')
}

/** A name for a sentence. A long one loses its middle, since its ending says what it is. */
export function shortName(name: string): string {
  const letters = [...name.trim()]
  const isLong = letters.length > SHORT_NAME_MAX
  return (isLong ? [...letters.slice(0, SHORT_NAME_MAX - 13), '…', ...letters.slice(-12)] : letters).join('')
}

export function quotedName(name: string): string {
  return t('“{name}”', { name: shortName(name) })
}

export function assetCountWords(count: number): string {
  return tn(count, '1 Asset', '{count} Assets', { count: countText(count) })
}

/** As every count of the Library reads: "3,021". */
export function countText(count: number): string {
  return count.toLocaleString(wordsLocale())
}

/** "2 Assets and 1 Folder" */
export function itemCountWords(assets: number, folders: number): string {
  if (folders === 0) return assetCountWords(assets)
  return joinedWithAnd([...(assets > 0 ? [assetCountWords(assets)] : []), folderCountWords(folders)])
}

/** Counts the Folders right inside one, and the files at any depth below it. */
export function folderCountsLine(
  { folders, assets }: LibraryContents,
  folderId: string,
  leftOutIds: ReadonlySet<string> = new Set(),
): string {
  const inside = folderAndInside(folders, folderId)
  const files = assets.filter(asset => inside.has(asset.folderId))
  const subFolders = foldersIn(folders, folderId).length
  const leftOut = files.filter(({ id }) => leftOutIds.has(id)).length
  return [
    ...(subFolders > 0 ? [folderCountWords(subFolders)] : []),
    tn(files.length, '1 file', '{count} files', { count: countText(files.length) }),
    ...(leftOut > 0 ? [t('{count} not used', { count: countText(leftOut) })] : []),
  ].join(' · ')
}

export function goneFromLibraryWords(kind: 'folder' | 'asset'): string {
  return t(kind === 'folder' ? FOLDER_GONE : ASSET_GONE)
}

/** "Photo (copy 2).jpg". `taken` holds the names in use, in lower case. */
export function uniqueCopyName(
  name: string,
  taken: ReadonlySet<string>,
  {
    keepEnding,
    copyWord,
    max,
  }: { readonly keepEnding: boolean; readonly copyWord: string; readonly max: number },
): string {
  const dot = keepEnding ? name.lastIndexOf('.') : -1
  const [base, ending] = dot > 0 ? [name.slice(0, dot), name.slice(dot)] : [name, '']
  let candidate = name
  for (let copies = 1; taken.has(candidate.toLocaleLowerCase()); copies++) {
    const mark = copies === 1 ? ` (${copyWord})` : ` (${copyWord} ${copies})`
    candidate = textStart(base, Math.max(1, max - mark.length - ending.length)) + mark + ending
  }
  return candidate
}

function folderCountWords(count: number): string {
  return tn(count, '1 Folder', '{count} Folders', { count: countText(count) })
}
