import type { Dirent } from 'node:fs'
import { lstat, opendir, realpath, stat } from 'node:fs/promises'
import { homedir } from 'node:os'
import { basename, join, sep } from 'node:path'
import { asSentence, sentence, sentenceBy, type Wording } from '@vellora/records/core/sentence.ts'
import {
  deepFolderProblem,
  droppedFileProblem,
  emptyFolderProblem,
  FILING_FILES_MAX,
  FILING_FOLDER_DEPTH_MAX,
  isHiddenFolderEntry,
  tooManyFilesProblem,
  tooMuchInFoldersProblem,
} from '@vellora/records/library/dropped-files.ts'
import type { NotFiledEntry } from '@vellora/records/library/filing-progress.ts'
import { translated } from '@vellora/records/making/failure-words.ts'
import { WordedError } from '../base/worded-error.ts'
import { describeFailure } from '../session/describe-failure.ts'
import { notFiledEntry } from './filing-look.ts'
import { macRefusalLine } from './mac-refusal.ts'

/** For each file found in a dropped folder, the folder names from the dropped one down to its own. */
export type FolderPaths = ReadonlyMap<string, readonly string[]>

export type DroppedFiles =
  | {
      readonly ok: true
      /** Real paths, in the order found. */
      readonly paths: readonly string[]
      readonly folders: FolderPaths
      readonly notFiled: readonly NotFiledEntry[]
    }
  | { readonly ok: false; readonly problem: string }

const SYSTEM = {
  realpath: (path: string) => realpath(path),
  opendir: (path: string): Promise<AsyncIterable<Dirent>> => opendir(path),
  platform: String(process.platform),
  home: homedir(),
}

/** Folder entries listed in one drop, hidden ones included. */
const ENTRIES_MAX = 5 * FILING_FILES_MAX
const NAME_ORDER = new Intl.Collator('en', { numeric: true })

/** Ends the check: nothing of the drop is filed. */
class DropRefused extends WordedError {}

function nothingFiled(why: Wording): DropRefused {
  return new DropRefused(sentence('{why} Nothing was filed.', { why: asSentence(why) }))
}

type DropCheck = {
  readonly system: typeof SYSTEM
  readonly isAppOwned: (path: string) => boolean
  /** By real path; a file that was dropped by itself has an empty folder path. */
  readonly found: Map<string, readonly string[]>
  readonly notFiled: NotFiledEntry[]
  entries: number
}

/** Resolves a drop and walks its folders. Nothing that lies in one of `appFolders` may be filed. */
export async function checkDroppedFiles(
  dropped: readonly string[],
  appFolders: readonly string[],
  replaced: Partial<typeof SYSTEM> = {},
): Promise<DroppedFiles> {
  const system = { ...SYSTEM, ...replaced }
  const isAppOwned = await insideOneOf(appFolders, system)
  const check: DropCheck = { system, isAppOwned, found: new Map(), notFiled: [], entries: 0 }
  try {
    for (const path of dropped) await checkDropped(check, path)
  } catch (error) {
    if (error instanceof DropRefused) {
      const { wording } = error
      return {
        ok: false,
        get problem() {
          return translated(wording)
        },
      }
    }
    throw error
  }
  const folders = new Map([...check.found].filter(([, folderPath]) => folderPath.length > 0))
  return { ok: true, paths: [...check.found.keys()], folders, notFiled: check.notFiled }
}

async function checkDropped(check: DropCheck, dropped: string): Promise<void> {
  const name = basename(dropped) || dropped
  const { path, facts } = await resolve(check, dropped, name)
  if (check.isAppOwned(path)) {
    const form = facts.isDirectory()
      ? 'The folder "{name}" is one of the folders Vellora keeps for itself, so it cannot be filed into the Library.'
      : 'The file "{name}" is one of the files Vellora keeps for itself, so it cannot be filed into the Library.'
    throw nothingFiled(sentence(form, { name }))
  }
  if (facts.isFile()) return addFile(check, path, [])
  if (!facts.isDirectory()) {
    throw nothingFiled(sentenceBy(() => droppedFileProblem({ name, isFile: false, size: 0 })) ?? '')
  }
  const problemsBefore = check.notFiled.length
  const files = await walk(check, path, [name])
  if (files === 0 && check.notFiled.length === problemsBefore)
    check.notFiled.push(
      notFiledEntry(
        name,
        sentenceBy(() => emptyFolderProblem(name)),
      ),
    )
}

async function resolve({ system }: DropCheck, dropped: string, name: string) {
  try {
    const path = await system.realpath(dropped)
    return { path, facts: await stat(path) }
  } catch (error) {
    const why =
      sentenceBy(() => macRefusalLine(error, dropped, system.platform, system.home)) ??
      sentence('Vellora could not read "{name}": {detail}.', { name, detail: describeFailure(error) })
    throw nothingFiled(why)
  }
}

/** Returns how many files it found. */
async function walk(check: DropCheck, folder: string, folderPath: readonly string[]): Promise<number> {
  let files = 0
  for (const entry of await shownEntries(check, folder)) {
    const { name } = entry
    const path = join(folder, name)
    // Windows lists cloud placeholders as links too; real links are never followed.
    const isPlaceholder = check.system.platform === 'win32' && entry.isSymbolicLink()
    const kind = isPlaceholder ? await lstat(path).catch(() => undefined) : entry
    if (kind?.isFile()) {
      addFile(check, path, folderPath)
      files++
    }
    if (!kind?.isDirectory()) continue
    if (check.isAppOwned(path)) {
      const form =
        'The folder "{name}" holds files Vellora keeps for itself, so it cannot be filed into the Library.'
      throw nothingFiled(sentence(form, { name: folderPath[0] ?? '' }))
    }
    if (folderPath.length > FILING_FOLDER_DEPTH_MAX)
      check.notFiled.push(
        notFiledEntry(
          name,
          sentenceBy(() => deepFolderProblem(name)),
        ),
      )
    else files += await walk(check, path, [...folderPath, name])
  }
  return files
}

async function shownEntries(check: DropCheck, folder: string): Promise<readonly Dirent[]> {
  const { system } = check
  const entries: Dirent[] = []
  try {
    for await (const entry of await system.opendir(folder)) {
      if (++check.entries > ENTRIES_MAX) throw new DropRefused(sentenceBy(tooMuchInFoldersProblem))
      if (!isHiddenFolderEntry(entry.name)) entries.push(entry)
    }
  } catch (error) {
    if (error instanceof DropRefused) throw error
    const name = basename(folder)
    const problem =
      sentenceBy(() => macRefusalLine(error, folder, system.platform, system.home)) ??
      sentence('Vellora could not open the folder "{name}": {detail}', {
        name,
        detail: describeFailure(error),
      })
    check.notFiled.push(notFiledEntry(name, problem))
    return []
  }
  return entries.sort((one, other) => NAME_ORDER.compare(one.name, other.name))
}

function addFile({ found }: DropCheck, path: string, folderPath: readonly string[]): void {
  if (folderPath.length === 0 || !found.has(path)) found.set(path, folderPath)
  if (found.size > FILING_FILES_MAX) throw new DropRefused(sentenceBy(tooManyFilesProblem))
}

async function insideOneOf(folders: readonly string[], system: DropCheck['system']) {
  const compared = (path: string) => (system.platform === 'win32' ? path.toLowerCase() : path) + sep
  const real = await Promise.all(
    folders.map(folder => system.realpath(folder).then(compared, () => undefined)),
  )
  return (path: string) => real.some(folder => folder !== undefined && compared(path).startsWith(folder))
}
