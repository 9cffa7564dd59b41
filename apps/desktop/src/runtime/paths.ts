import { readFileSync } from 'node:fs'
import { homedir, tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import type { FolderName, OperatingSystem, PathCalls } from './runtime.ts'

export type PathDeps = {
  readonly platform: OperatingSystem
  readonly name: string
  /** Where package.json, the sources and the resources lie. */
  readonly applicationFolder: string
  /** The data folder of the command line. */
  readonly chosenDataFolder: string | undefined
}

export function createPaths({ platform, name, applicationFolder, chosenDataFolder }: PathDeps): PathCalls {
  let dataFolder = chosenDataFolder ? resolve(chosenDataFolder) : join(appDataFolder(platform), name)
  const folders: Record<FolderName, () => string> = {
    data: () => dataFolder,
    'session data': () => join(dataFolder, 'session data'),
    logs: () => join(dataFolder, 'logs'),
    'crash dumps': () => join(dataFolder, 'crash dumps'),
    'app data': () => appDataFolder(platform),
    home: homedir,
    resources: () => join(applicationFolder, 'resources'),
    application: () => applicationFolder,
    downloads: () => personalFolder(platform, 'download'),
    temporary: tmpdir,
  }
  return {
    folder: wanted => folders[wanted](),
    setDataFolder(path) {
      dataFolder = resolve(path)
    },
    program: process.execPath,
  }
}

/** Where a person's applications keep their data. On Linux also the folder of the autostart entries. */
export function appDataFolder(platform: OperatingSystem): string {
  const folders: Record<OperatingSystem, string> = {
    linux: process.env.XDG_CONFIG_HOME || join(homedir(), '.config'),
    win32: process.env.APPDATA || join(homedir(), 'AppData', 'Roaming'),
    darwin: join(homedir(), 'Library', 'Application Support'),
  }
  return folders[platform]
}

const PERSONAL_FOLDERS = {
  desktop: 'Desktop',
  documents: 'Documents',
  download: 'Downloads',
  music: 'Music',
  pictures: 'Pictures',
  videos: 'Videos',
} as const

export function personalFolder(platform: OperatingSystem, kind: keyof typeof PERSONAL_FOLDERS): string {
  const named = platform === 'linux' ? folderNamedByDesktop(kind) : undefined
  if (named) return named
  return join(homedir(), platform === 'darwin' && kind === 'videos' ? 'Movies' : PERSONAL_FOLDERS[kind])
}

/** Linux desktops name these folders in the person's language, and write down where they are. */
function folderNamedByDesktop(kind: string): string | undefined {
  try {
    const lines = readFileSync(join(appDataFolder('linux'), 'user-dirs.dirs'), 'utf8')
    const line = new RegExp(`^XDG_${kind.toUpperCase()}_DIR="(.+)"$`, 'm').exec(lines)
    return line?.[1]?.replace(/^\$HOME(?=\/|$)/, homedir())
  } catch {
    return undefined
  }
}
