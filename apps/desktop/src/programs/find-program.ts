import { posix, win32 } from 'node:path'
import { t } from '@vellora/records/core/words.ts'
import { isFile, isFileOnDisk } from '../files/is-file.ts'
import { findInVersionFolders } from './version-folders.ts'

/** Why a program was not found; a script shim that was met leads to it, but can't be started directly. */
export type NotFound = { readonly ok: false; readonly problem: string; readonly shim?: string }
export type FoundOnPath = { readonly ok: true; readonly file: string } | NotFound
export type FoundProgram = { readonly ok: true; readonly file: string; readonly onPath: boolean } | NotFound

/** A folder whose version folders may hold a copy of a program; "*" stands for every entry. */
export type AppFolder = { readonly root: string; readonly under?: readonly string[] }

type Platform = NodeJS.Platform
type Place = { readonly path?: string | undefined; readonly platform?: Platform }
type PathOptions = Place & { readonly isFile?: (path: string) => Promise<boolean> }
export type FindOptions = PathOptions & {
  readonly installFolders?: readonly string[]
  readonly appFolders?: readonly AppFolder[]
  /** From the folder of a script shim to the folder of the program it starts. */
  readonly shimProgramFolder?: (folder: string) => string
}

const STARTABLE = ['.exe', '.com']
const SHIMS = ['.cmd', '.bat']

/** Looks for a program in the folders of a search path, in their order. */
export async function findOnPath(name: string, options: PathOptions = {}): Promise<FoundOnPath> {
  const isThere = options.isFile ?? isFileOnDisk
  const candidates = candidatesOf(name, options)
  let shim: string | undefined
  for (const { file, isShim } of candidates) {
    if ((isShim && shim) || !(await isThere(file))) continue
    if (!isShim) return { ok: true, file }
    shim = file
  }
  return notStartable(name, shim)
}

export function findOnPathSync(
  name: string,
  options: Place & { readonly isFile?: (path: string) => boolean } = {},
): FoundOnPath {
  const isThere = options.isFile ?? isFile
  const candidates = candidatesOf(name, options)
  const startable = candidates.find(({ file, isShim }) => !isShim && isThere(file))
  if (startable) return { ok: true, file: startable.file }
  return notStartable(name, candidates.find(({ file, isShim }) => isShim && isThere(file))?.file)
}

/** Looks on the search path, then where a program's installer and desktop application put it. */
export async function findProgram(name: string, options: FindOptions = {}): Promise<FoundProgram> {
  const onPath = await findOnPath(name, options)
  if (onPath.ok) return { ...onPath, onPath: true }
  const { appFolders = [], installFolders = [], shimProgramFolder } = options
  const { dirname } = rulesOf(options.platform)
  const behindShim = onPath.shim && shimProgramFolder ? [shimProgramFolder(dirname(onPath.shim))] : []
  for (const folder of [...behindShim, ...installFolders]) {
    const installed = await findOnPath(name, { ...options, path: folder })
    if (installed.ok) return { ...installed, onPath: false }
  }
  const fileName = isWindows(options.platform) ? `${name}.exe` : name
  for (const { root, under } of appFolders) {
    const file = await findInVersionFolders(root, fileName, under)
    if (file) return { ok: true, file, onPath: false }
  }
  return onPath
}

function candidatesOf(name: string, { path = '', platform }: Place) {
  const { delimiter, isAbsolute, join } = rulesOf(platform)
  const endings = isWindows(platform) ? [...STARTABLE, ...SHIMS] : ['']
  return path
    .split(delimiter)
    .map(entry => entry.trim().replace(/^"(.*)"$/s, '$1'))
    .filter(folder => isAbsolute(folder))
    .flatMap(folder =>
      endings.map(ending => ({ file: join(folder, name + ending), isShim: SHIMS.includes(ending) })),
    )
}

function notStartable(name: string, shim: string | undefined): NotFound {
  if (!shim) return { ok: false, problem: t('{name} is not on the PATH.', { name }) }
  const form =
    'Only {script} was found, a script that cannot be started directly, and {name}.exe is not on the PATH.'
  const problem = t(form, { script: shim, name })
  return { ok: false, problem, shim }
}

function rulesOf(platform: Platform = process.platform) {
  return isWindows(platform) ? win32 : posix
}

function isWindows(platform: Platform = process.platform): boolean {
  return platform === 'win32'
}
