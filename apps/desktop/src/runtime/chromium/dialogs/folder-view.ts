/*
 * Reads a folder from disk and turns it into the rows and breadcrumbs of a picker. Names are
 * filtered first, then looked up in parallel, then narrowed to the wanted kind, worded and sorted.
 * A folder that cannot be read still gives a view, with a problem and no entries. The same test of
 * extensions decides which files are listed and whether a name to save needs one added.
 */
import type { Stats } from 'node:fs'
import { readdir, stat } from 'node:fs/promises'
import { basename, dirname, extname, join } from 'node:path'
import { describeFileSize } from '@vellora/records/core/file-size.ts'
import { type Language, spokenIn, t } from '@vellora/records/core/words.ts'
import type { FileKind } from '../../runtime.ts'
import type { FolderEntry, FolderView, Place } from './dialog-view.ts'

export type Wanted = {
  readonly files: boolean
  /** Without a filter, all files are listed. */
  readonly kind: FileKind | undefined
  readonly language: Language
}

type Found = { readonly name: string; readonly stats: Stats }

/** A folder as a picker shows it: folders first, nothing hidden, only files of the wanted kind. */
export async function readFolderView(path: string, wanted: Wanted): Promise<FolderView> {
  const { language } = wanted
  // Made once: a folder may hold thousands of files.
  const days = new Intl.DateTimeFormat(language === 'he' ? 'he' : 'en-GB', { dateStyle: 'medium' })
  // Compares numbers by value, so `file2` comes before `file10`.
  const alphabet = new Intl.Collator(language, { numeric: true })
  // A failure stays `undefined`, which tells an unreadable folder from an empty one below.
  const names = await readdir(path).catch(() => undefined)
  const found = await Promise.all((names ?? []).filter(isShown).map(name => readEntry(path, name)))
  return spokenIn(language, () => ({
    path,
    trail: trailTo(path),
    entries: found
      .flatMap(entry => (entry && isWanted(entry, wanted) ? [entry] : []))
      .map(entryView)
      .sort(inOrder),
    problem: names ? undefined : t('This folder cannot be opened.'),
  }))

  function entryView({ name, stats }: Found): FolderEntry {
    const isFolder = stats.isDirectory()
    return {
      name,
      path: join(path, name),
      isFolder,
      size: isFolder ? '' : describeFileSize(stats.size),
      changed: days.format(stats.mtime),
    }
  }

  function inOrder(one: FolderEntry, other: FolderEntry): number {
    // A folder against a file gives 0 - 1 = -1 and goes first; two of the same sort give 0, and
    // their names decide.
    return Number(other.isFolder) - Number(one.isFolder) || alphabet.compare(one.name, other.name)
  }
}

/** Appends the filter's first extension to a name that has none of its extensions. */
export function nameToSave(typed: string, kind: FileKind | undefined): string {
  // For a kind with `jpg`, `photo` becomes `photo.jpg`, `photo.JPG` stays, and `photo.txt` becomes
  // `photo.txt.jpg`. An empty name stays empty for the caller to refuse.
  const name = typed.trim()
  const [extension] = kind?.extensions ?? []
  return name === '' || extension === undefined || isOfKind(name, kind) ? name : `${name}.${extension}`
}

async function readEntry(folder: string, name: string): Promise<Found | undefined> {
  // `stat` follows links, so a link to a folder counts as a folder. An entry that fails, such as a
  // broken link, is dropped without spoiling the rest.
  return stat(join(folder, name)).then(
    stats => ({ name, stats }),
    () => undefined,
  )
}

function isShown(name: string): boolean {
  return !name.startsWith('.') && !name.startsWith('$')
}

function isWanted({ name, stats }: Found, { files, kind }: Wanted): boolean {
  // Folders pass whatever the filter, since they are the way to files further down.
  return stats.isDirectory() || (files && stats.isFile() && isOfKind(name, kind))
}

function isOfKind(name: string, kind: FileKind | undefined): boolean {
  // Extensions in a kind have no dot, and case does not matter; `*` accepts every name.
  const extension = extname(name).slice(1).toLowerCase()
  return !kind || kind.extensions.some(wanted => wanted === '*' || wanted.toLowerCase() === extension)
}

function trailTo(path: string): readonly Place[] {
  // The root is its own parent, which ends the recursion. Its base name is empty, so the path
  // serves as its name: `/home/a` gives `/`, `home`, `a`.
  const above = dirname(path)
  return [...(above === path ? [] : trailTo(above)), { name: basename(path) || path, path }]
}
