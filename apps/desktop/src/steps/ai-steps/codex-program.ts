import { lstat, readlink, realpath } from 'node:fs/promises'
import { homedir } from 'node:os'
import { posix } from 'node:path'
import { sentence } from '@vellora/records/core/sentence.ts'
import { WordedError } from '../../base/worded-error.ts'

const { dirname, isAbsolute, join, resolve } = posix

export type CodexProgram = {
  readonly startPath: string
  /** What the sandbox must let Codex read in order to start itself. */
  readonly folders: readonly string[]
}

const MOST_LINKS = 40
/** npm installs a script, which starts the real program from another package in this folder. */
const NPM_SCOPE = /^.*\/node_modules\/@openai(?=\/codex\/bin\/codex\.js$)/

/**
 * On macOS and Linux, Codex starts itself again inside its sandbox, by the path it was started with. So it is
 * started by its real path, and may read the folder of every link on the way there.
 */
export async function codexProgram(
  file: string,
  platform: NodeJS.Platform,
  home = homedir(),
): Promise<CodexProgram> {
  if (platform === 'win32') return { startPath: file, folders: [] }
  const absolute = resolve(file)
  const startPath = await realpath(absolute).catch(() => absolute)
  const { links } = await linksOn(absolute).catch(() => ({ links: [] }))
  const folders = [absolute, ...links, startPath].flatMap(path => {
    const folder = dirname(path)
    if (folder === '/') return path === startPath ? [path] : []
    return `${home}/`.startsWith(`${folder}/`) ? [path] : [folder]
  })
  return { startPath, folders: [...new Set([...folders, ...(NPM_SCOPE.exec(startPath) ?? [])])] }
}

/** The symbolic links met on the way to a file, and the real path at the end. */
export async function linksOn(file: string): Promise<{ readonly links: string[]; readonly real: string }> {
  const links: string[] = []
  const parts = file.split('/')
  let real = '/'
  for (let part = parts.shift(); part !== undefined; part = parts.shift()) {
    const path = join(real, part)
    if (!(await lstat(path)).isSymbolicLink()) {
      real = path
      continue
    }
    if (links.push(path) > MOST_LINKS)
      throw new WordedError(
        sentence('more than {most} links on the way to {file}', { most: MOST_LINKS, file }),
      )
    const target = await readlink(path)
    if (isAbsolute(target)) real = '/'
    parts.unshift(...target.split('/'))
  }
  return { links, real }
}
